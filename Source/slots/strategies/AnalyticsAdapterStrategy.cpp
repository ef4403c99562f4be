#include "slots/strategies/AnalyticsAdapterStrategy.h"

#include "slots/events/AnalyticsEventData.h"

namespace ZodaDerira2::Strategies {

void AnalyticsAdapterStrategy::Describe(DescriptionOf<AnalyticsAdapterStrategy>& type) {
    using Self = AnalyticsAdapterStrategy;
    type.Base<AViewStrategy>();
    type.Constructor<>();
    QZ_EACH(QZ_STRATEGY_METHOD, Init, LogSpinResult, LogBonusCompleted, LogProgressiveResult, LogBonusResult,
            LogFreeSpin, IsInFreeSpin)
    type.Mark(IgnoredKeys{{"ProgressiveAdapterStrategy"}});
}

Routine AnalyticsAdapterStrategy::Init() {
    On(CoreEvents::ANALYTICS_LOG_EVENT, &AnalyticsAdapterStrategy::Handle_ANALYTICS_LOG_EVENT);
    co_await NextFrame();
}

void AnalyticsAdapterStrategy::Handle_ANALYTICS_LOG_EVENT(const Value& data) {
    if (!data.Is<AnalyticsEventData>()) return;
    const AnalyticsEventHandler handler = data.As<AnalyticsEventData>().Handler;
    if (handler == AnalyticsEventHandler::LogSpinResult) LogSpinResult();
    if (handler == AnalyticsEventHandler::LogBonusResult) LogBonusResult();
}

void AnalyticsAdapterStrategy::LogBonusCompleted(const Words& words) {
    BIGameBonusType kind = BIGameBonusType::Other;
    for (const Enumerator& known : TypeOf<BIGameBonusType>().Enumerators())
        if (EqualsIgnoringCase(known.name, Word(words, 0))) kind = static_cast<BIGameBonusType>(known.value);
    const Decimal payout = words.size() > 1 ? Decimal::Parse(words[1]) : Values().GetAsLong("TotalPayout");
    Game().BILogger->LogBonusCompleted(kind, payout);
}

void AnalyticsAdapterStrategy::LogProgressiveResult(const Words& words) {
    DispatchEvent("NTierJackpotWin", std::vector<int64_t>{Word(words, 0, int64_t{0}), Word(words, 1, int64_t{0})});
}

} // namespace ZodaDerira2::Strategies
