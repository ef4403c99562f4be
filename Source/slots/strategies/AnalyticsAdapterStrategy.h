#pragma once
// Reports the results of spins and bonus games to the host's analytics. Other strategies trigger a report by sending
// ANALYTICS_LOG_EVENT, sequences by calling a method.
//
//     "wait Analytics Init", "call Analytics LogBonusCompleted Wheel 5000"      the payout defaults to "TotalPayout"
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
    void LogProgressiveResult(const Words& words); // the words are the level and the chips of a jackpot
    void LogBonusResult() { QzLogger::LogNormal("Slots", "The result of a bonus game has been shown."); }
    void LogFreeSpin() {} // does nothing, but sequences may call it
    bool IsInFreeSpin() const { return Values().Get<int32_t>("FreeSpinsRemaining") > 0; } // for scripts
};

} // namespace ZodaDerira2::Strategies
