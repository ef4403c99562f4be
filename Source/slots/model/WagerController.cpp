#include "slots/model/WagerController.h"

#include "slots/game/StoredValues.h"

namespace ZodaDerira2 {

QZ_ENUMERATION(eWagerType, eNone, eBetValue, eBetRefresh, eBetIncrease, eBetDecrease, eBetMax, eBetCurrentMax)
QZ_RECORD(BetDescription, _totalBet, _unlockLevel, _index, _totalLines, _sideWager, _wagerPerLine)
QZ_RECORD(BetResponse, _totalBet, _previousBetIndex, _betIndex, _highestBetIndex, _highestValidBetIndex, _currentMaxBet,
          _currentMinBet, _nextUnlockLevel)
QZ_RECORD(MetaInfoUnlock, level, value)
QZ_RECORD(BetChangedData, PreviousBetIndex, CurrentBetIndex, PreviousBetTotal, CurrentBetTotal, MaxBetTotal, BetRatio)

WagerController::WagerController(SlotGame& game) : _game(game), _events(game.Events) {
    using Self = WagerController;
    _events.RegisterEvent(CoreEvents::CHANGE_WAGER, HandlerOf(this, &Self::Handle_CHANGE_WAGER));
    _events.RegisterEvent(CoreEvents::CHANGE_WAGER_ATOMIC, HandlerOf(this, &Self::Handle_CHANGE_WAGER_ATOMIC));
    _events.RegisterEvent(CoreEvents::MODEL_PROCESS_COMEPLETE, HandlerOf(this, &Self::Handle_MODEL_PROCESS_COMEPLETE));
    if (const auto calculator = game.Host->InitialBetCalculator())
        if (auto preparation = calculator->Initialize()) game.StartRoutine(std::move(*preparation));
}

std::vector<MetaInfoUnlock> WagerController::GetLineBetUnlocks() const {
    const Value* wagers = _game.Values.Find("ValidPaylineWagers");
    if (!wagers || !wagers->Is<std::vector<int64_t>>()) return {};
    const std::vector<int32_t> levels = _game.BetTierUnlockLevels();
    std::vector<MetaInfoUnlock> unlocks;
    for (const int64_t wager : wagers->As<std::vector<int64_t>>()) {
        const size_t tier = std::min(unlocks.size() + 1, levels.size());
        const bool isUnlockedFromStart = _game.Configuration.GameData.UnlockAllBetLines || tier == 0;
        unlocks.push_back({isUnlockedFromStart ? 1 : levels[tier - 1], wager});
    }
    return unlocks;
}

void WagerController::ResetAllBets() {
    const GameDataConfig& data = _game.Configuration.GameData;
    const WritableModel& values = _game.Values;
    _totalLines = data.NumberOfPaylines;
    _sideWager = data.SideWager;
    _usesLegacyData = !values.Get<bool>("UseFullWagerRequest");
    _allBets.clear();

    const std::vector<MetaInfoUnlock> unlocks = GetLineBetUnlocks();
    const auto addFull = [&](int64_t total) {
        const size_t at = _allBets.size();
        const int32_t level = at < unlocks.size() ? unlocks[at].level : -1;
        _allBets.push_back({._totalBet = total, ._unlockLevel = level, ._index = static_cast<int32_t>(at)});
    };
    if (data.ApplyChargeTiersToWagers) {
        std::ranges::for_each(values.Get<std::vector<int64_t>>("ChargeTierAvaiableFullWagers"), addFull);
        return;
    }
    const auto full = values.Get<std::vector<std::vector<int64_t>>>("ValidPaylineWagersFull");
    if (!full.empty() && !_usesLegacyData && data.ShouldCallState) {
        for (const auto& wager : full) addFull(wager.at(0));
        return;
    }
    const int64_t cost = values.Get<int64_t>("CostToPlay");
    for (const MetaInfoUnlock& unlock : unlocks) {
        const int64_t wager = unlock.value;
        const int64_t total = data.ShouldUseCostDescription ? wager * cost : _totalLines * (wager + _sideWager);
        const size_t at = _allBets.size();
        const bool isStated = at < full.size() && full[at].at(0) != -1;
        _allBets.push_back(
            {isStated ? full[at][0] : total, unlock.level, static_cast<int32_t>(at), _totalLines, _sideWager, wager});
    }
}

// Returns the last bet before the first disallowed one, or the lowest bet if even that one is disallowed.
BetDescription WagerController::FindLastAllowedBet(const std::function<bool(const BetDescription&)>& isAllowed) const {
    if (_allBets.empty()) return {};
    const auto end = std::ranges::find_if_not(_allBets, isAllowed);
    return end == _allBets.begin() ? _allBets.front() : *std::prev(end);
}

BetDescription WagerController::ValidateWager(int64_t wager) const {
    const int32_t level = _game.PlayerLevel();
    return FindLastAllowedBet([&](const auto& bet) { return bet._totalBet <= wager && bet._unlockLevel <= level; });
}
BetDescription WagerController::FindBetByValue(int64_t total) const {
    return FindLastAllowedBet([&](const auto& bet) { return bet._totalBet <= total; });
}
BetDescription WagerController::FindBetByIndex(int32_t index) const {
    if (_allBets.empty()) return {};
    return index >= 0 && index < std::ssize(_allBets) ? _allBets[static_cast<size_t>(index)] : _allBets.front();
}
BetDescription WagerController::GetMaxBet() const { return _allBets.empty() ? BetDescription() : _allBets.back(); }
BetDescription WagerController::GetLowestValidBet() const { return FindBetByIndex(0); }
BetDescription WagerController::GetHighestAchievedValidBet() const {
    return ValidateWager(std::numeric_limits<int64_t>::max());
}
BetDescription WagerController::GetLowestAffordableBet(double coinMult) const {
    const double chips = static_cast<double>(_game.Host->GetCurrencyBalance()) * coinMult;
    return ValidateWager(
        FindLastAllowedBet([&](const auto& bet) { return static_cast<double>(bet._totalBet) <= chips; })._totalBet);
}

BetResponse WagerController::GetCurrentBetResponse() const {
    const BetDescription current = _current.value_or(BetDescription()), highest = GetHighestAchievedValidBet();
    const bool isAllUnlocked = highest._index + 1 >= std::ssize(_allBets);
    return {._totalBet = current._totalBet,
            ._previousBetIndex = _previous.value_or(current)._index,
            ._betIndex = current._index,
            ._highestBetIndex = GetMaxBet()._index,
            ._highestValidBetIndex = highest._index,
            ._currentMaxBet = highest._index == current._index,
            ._currentMinBet = GetLowestValidBet()._index == current._index,
            ._nextUnlockLevel = isAllUnlocked ? -1 : FindBetByIndex(highest._index + 1)._unlockLevel};
}

void WagerController::SetCurrentBet(const BetDescription& bet) {
    _previous = std::exchange(_current, bet);
    SetLong(*_game.Stored, cLastBet, bet._totalBet);
}

// Returns false if there is no higher or lower bet, or if the next higher bet is locked.
bool WagerController::ChangeWager(const Value& data) {
    const bool isLong = data.Is<int64_t>();
    if (!isLong && !data.Is<int32_t>())
        return ApplyWagerType(data.Is<eWagerType>() ? data.As<eWagerType>() : eWagerType::eNone);
    const int64_t total = isLong ? data.As<int64_t>() : data.As<int32_t>();
    if (total != -1) SetCurrentBet(FindBetByValue(total));
    return true;
}

bool WagerController::ApplyWagerType(eWagerType type) {
    const int32_t index = GetCurrentWagerPerLineIndex();
    switch (type) {
    case eWagerType::eBetRefresh:
        _previous = std::exchange(_current, FindBetByValue(GetLong(*_game.Stored, cLastBet)));
        break;
    case eWagerType::eBetIncrease: {
        if (index + 1 >= std::ssize(_allBets)) return false;
        const BetDescription next = FindBetByIndex(index + 1);
        if (GetHighestAchievedValidBet()._totalBet < next._totalBet) {
            _game.Events->DispatchEvent(CoreEvents::CHANGE_WAGER_LEVEL_LOCKED, next._unlockLevel);
            return false;
        }
        SetCurrentBet(next);
        _game.BILogger->LogBetChange(true);
        break;
    }
    case eWagerType::eBetDecrease:
        if (index == 0) return false;
        SetCurrentBet(FindBetByIndex(index - 1));
        _game.BILogger->LogBetChange(false);
        break;
    case eWagerType::eBetMax: SetCurrentBet(GetHighestAchievedValidBet()); break;
    case eWagerType::eBetCurrentMax: SetCurrentBet(GetLowestAffordableBet(1)); break;
    default: return true;
    }
    AnnounceChange();
    return true;
}

void WagerController::AnnounceChange() const {
    if (!_previous) return;
    const auto steps = static_cast<float>(std::max<size_t>(_allBets.size(), 2) - 1);
    _game.Events->DispatchEvent("VqBetChange",
                                BetChangedData{.PreviousBetIndex = _previous->_index,
                                               .CurrentBetIndex = _current->_index,
                                               .PreviousBetTotal = _previous->_totalBet,
                                               .CurrentBetTotal = _current->_totalBet,
                                               .MaxBetTotal = GetMaxBet()._totalBet,
                                               .BetRatio = static_cast<float>(_current->_index) / steps});
}

void WagerController::Handle_CHANGE_WAGER(const Value& data) {
    if (_allBets.empty()) return _waiting.push_back(data);
    if (ChangeWager(data)) _game.Events->DispatchEvent(CoreEvents::CHANGE_WAGER_COMPLETE, GetCurrentBetResponse());
}

void WagerController::Handle_CHANGE_WAGER_ATOMIC(const Value& data) {
    if (_allBets.empty()) return _waitingAtomic.push_back(data);
    const int64_t before = GetLong(*_game.Stored, cLastBet);
    ChangeWager(data);
    if (GetLong(*_game.Stored, cLastBet) == before) return;
    _game.Events->DispatchEvent(CoreEvents::CHANGE_WAGER_COMPLETE, GetCurrentBetResponse());
    _game.Stored->SetInt("HasSetLastBet", 1);
}

// Ignores the event in dialogs. A dialog is a machine inside another machine and must not change the other machine's
// wager.
void WagerController::Handle_MODEL_PROCESS_COMEPLETE() {
    if (IsDialog()) return;
    ResetAllBets();
    const auto calculator = _game.Host->InitialBetCalculator();
    if (_game.Stored->Has(cLastBet) && !(calculator && calculator->RefreshEveryGameEntry()))
        _current = FindBetByValue(GetLong(*_game.Stored, cLastBet));
    else
        _current = ValidateWager(calculator ? calculator->GetInitialWager() : _game.Host->GetCurrencyBalance());
    _previous = _current;
    if (!_allBets.empty()) SetLong(*_game.Stored, cLastBet, _current->_totalBet);
    _game.Events->DispatchEvent(CoreEvents::SET_WAGERS, _allBets);
    if (_allBets.empty()) return;
    for (const Value& data : std::exchange(_waiting, {})) Handle_CHANGE_WAGER(data);
    for (const Value& data : std::exchange(_waitingAtomic, {})) Handle_CHANGE_WAGER_ATOMIC(data);
}

} // namespace ZodaDerira2
