#pragma once
// Helpers for rewards that depend on the player's economy modifiers, stars and purchases.
//
//     const int32_t bonus = AtOrLast(config->BonusChips, TotalStarLevel(sim));
//     Reward(sim, *config->Chips, context, {.Source = "daily_bonus", .Multipliers = MultipliersOf(sim).Get()});
#include "game/store/EconModifiers.h"
#include "runtime/types/Array.h"

namespace Brackwen::Sim::Meta {

Ref<ProtoEconModifiers> MultipliersOf(const MetaSimulation& sim); // null if the player has none
int32_t TotalStarLevel(const MetaSimulation& sim);                // the total stars of all adventure points
bool HasBoughtSomething(const MetaSimulation& sim);

// Clamps an index into a list whose last value also applies to all higher levels. Returns 0 if the list is empty.
inline int32_t ClampIndex(int32_t index, size_t count) {
    return std::max(0, std::min(index, static_cast<int32_t>(count) - 1));
}
template<class T> T AtOrLast(const Array<T>& values, int32_t index) {
    return values.empty() ? T() : values[ClampIndex(index, values.size())];
}

} // namespace Brackwen::Sim::Meta
