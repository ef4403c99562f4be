#pragma once
// The player's level and chips, as reported by the host.
//
//     auto& player = game.Service<PlayerProgressManager>();
//     if (player.CheckCredits(wager)) player.SpendCredits(wager, false);
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

class PlayerProgressManager : public Object {
public:
    explicit PlayerProgressManager(SlotGame& game) : _game(game) {}

    int32_t CurrentLevel() const { return _game.PlayerLevel(); }
    int64_t CreditsBalance() const { return _game.Host->GetCurrencyBalance(); }
    bool HasEnoughCredits(int64_t bet) const { return CreditsBalance() >= bet; }

    // Calls the host even if the player can't afford the amount, because the host then tells the player what to do.
    bool SpendCredits(int64_t creditsNeeded, bool canReduceBet) {
        const bool isEnough = HasEnoughCredits(creditsNeeded);
        return _game.Host->SpendCurrency(creditsNeeded, canReduceBet) && isEnough;
    }
    // Returns whether the player has enough chips, and sends "InsufficientFunds" if not.
    bool CheckCredits(int64_t creditsNeeded, bool showInsufficientFunds = true) const {
        const bool isEnough = HasEnoughCredits(creditsNeeded);
        if (!isEnough && showInsufficientFunds) _game.Events->DispatchEvent("InsufficientFunds");
        return isEnough;
    }

private:
    SlotGame& _game;
};

} // namespace ZodaDerira2
