#pragma once
// Registers the strategies, models and components that configurations, templates and scripts of slot machines can use.
//
//     RegisterSlotTypes();               // once, during startup
//
// Each folder registers its own types, for example in reels/ReelTypes.cpp.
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
