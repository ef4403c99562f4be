#pragma once
// Lets scripts show the chips of a win. `claim` is the id of the win in the CurrencyClaimer.
//
//     CelebrationProxy:ShowHugeWinCelebration(claim, 3)      -- ends after 3 seconds, even if chips are still flying
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2 {

class WinCelebrationProxy : public Object {
public:
    static void Describe(DescriptionOf<WinCelebrationProxy>& type);
    explicit WinCelebrationProxy(SlotGame& game) : _game(game) {}

    Ref<PendingRoutine> ShowSmallWinCelebration(int32_t claimId, float length) {
        return Show("SMALL", claimId, length);
    }
    Ref<PendingRoutine> ShowMediumWinCelebration(int32_t claimId, float length) {
        return Show("MEDIUM", claimId, length);
    }
    Ref<PendingRoutine> ShowHugeWinCelebration(int32_t claimId, float length) { return Show("HUGE", claimId, length); }
    Ref<PendingRoutine> ShowEpicWinCelebration(int32_t claimId, float length) { return Show("EPIC", claimId, length); }

private:
    Ref<PendingRoutine> Show(std::string level, int32_t claimId, float length);
    SlotGame& _game;
};

} // namespace ZodaDerira2
