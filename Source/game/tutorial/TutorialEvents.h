#pragma once
// What the player's simulation tells of the tutorial.

namespace Brackwen::Sim::Meta {

struct FTUEDisabledEvent {}; // for good: nothing has to wait for a step of it any more

} // namespace Brackwen::Sim::Meta
