#pragma once
// A reel that bounces when it stops, if the reply has a nudge: its symbols move down, up again, and so on. They come to
// rest lower by as many rows as the nudge says, or higher if NumberOfFullBounces is even.
#include "slots/reels/ReelSpinStrategy.h"

namespace ZodaDerira2::Strategies {

class ReelSpinNudgeBounceStrategy final : public ReelSpinStrategy {
public:
    static void Describe(DescriptionOf<ReelSpinNudgeBounceStrategy>& type);
    void Created() override;
    void OnSlampStop(const Value&) { _isSlamStopped = true; } // scripts call it: the reel bounces only once this time

protected:
    Routine DoSpinEnding() override;
    Routine DoEndingDelay() override;

private:
    void Handle_BEGIN_SPIN() { _isSlamStopped = false; } // reset early: the player may stop before this reel turns
    std::optional<int32_t> FindNudge() const;
    void FillPadding(int32_t reach);

    int32_t NumberOfFullBounces = 0; // between the first and the last half bounce
    float HalfBounceDuration = 0.1f;
    bool _isSlamStopped = false;
};

} // namespace ZodaDerira2::Strategies
