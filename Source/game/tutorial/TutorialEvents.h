#pragma once
// Events about the tutorial, from the player's simulation.

namespace Brackwen::Sim::Meta {

struct FTUEDisabledEvent {};            // nothing has to wait for a tutorial step any more
struct CheckEnableDailyRewardsEvent {}; // the player may have got far enough for the daily rewards

} // namespace Brackwen::Sim::Meta
