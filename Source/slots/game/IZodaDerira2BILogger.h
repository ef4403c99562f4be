#pragma once
// The interface through which a slot machine reports the player's actions to the host program. The host returns its
// implementation from IGameApiContract::ZodaDerira2BILogger(). By default, each function writes a line to the log.
//
//     Game().BILogger->LogSpinResult();
#include "runtime/numbers/Decimal.h"
#include "runtime/types/Describe.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

enum class BIGameBonusType : int32_t { Wheel, Picker, Quorrix, Other };
void Describe(DescriptionOf<BIGameBonusType>& type);

class IZodaDerira2BILogger {
public:
    virtual ~IZodaDerira2BILogger() = default;

    virtual void LogGameStart() { LogCall("LogGameStart"); }
    virtual void LogGameLoadComplete() { LogCall("LogGameLoadComplete"); }
    virtual void LogGameExit() { LogCall("LogGameExit"); }
    virtual void LogBetChange(bool isIncrease) { LogCall("LogBetChange"); }
    virtual void LogPayTableDialog() { LogCall("LogPayTableDialog"); }
    virtual void LogSpinResult() { LogCall("LogSpinResult"); }
    virtual void LogBonusCompleted(BIGameBonusType, Decimal totalPayout) { LogCall("LogBonusCompleted"); }
    virtual void LogBetMaxButtonPressed() { LogCall("LogBetMaxButtonPressed"); }

private:
    static void LogCall(std::string_view function) {
        QzLogger::LogNormal("Slots", "DefaultZodaDerira2BILogger.{0} called", function);
    }
};

class DefaultZodaDerira2BILogger final : public Object, public IZodaDerira2BILogger {};

} // namespace ZodaDerira2
