#pragma once
// Interfaces through which the screens before a round access other parts of the client. Each of them is an optional
// service in the container.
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

// Reports the player's choices to the simulation.
class IZidorChoices {
public:
    virtual ~IZidorChoices() = default;
    virtual Task<> ReportRoom(Ref<ProtoZidorRoom> room) = 0; // completes when the simulation has received the room
    virtual Task<> ReportCards(SelectedZidorCards cards) = 0;
    virtual Task<> ReportUnaffordableBet() = 0; // the player can't afford the same bet again; offers react to this
    virtual bool FTUEComplete() const = 0;      // whether the player has finished the tutorial
};

// Opens dialogs from the screens before a round.
class IPrebingoDialogs {
public:
    virtual ~IPrebingoDialogs() = default;
    virtual void ShowScoreboard(const Ref<ScoreboardIntent>& intent) = 0;
    virtual void ShowPaytable(const Ref<PayTableIntent>& intent) = 0;
    virtual void ShowPowerupRolls(const std::string& panelId, const Ref<PowerupRollIntent>& intent) = 0;
    virtual bool IsBlockingChoice() const = 0; // whether an open dialog prevents the player from choosing cards
    virtual void ClosePowerupRolls() = 0;      // also works if the dialog is still waiting for another dialog to close
};

} // namespace Brackwen::Client
