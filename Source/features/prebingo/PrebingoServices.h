#pragma once
// What the screens before a round ask of other parts of the client. Each is a service of the container; where there is
// none, the screens do without.
#include "runtime/tasks/Task.h"
#include "screens/navigation/Intents.h"

namespace Brackwen::Client {

struct SelectedZidorCards {
    std::string CasinoName;
    int32_t NumCards = 0;
    Ref<ProtoZidorBetLevel> BetLevel;
    bool IsMaxBet = false;
    int64_t Jackpot = 0;
};

// Lets the player's simulation know what he chooses.
class IZidorChoices {
public:
    virtual ~IZidorChoices() = default;
    virtual Task<> RoomSelected(Ref<ProtoZidorRoom> room) = 0; // ends when his simulation has it
    virtual Task<> CardsSelected(SelectedZidorCards cards) = 0;
    virtual Task<> PreviousBetTooHigh() = 0; // he can't play the same again; offers look at it
    virtual bool FTUEComplete() const = 0;   // he has come through the tutorial
};

// Dialogs that one can open from there.
class IPrebingoDialogs {
public:
    virtual ~IPrebingoDialogs() = default;
    virtual void ShowScoreboard(const Ref<ScoreboardIntent>& intent) = 0;
    virtual void ShowPaytable(const Ref<PayTableIntent>& intent) = 0;
    virtual void ShowPowerupRolls(const std::string& panelId, const Ref<PowerupRollIntent>& intent) = 0;
    virtual bool IsBlockingChoice() const = 0; // one is open that has to be finished first
    virtual void ClosePowerupRolls() = 0;      // also those that only wait until something before them has closed
};

} // namespace Brackwen::Client
