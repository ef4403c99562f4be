#pragma once
// A slot machine reports the player's actions to the program around it through this interface. The program implements
// it, and returns the object from IGameApiContract::ZodaDerira2BILogger(). By default, each function writes a line to
// the log.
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

    virtual void LogGameStart() { Note("LogGameStart"); }
    virtual void LogGameLoadComplete() { Note("LogGameLoadComplete"); }
    virtual void LogGameExit() { Note("LogGameExit"); }
    virtual void LogBetChange(bool isIncrease) { Note("LogBetChange"); }
    virtual void LogPayTableDialog() { Note("LogPayTableDialog"); }
    virtual void LogSpinResult() { Note("LogSpinResult"); }
    virtual void LogBonusCompleted(BIGameBonusType, Decimal totalPayout) { Note("LogBonusCompleted"); }
    virtual void LogBetMaxButtonPressed() { Note("LogBetMaxButtonPressed"); }

private:
    static void Note(std::string_view what) {
        QzLogger::LogNormal("Slots", "DefaultZodaDerira2BILogger.{0} called", what);
    }
};

class DefaultZodaDerira2BILogger final : public Object, public IZodaDerira2BILogger {};

} // namespace ZodaDerira2
