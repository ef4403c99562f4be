#include "slots/bonus/boost/BoostedPaylinesWinCelebrationStrategy.h"

#include "engine/ui/Label.h"
#include "slots/bonus/boost/BetTierHelpers.h"
#include "slots/scene/NumberTexts.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(BoostedPaylinesWinCelebrationStrategy, WinCelebrationStrategy,
            (BoostedPaylinesWinCelebrationLength, BoostedPaylinesWinCelebrationPathName, BoostedCelebrationBundleName),
            ())

Routine BoostedPaylinesWinCelebrationStrategy::Play() {
    const int64_t boost = WonByBoost(Values());
    return boost > 0 ? PlayBoosted(Values().GetAsLong("TotalPayout"), boost) : WinCelebrationStrategy::Play();
}

Routine BoostedPaylinesWinCelebrationStrategy::PlayBoosted(int64_t total, int64_t boost) {
    const auto claim = New<ShownClaim>(Game(), Game().Service<CurrencyClaimer>().AddCurrencyClaim(total));
    Ref<SceneObject> built;
    co_await BuildSceneObject(Game(), BoostedCelebrationBundleName, BoostedPaylinesWinCelebrationPathName, built,
                              {.anchor = AnchorLocation::MiddleCenter, .offset = {0, 0, TextEffectZOffset}});
    if (!built) co_return; // destroying `claim` pays the win
    AddObjectToEpicWinClearList(built.Get());
    const std::pair<const char*, int64_t> amounts[] = {{"BaseAndBoostWin/BaseWin/UnboostedWinAmount", total - boost},
                                                       {"BaseAndBoostWin/BoostedWin/BoostedWinAmount", boost},
                                                       {"TotalWin/TotalWinAmount", total}};
    for (const auto& [path, amount] : amounts) {
        const SceneObject* text = built->Find(path);
        if (auto* label = text ? text->Get<Label>() : nullptr) label->_text = FormatNumber(amount);
    }
    const Handle<SceneObject> panel = std::exchange(built, {}).Get();
    co_await TimeSpan::FromSeconds(BoostedPaylinesWinCelebrationLength);
    claim->Claim();
    if (panel) HideText(panel);
}

} // namespace ZodaDerira2::Strategies
