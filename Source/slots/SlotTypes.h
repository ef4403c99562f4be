#pragma once
// Registers the strategies, models and components that slot machines' configurations, templates and scripts name.
//
//     RegisterSlotTypes();               // once, at start
//
// Each folder has a list of its own, such as reels/ReelTypes.cpp.
#include "runtime/types/Types.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

void RegisterSlotTypes();

void RegisterAnimationTypes();
void RegisterBonusTypes();
void RegisterControlTypes();
void RegisterEffectTypes();
void RegisterModelTypes();
void RegisterNetworkTypes();
void RegisterReelTypes();
void RegisterScreenTypes();
void RegisterScriptTypes();
void RegisterSoundTypes();
void RegisterStrategyTypes();
void RegisterSymbolTypes();
void RegisterWinTypes();

} // namespace ZodaDerira2
