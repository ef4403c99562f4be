#pragma once
// The state of a slot machine: the player's bet, and the symbols of the last spin. The simulation determines the result
// of each spin. The client's reels only display the result, based on the responses that SlotsGame builds.
//
// SlotsManager.h starts and plays the machines. Derived classes implement them: SlotsGame_BrisvaneChips.h and
// SlotsGame_BrisvaneDiamonds.h.
#include "game/MetaSimObject.h"
#include "game/loot/GeneratedLoot.h"
#include "game/zidor/minigames/Minigames.h"
#include "runtime/json/JsonValue.h"

namespace Brackwen::Sim::Meta {

class SlotsGame : public MetaSimObject {
public:
    static constexpr int32_t cReels = 5, cRows = 3;
    // Symbols, reel by reel, from top to bottom.
    using Reels = std::vector<int32_t>;

    static void Describe(DescriptionOf<SlotsGame>& type);

    // `betLevel` is an index into the payout multipliers. It isn't validated here, but functions that use an invalid
    // bet level throw.
    void SetBetLevel(int32_t betLevel) { _betLevel = betLevel; }
    virtual Array<int32_t> PayoutMultipliers() const { return Proto()->PayoutMultipliers; } // indexed by bet level
    bool HasBetLevel(int32_t betLevel) const { return betLevel >= 0 && betLevel < std::ssize(PayoutMultipliers()); }
    int32_t GetPayoutMultiplier() const;
    int32_t GetCostToPlay() const { return BetAmountAt(GetPayoutMultiplier()); }
    int32_t GetCurrencyBalance() const { return AmountOf(CreditsResourceProtoID()); }
    int32_t CalculateInitialBetAmount() const; // the bet that is preselected when the player opens the machine

    std::vector<GeneratedLoot> DoSpin();
    JsonObject BuildStateResponse() const;
    virtual JsonObject BuildSpinResponse() const = 0; // describes the last spin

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
    int32_t GetJackpotLevel(int32_t amount) const; // starts at 1; throws if `amount` isn't a jackpot
    // Returns an empty string if nothing was won.
    std::string GetCelebrationLevel(int32_t totalWin) const;

    // Parts of the responses.
    static JsonArray GroupByReel(const Reels& values);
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

// Returns a random index, weighted by `weights`. Never returns an index with weight 0.
int32_t ChooseIndexByWeight(IRandomNumberGenerator& random, std::span<const FixedPointNumber> weights);
// Shuffles the values by assigning a random key to each, and sorting them by key.
void ShuffleByKeys(IRandomNumberGenerator& random, std::vector<int32_t>& values);

} // namespace Brackwen::Sim::Meta
