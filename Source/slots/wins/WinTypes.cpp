#include "slots/SlotTypes.h"
#include "slots/wins/BlockingPanelStrategy.h"
#include "slots/wins/BoxParticleEffect.h"
#include "slots/wins/BrisvaneDiamonds.h"
#include "slots/wins/DooberToTargetSymbolStrategy.h"
#include "slots/wins/NOfAKindStrategy.h"
#include "slots/wins/PaylineStrategy.h"
#include "slots/wins/PaytablePaylineCards.h"
#include "slots/wins/PaytablePaylineDisplay.h"
#include "slots/wins/SlotSymbolHighlight.h"
#include "slots/wins/WinCelebrationRollUpStrategy.h"
#include "slots/wins/WinCelebrationStrategies.h"
#include "slots/wins/WinCyclerStrategy.h"
#include "slots/wins/WinMessageStrategy.h"
#include "slots/wins/WinMultiplierAnimationStrategy.h"
#include "slots/wins/WinMultiplierMessages.h"

namespace ZodaDerira2 {

using namespace Strategies;

void RegisterWinTypes() {
    Types::Register({
        &TypeOf<BlockingPanelStrategy>(),
        &TypeOf<MultiSlotsBlockingPanelStrategy>(),
        &TypeOf<BoxParticleEffect>(),
        &TypeOf<BrisvaneDiamondsReelSetAnticipationStrategy>(),
        &TypeOf<BrisvaneDiamondsReelSubStrategy>(),
        &TypeOf<DooberToTargetSymbolStrategy>(),
        &TypeOf<MeshLineRenderer>(),
        &TypeOf<MultiSlotsPaylineStrategy>(),
        &TypeOf<MultiSlotsPaytablePaylineCards>(),
        &TypeOf<MultiSlotsSlotSymbolHighlight>(),
        &TypeOf<MultiSlotsWinCyclerStrategy>(),
        &TypeOf<MultiSlotsWinMessageStrategy>(),
        &TypeOf<NOfAKindStrategy>(),
        &TypeOf<PaylineStrategy>(),
        &TypeOf<PaytableButtonStrategy>(),
        &TypeOf<PaytableDialogStrategy>(),
        &TypeOf<PaytablePaylineCards>(),
        &TypeOf<PaytablePaylineDisplay>(),
        &TypeOf<PaytablePaylines>(),
        &TypeOf<SlotsMeshLineRenderer>(),
        &TypeOf<SlotSymbolHighlight>(),
        &TypeOf<SlotSymbolHighlightOverlay>(),
        &TypeOf<WinAnimationSubStrategy>(),
        &TypeOf<WinCelebrationRollUpStrategy>(),
        &TypeOf<WinCelebrationPossibleWinLevelStrategy>(),
        &TypeOf<WinCelebrationStrategy>(),
        &TypeOf<WinCyclerStrategy>(),
        &TypeOf<WinMessageStrategy>(),
        &TypeOf<WinMultiplierAnimationStrategy>(),
        &TypeOf<WinMultiplierMessageBarStrategy>(),
        &TypeOf<WinMultiplierPopupMessageStrategy>(),
        &TypeOf<ZidorWinCelebrationStrategy>(),
    });
}

} // namespace ZodaDerira2
