#pragma once
// The state of a slot machine: the player's bet, and what the last spin showed. The simulation decides the result of a
// spin. The client's reels only show it, from the responses that are built here.
//
// SlotsManager.h starts and plays the machines. SlotsGame_BrisvaneChips.h and SlotsGame_BrisvaneDiamonds.h are the two
// machines.
#include "game/MetaSimObject.h"
#include "game/loot/GeneratedLoot.h"
#include "game/zidor/minigames/Minigames.h"
#include "runtime/json/JsonValue.h"

namespace Brackwen::Sim::Meta {

class SlotsGame : public MetaSimObject {
public:
    static constexpr int32_t cReels = 5, cRows = 3;
    // Symbols, reel by reel, each from the top.
    using Reels = std::vector<int32_t>;

    static void Describe(DescriptionOf<SlotsGame>& type);

    // The bet level is an index into the payout multipliers. An invalid one throws as soon as it is used.
    void SetBetLevel(int32_t betLevel) { _betLevel = betLevel; }
    virtual Array<int32_t> PayoutMultipliers() const { return Proto()->PayoutMultipliers; } // by bet level
    bool HasBetLevel(int32_t betLevel) const { return betLevel >= 0 && betLevel < std::ssize(PayoutMultipliers()); }
    int32_t GetPayoutMultiplier() const;
    int32_t GetCostToPlay() const { return BetAmountAt(GetPayoutMultiplier()); }
    int32_t GetCurrencyBalance() const { return AmountOf(CreditsResourceProtoID()); }
    int32_t CalculateInitialBetAmount() const; // the bet that is chosen when the player arrives

    std::vector<GeneratedLoot> DoSpin();
    JsonObject BuildStateResponse() const;
    virtual JsonObject BuildSpinResponse() const = 0; // for the last spin

protected:
    SlotsGame() = default;
    SlotsGame(ProtoRef<ProtoSlotsGame> proto, Reels reels)
        : _protoRef(std::move(proto)), _reelsBySymbolIndex(std::move(reels)) {}

    virtual int32_t CreditsResourceProtoID() const = 0; // the resource that the player bets
    virtual int32_t PremiumResourceProtoID() const = 0;
    virtual std::vector<GeneratedLoot> GameSpecificSpinLogic() = 0;

    Ref<ProtoSlotsGame> Proto() const { return Current(_protoRef); }
    int32_t BetLevel() const noexcept { return _betLevel; }
    Reels& ReelsBySymbolIndex() noexcept { return _reelsBySymbolIndex; }
    const Reels& ReelsBySymbolIndex() const noexcept { return _reelsBySymbolIndex; }

    std::vector<int32_t> GetJackpotValues() const;
    int32_t GetJackpotLevel(int32_t amount) const; // from 1; throws if it isn't a jackpot
    // Empty if nothing was won.
    std::string GetCelebrationLevel(int32_t totalWin) const;

    // Parts of the responses.
    static JsonArray ByReel(const Reels& values);
    JsonArray WinThresholds(int32_t totalWin) const;
    JsonObject Common(JsonArray deltas) const;
    static JsonObject Delta(int32_t amount, std::string_view currencyType);

private:
    int32_t AmountOf(int32_t resourceID) const;
    int32_t BetAmountAt(int32_t payoutMultiplier) const;

    ProtoRef<ProtoSlotsGame> _protoRef;
    Reels _reelsBySymbolIndex;
    int32_t _betLevel = 1;
    DateTime _lastPlayTime;
};

// Draws an index by weight. An index with weight 0 is never drawn.
int32_t ChooseIndexByWeight(IRandomNumberGenerator& random, std::span<const FixedPointNumber> weights);
// Draws a key for each value, and sorts the values by their keys.
void ShuffleByKeys(IRandomNumberGenerator& random, std::vector<int32_t>& values);

} // namespace Brackwen::Sim::Meta
