#include "slots/SlotTypes.h"
#include "slots/symbols/SlotSymbolPool.h"
#include "slots/symbols/SubSymbolAdapterStrategy.h"
#include "slots/symbols/SwapSymbolStrategy.h"
#include "slots/symbols/SymbolAnimations.h"
#include "slots/symbols/SymbolRemaps.h"

namespace ZodaDerira2 {

using namespace Strategies;

void RegisterSymbolTypes() {
    Types::Register({
        &TypeOf<SlotSymbolConfiguration>(),
        &TypeOf<MetaCoreSlotSymbolConfig>(),
        &TypeOf<SlotSymbolStrategy>(),
        &TypeOf<SlotSymbolValueStrategy>(),
        &TypeOf<SlotSymbolPooledStrategy>(),
        &TypeOf<SlotSymbolsPoolManagerStrategy>(),
        &TypeOf<AnimateSymbolSubStrategy>(),
        &TypeOf<AnimateSymbolSubStrategy2>(),
        &TypeOf<AnimateLoopingSymbolSubStrategy>(),
        &TypeOf<ScatterBonusLoopingSymbolSubStrategy>(),
        &TypeOf<SendAnimationEventSymbolSubStrategy>(),
        &TypeOf<SubSymbolAdapterStrategy>(),
        &TypeOf<SubSymbolAllocatorAdapterStrategy>(),
        &TypeOf<SubSymbolOverlayStrategy>(),
        &TypeOf<MysterySymbolOverlaySubStrategy>(),
        &TypeOf<SwapSymbolStrategy>(),
        &TypeOf<SymbolSwapInReelSubStrategy>(),
        &TypeOf<SymbolRemaps>(),
        &TypeOf<SymbolRemapsPerReel>(),
        &TypeOf<GenericSymbolRemaps>(),
    });
}

} // namespace ZodaDerira2
