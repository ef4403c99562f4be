#pragma once
// A player action to be logged for analytics. Send it with ANALYTICS_LOG_EVENT.
//
//     DispatchEvent(CoreEvents::ANALYTICS_LOG_EVENT, AnalyticsEventData{AnalyticsEventHandler::LogStopSpin});
#include "runtime/collections/Dictionary.h"
#include "runtime/types/Describe.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

enum class AnalyticsEventHandler : int32_t {
    LogEventWithParameters,
    LogManualSpin,
    LogStopSpin,
    LogAutoSpinSelect,
    LogAutoSpin,
    LogFreeSpin,
    LogSpinResult,
    LogProgressiveResult,
    LogBonusResult,
    LogChallengeRondelClick,
    LogGameLoyaltyAward,
    LogBetDecrease,
    LogBetIncrease,
    LogBetMax
};
void Describe(DescriptionOf<AnalyticsEventHandler>& type);

struct AnalyticsEventData {
    static void Describe(DescriptionOf<AnalyticsEventData>& type);
    AnalyticsEventHandler Handler = AnalyticsEventHandler::LogEventWithParameters;
    int32_t Value = 0;
    std::string ST1Parameter, ST2Parameter, ST3Parameter, NParameter, VParameter;
    Dictionary<std::string, std::string> JsonParameters;
};

} // namespace ZodaDerira2
