#include "slots/reels/ReelSpinNudgeBounceStrategy.h"

#include "slots/model/PlainModels.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(ReelSpinNudgeBounceStrategy, ReelSpinStrategy, (NumberOfFullBounces, HalfBounceDuration), (),
            "MaxNudgeOnSlampStop", "BounceDurationOnSlampStop")

// The first reel's holds for all.
std::optional<int32_t> ReelSpinNudgeBounceStrategy::FindNudge() const {
    const auto model = Game().Models.Get<NudgeModelStrategy>();
    if (!model || model->PossibleNudge.empty() || model->PossibleNudge[0].empty()) return std::nullopt;
    return model->PossibleNudge[0][0];
}

Routine ReelSpinNudgeBounceStrategy::DoSpinEnding() {
    if (!FindNudge()) co_return co_await ReelSpinStrategy::DoSpinEnding();
    co_await NextFrame();
}

Routine ReelSpinNudgeBounceStrategy::DoEndingDelay() {
    const int32_t size = ConfigurationData->PaddingAfter(), bounces = CountOf(NumberOfFullBounces);
    if (const auto nudge = FindNudge(); nudge && size > 0) {
        const float seconds = HalfBounceDuration / static_cast<float>(size);
        DispatchEvent("NudgeStart", Words());
        co_await MoveDown(size, seconds, false);
        for (int32_t i = 0; i < bounces; ++i)
            co_await (i % 2 == 0 ? MoveUp(2 * size, seconds, false) : MoveDown(2 * size, seconds, false));
        const int32_t last = size + *nudge;
        co_await (bounces % 2 == 0 ? MoveUp(last, seconds, false) : MoveDown(last, seconds, false));
    }
    co_await ReelSpinStrategy::DoEndingDelay();
}

} // namespace ZodaDerira2::Strategies
