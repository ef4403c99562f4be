#include "slots/reels/ReelSpinNudgeBounceStrategy.h"

#include "slots/model/PlainModels.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(ReelSpinNudgeBounceStrategy, ReelSpinStrategy, (NumberOfFullBounces, HalfBounceDuration), (OnSlampStop),
            "MaxNudgeOnSlampStop", "BounceDurationOnSlampStop")

void ReelSpinNudgeBounceStrategy::Created() {
    ReelSpinStrategy::Created();
    On(ArtEvent::BEGIN_SPIN, &ReelSpinNudgeBounceStrategy::Handle_BEGIN_SPIN);
}

// Returns the nudge of the first reel, because it applies to all reels.
std::optional<int32_t> ReelSpinNudgeBounceStrategy::FindNudge() const {
    const auto model = Game().Models.Get<NudgeModelStrategy>();
    if (!model || model->PossibleNudge.empty() || model->PossibleNudge[0].empty()) return std::nullopt;
    return model->PossibleNudge[0][0];
}

Routine ReelSpinNudgeBounceStrategy::DoSpinEnding() {
    if (!FindNudge()) co_return co_await ReelSpinStrategy::DoSpinEnding();
    co_await NextFrame();
}

// Extends the outcome's padding with symbols from the strip, so that the reel shows the same symbols in every bounce.
void ReelSpinNudgeBounceStrategy::FillPadding(int32_t reach) {
    if (ReelStrip.empty()) return;
    const size_t at = static_cast<size_t>(ReelStripIndex) % ReelStrip.size();
    const auto missing = [&](int32_t visible, const std::vector<int32_t>& padding) {
        return static_cast<size_t>(std::max<ptrdiff_t>(visible + reach - std::ssize(padding), 0));
    };
    auto& [rows, before, after] = _outcome;
    before.insert(before.begin(), missing(ConfigurationData->PaddingBefore(), before), ReelStrip.at(at));
    after.insert(after.end(), missing(ConfigurationData->PaddingAfter(), after),
                 ReelStrip[(at + 1) % ReelStrip.size()]);
}

Routine ReelSpinNudgeBounceStrategy::DoEndingDelay() {
    static constexpr float cSlamSeconds = 0.1f; // per symbol
    const int32_t bounceRows = ConfigurationData->PaddingAfter(), plannedBounces = ClampCount(NumberOfFullBounces);
    const int32_t bounces = _isSlamStopped ? 0 : plannedBounces;
    if (auto nudge = FindNudge(); nudge && bounceRows > 0) {
        const float seconds = _isSlamStopped ? cSlamSeconds : HalfBounceDuration / static_cast<float>(bounceRows);
        if (_isSlamStopped && plannedBounces % 2 != 0)
            nudge = -*nudge; // the reel comes to rest where it would have anyway
        FillPadding(ClampCount(std::max(bounceRows, std::abs(*nudge))));
        DispatchEvent("NudgeStart", Words());
        co_await MoveDown(bounceRows, seconds, false);
        for (int32_t i = 0; i < bounces; ++i)
            co_await (i % 2 == 0 ? MoveUp(2 * bounceRows, seconds, false) : MoveDown(2 * bounceRows, seconds, false));
        const int32_t last = bounceRows + *nudge;
        co_await (bounces % 2 == 0 ? MoveUp(last, seconds, false) : MoveDown(last, seconds, false));
    }
    co_await ReelSpinStrategy::DoEndingDelay();
}

} // namespace ZodaDerira2::Strategies
