#pragma once
// The interfaces through which the screens before a round use other parts of the client. Each is a service in the
// container; if one is missing, the screens do without it.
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

// Lets the player's simulation know what the player chooses.
class IZidorChoices {
public:
    virtual ~IZidorChoices() = default;
    virtual Task<> RoomSelected(Ref<ProtoZidorRoom> room) = 0; // completes when the simulation knows the room
    virtual Task<> CardsSelected(SelectedZidorCards cards) = 0;
    virtual Task<> PreviousBetTooHigh() = 0; // the player can't afford the last bet again; offers react to it
    virtual bool FTUEComplete() const = 0;   // the player has finished the tutorial
};

// Dialogs that can be opened from these screens.
class IPrebingoDialogs {
public:
    virtual ~IPrebingoDialogs() = default;
    virtual void ShowScoreboard(const Ref<ScoreboardIntent>& intent) = 0;
    virtual void ShowPaytable(const Ref<PayTableIntent>& intent) = 0;
    virtual void ShowPowerupRolls(const std::string& panelId, const Ref<PowerupRollIntent>& intent) = 0;
    virtual bool IsBlockingChoice() const = 0; // an open dialog keeps the player from choosing cards
    virtual void ClosePowerupRolls() = 0;      // also those that still wait for another dialog to close
};

} // namespace Brackwen::Client
