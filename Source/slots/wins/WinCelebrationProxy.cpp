#include "slots/wins/WinCelebrationProxy.h"

#include "slots/wins/WinChips.h"

namespace ZodaDerira2 {

void WinCelebrationProxy::Describe(DescriptionOf<WinCelebrationProxy>& type) {
    using Self = WinCelebrationProxy;
    type.Method("ShowSmallWinCelebration", &Self::ShowSmallWinCelebration, {"claimId", "length"});
    type.Method("ShowMediumWinCelebration", &Self::ShowMediumWinCelebration, {"claimId", "length"});
    type.Method("ShowHugeWinCelebration", &Self::ShowHugeWinCelebration, {"claimId", "length"});
    type.Method("ShowEpicWinCelebration", &Self::ShowEpicWinCelebration, {"claimId", "length"});
}

Ref<PendingRoutine> WinCelebrationProxy::Show(std::string level, int32_t claimId, float length) {
    const auto show = [](SlotGame& game, std::string level, int32_t claimId, float length) -> Routine {
        ShowChips(game, New<ShownClaim>(game, claimId), ChipsOf(level));
        co_await TimeSpan::FromSeconds(length);
    };
    return New<PendingRoutine>(show(_game, std::move(level), claimId, length));
}

} // namespace ZodaDerira2
