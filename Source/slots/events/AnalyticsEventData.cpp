#include "slots/events/AnalyticsEventData.h"

namespace ZodaDerira2 {

QZ_ENUMERATION(AnalyticsEventHandler, LogEventWithParameters, LogManualSpin, LogStopSpin, LogAutoSpinSelect,
               LogAutoSpin, LogFreeSpin, LogSpinResult, LogProgressiveResult, LogBonusResult, LogChallengeRondelClick,
               LogGameLoyaltyAward, LogBetDecrease, LogBetIncrease, LogBetMax)
QZ_RECORD(AnalyticsEventData, Handler, Value, ST1Parameter, ST2Parameter, ST3Parameter, NParameter, VParameter,
          JsonParameters)

} // namespace ZodaDerira2
