#pragma once
// What the player's simulation tells of the tutorial.

namespace Brackwen::Sim::Meta {

struct FTUEDisabledEvent {};            // nothing has to wait for a step of it any more
struct CheckEnableDailyRewardsEvent {}; // he may be far enough for the daily rewards now

} // namespace Brackwen::Sim::Meta
