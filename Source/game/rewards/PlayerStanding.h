#pragma once
// How far the player has come, where that decides how much he gets for coming back.
//
//     const int32_t bonus = AtOrLast(config->BonusChips, TotalStarLevel(sim));
//     Reward(sim, *config->Chips, context, {.Source = "daily_bonus", .Multipliers = MultipliersOf(sim).Get()});
#include "game/store/EconModifiers.h"
#include "runtime/types/Array.h"

namespace Brackwen::Sim::Meta {

Ref<ProtoEconModifiers> MultipliersOf(const MetaSimulation& sim); // empty if none count for him
int32_t TotalStarLevel(const MetaSimulation& sim);                // the stars of all adventures
bool HasBoughtSomething(const MetaSimulation& sim);

// The place of a level in a list that goes on with its last value. 0 in an empty one.
inline int32_t ClampIndex(int32_t index, size_t count) {
    return std::max(0, std::min(index, static_cast<int32_t>(count) - 1));
}
template<class T> T AtOrLast(const Array<T>& values, int32_t index) {
    return values.empty() ? T() : values[ClampIndex(index, values.size())];
}

} // namespace Brackwen::Sim::Meta
