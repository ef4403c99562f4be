#include "slots/SlotTypes.h"
#include "slots/symbols/SlotSymbolPool.h"
#include "slots/symbols/SubObjectActivatorStrategy.h"
#include "slots/symbols/SubSymbolAdapterStrategy.h"
#include "slots/symbols/SwapSymbolStrategy.h"
#include "slots/symbols/SymbolAnimations.h"
#include "slots/symbols/SymbolBlink.h"
#include "slots/symbols/SymbolBounce.h"
#include "slots/symbols/SymbolBox.h"
#include "slots/symbols/SymbolRemaps.h"
#include "slots/symbols/SymbolSpinStrategy.h"

namespace ZodaDerira2 {

using namespace Strategies;

void RegisterSymbolTypes() {
    Types::Register({
        &TypeOf<AnimateLoopingSymbolSubStrategy>(),
        &TypeOf<AnimateSymbolSubStrategy>(),
        &TypeOf<AnimateSymbolSubStrategy2>(),
        &TypeOf<GenericSymbolRemaps>(),
        &TypeOf<MetaCoreSlotSymbolConfig>(),
        &TypeOf<MultiReelSetSymbolBox>(),
        &TypeOf<MysterySymbolOverlaySubStrategy>(),
        &TypeOf<ScatterBonusLoopingSymbolSubStrategy>(),
        &TypeOf<SendAnimationEventSymbolSubStrategy>(),
        &TypeOf<SlotSymbolConfiguration>(),
        &TypeOf<SlotSymbolPooledStrategy>(),
        &TypeOf<SlotSymbolsPoolManagerStrategy>(),
        &TypeOf<SlotSymbolStrategy>(),
        &TypeOf<SlotSymbolValueStrategy>(),
        &TypeOf<SubSymbolAdapterStrategy>(),
        &TypeOf<SubSymbolAllocatorAdapterStrategy>(),
        &TypeOf<SubSymbolOverlayStrategy>(),
        &TypeOf<SubObjectActivatorStrategy>(),
        &TypeOf<SwapSymbolStrategy>(),
        &TypeOf<SymbolBlink>(),
        &TypeOf<SymbolBounce>(),
        &TypeOf<SymbolBox>(),
        &TypeOf<SymbolMultiplierDataProvider>(),
        &TypeOf<SymbolRemaps>(),
        &TypeOf<SymbolRemapsPerReel>(),
        &TypeOf<SymbolSpinStrategy>(),
        &TypeOf<SymbolSwapInReelSubStrategy>(),
        &TypeOf<ZanbaraSymbolBlink>(),
    });
}

} // namespace ZodaDerira2
