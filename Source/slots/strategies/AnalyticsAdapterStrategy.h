#pragma once
// Passes the player's actions on to the host's analytics: those that other strategies send with ANALYTICS_LOG_EVENT,
// and those that sequences log.
//
//     "wait Analytics Init", "call Analytics LogBonusCompleted Wheel 5000"      without 5000: the value "TotalPayout"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class AnalyticsAdapterStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AnalyticsAdapterStrategy>& type);

private:
    Routine Init();
    void Handle_ANALYTICS_LOG_EVENT(const Value& data);
    void LogSpinResult() { Game().BILogger->LogSpinResult(); }
    void LogBonusCompleted(const Words& words);
    void LogProgressiveResult(const Words& words); // level and chips of a jackpot
    void LogBonusResult() { QzLogger::LogNormal("Slots", "The result of a bonus game has been shown."); }
    void LogFreeSpin() {} // does nothing, but sequences may call it
};

} // namespace ZodaDerira2::Strategies
