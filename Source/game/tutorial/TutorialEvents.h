#pragma once
// Events that the player's simulation publishes about the tutorial.

namespace Brackwen::Sim::Meta {

struct FTUEDisabledEvent {};            // nothing needs to wait for tutorial steps any more
struct CheckEnableDailyRewardsEvent {}; // the player may have advanced far enough for the daily rewards

} // namespace Brackwen::Sim::Meta
