#pragma once
// Manages the bets that a machine offers and the player's current bet.
//
//     game.Events->DispatchEvent(CoreEvents::CHANGE_WAGER, eWagerType::eBetIncrease);    // or the total as a number
//     const auto& wagers = game.Service<WagerController>();
//     wagers.GetTotalWager(), wagers.GetCurrentWagerPerLine()
//
// The controller responds with CHANGE_WAGER_COMPLETE and a BetResponse, or with CHANGE_WAGER_LEVEL_LOCKED and the level
// that unlocks the next bet. CHANGE_WAGER_ATOMIC only gets a response if the bet has changed. SET_WAGERS is sent with
// all bets after the first reply that contains them. Changes that are requested earlier are deferred until then.
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

enum class eWagerType : int32_t { eNone, eBetValue, eBetRefresh, eBetIncrease, eBetDecrease, eBetMax, eBetCurrentMax };
void Describe(DescriptionOf<eWagerType>& type);

// Scripts access the members of the next three structures by name.
struct BetDescription {
    static void Describe(DescriptionOf<BetDescription>& type);
    int64_t _totalBet = 0;
    int32_t _unlockLevel = 0; // -1: unknown
    int32_t _index = 0;
    int32_t _totalLines = 0;                   // 0 if the host lists total bets instead of wagers per line
    int64_t _sideWager = 0, _wagerPerLine = 0; // also 0 if the host lists total bets
};
struct BetResponse {
    static void Describe(DescriptionOf<BetResponse>& type);
    int64_t _totalBet = 0;
    int32_t _previousBetIndex = 0, _betIndex = 0, _highestBetIndex = 0, _highestValidBetIndex = 0;
    bool _currentMaxBet = false, _currentMinBet = false;
    int32_t _nextUnlockLevel = -1; // -1: all bets are unlocked
};
struct BetChangedData { // sent with the event "VqBetChange"
    static void Describe(DescriptionOf<BetChangedData>& type);
    int32_t PreviousBetIndex = 0, CurrentBetIndex = 0;
    int64_t PreviousBetTotal = 0, CurrentBetTotal = 0, MaxBetTotal = 0;
    float BetRatio = 0; // from 0 for the lowest bet to 1 for the highest
};

// A wager per line, and the level that unlocks it.
struct MetaInfoUnlock {
    static void Describe(DescriptionOf<MetaInfoUnlock>& type);
    int32_t level = 0;
    int64_t value = 0;
};

class WagerController : public Object {
public:
    explicit WagerController(SlotGame& game);
    static constexpr const char* cLastBet = "LastBet"; // storage key of the current total bet

    const std::vector<BetDescription>& GetAllBets() const noexcept { return _allBets; } // in ascending order
    const std::optional<BetDescription>& CurrentBet() const noexcept { return _current; }
    const std::optional<BetDescription>& PreviousBet() const noexcept { return _previous; }
    int64_t GetTotalWager() const { return _current ? _current->_totalBet : 0; }
    // Returns the total bet of the last spin request. The player may have changed the current bet since then.
    int64_t GetSpinWager() const { return _spinWager.value_or(GetTotalWager()); }
    void KeepSpinWager() { _spinWager = GetTotalWager(); }
    int64_t GetCurrentWagerPerLine() const { return _current ? _current->_wagerPerLine : 0; }
    int32_t GetCurrentWagerPerLineIndex() const { return _current ? _current->_index : 0; }
    int32_t GetTotalLines() const noexcept { return _totalLines; }
    int64_t GetSideWager() const noexcept { return _sideWager; }
    bool ShouldUseLegacyData() const noexcept { return _usesLegacyData; } // spin requests contain the wager per line
    BetResponse GetCurrentBetResponse() const;

    // If there are no bets, the following functions return a bet with a total of 0.
    BetDescription FindBetByValue(int64_t total) const; // the highest bet up to `total`, or the lowest bet
    BetDescription FindBetByIndex(int32_t index) const;
    BetDescription GetMaxBet() const;
    BetDescription GetLowestValidBet() const;
    BetDescription GetHighestAchievedValidBet() const;            // the highest bet that the player's level allows
    BetDescription GetLowestAffordableBet(double coinMult) const; // the highest unlocked bet <= chips * `coinMult`
    std::vector<MetaInfoUnlock> GetLineBetUnlocks() const;
    int32_t GetLevel() const { return _game.PlayerLevel(); }
    int64_t GetPlayerCoins() const { return _game.Host->GetCurrencyBalance(); }

    void ResetAllBets();

private:
    void Handle_CHANGE_WAGER(const Value& data);
    void Handle_CHANGE_WAGER_ATOMIC(const Value& data);
    void Handle_MODEL_PROCESS_COMEPLETE();

    BetDescription ValidateWager(int64_t wager) const;
    BetDescription FindLastAllowedBet(const std::function<bool(const BetDescription&)>& isAllowed) const;
    bool ChangeWager(const Value& data);
    bool ApplyWagerType(eWagerType type);
    void SetCurrentBet(const BetDescription& bet);
    void AnnounceChange() const;
    bool IsDialog() const { return _game.Name.find("dialog/") != std::string::npos; }

    SlotGame& _game;
    EventsGroup _events;
    int32_t _totalLines = 0;
    int64_t _sideWager = 0;
    bool _usesLegacyData = true;
    std::vector<BetDescription> _allBets;
    std::optional<BetDescription> _previous, _current;
    std::optional<int64_t> _spinWager;
    std::vector<Value> _waiting, _waitingAtomic; // changes requested before the bets were known
};

} // namespace ZodaDerira2
