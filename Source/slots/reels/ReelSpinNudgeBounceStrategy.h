#pragma once
// A reel that bounces when it stops, if the reply contains a nudge. Its symbols move down and up, and come to rest
// shifted by the nudge: upwards if NumberOfFullBounces is even, otherwise downwards. After OnSlampStop, they are always
// shifted downwards.
#include "slots/reels/ReelSpinStrategy.h"

namespace ZodaDerira2::Strategies {

class ReelSpinNudgeBounceStrategy final : public ReelSpinStrategy {
public:
    static void Describe(DescriptionOf<ReelSpinNudgeBounceStrategy>& type);
    void Created() override;
    void OnSlampStop(const Value&) { _isSlamStopped = true; } // called by scripts; limits the reel to a single bounce

protected:
    Routine DoSpinEnding() override;
    Routine DoEndingDelay() override;

private:
    void Handle_BEGIN_SPIN() { _isSlamStopped = false; } // not in StartSpin(), because a slam stop may come earlier
    std::optional<int32_t> FindNudge() const;
    void FillPadding(int32_t reach);

    int32_t NumberOfFullBounces = 0; // between the first and the last half bounce
    float HalfBounceDuration = 0.1f;
    bool _isSlamStopped = false;
};

} // namespace ZodaDerira2::Strategies
