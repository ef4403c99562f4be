#include "slots/bonus/boost/BetTierController.h"

namespace ZodaDerira2 {

QZ_RECORD(TierProgress, _progress, _totalBet)
QZ_RECORD(TierAndTargetStruct, tier, targetPoint)

static bool IsBoosted(const BetTierInfo& tier) {
    return std::ranges::find(tier._featureKeys, "None") == tier._featureKeys.end();
}

// Returns whether the tiers have individual minimum bets. If they don't, all boosted tiers have the same minimum bet.
static bool HaveOwnBets(const std::vector<BetTierInfo>& tiers) {
    if (tiers.size() < 2 || IsBoosted(tiers[0])) return true;
    return std::ranges::any_of(tiers.begin() + 2, tiers.end(),
                               [&](const BetTierInfo& tier) { return tier._minBet != tiers[1]._minBet; });
}

BetTierController::BetTierController(SlotGame& game) : _game(game), _events(game.Events) {
    using Self = BetTierController;
    _events.RegisterEvent(CoreEvents::SET_WAGERS, HandlerOf(this, &Self::Handle_SetWagers));
    _events.RegisterEvent(CoreEvents::BETBOOSTER_SETTIERS, HandlerOf(this, &Self::Handle_SetTiers));
    _events.RegisterEvent(CoreEvents::CHANGE_WAGER_COMPLETE, HandlerOf(this, &Self::Handle_CHANGE_WAGER_COMPLETE));
    _events.RegisterEvent(CoreEvents::BETBOOSTER_BROADCASTTIERS, HandlerOf(this, &Self::Handle_BroadcastTiers));
}

bool BetTierController::HasBetBoost() const { return std::ranges::any_of(_tiers, IsBoosted); }

void BetTierController::Handle_SetWagers() {
    _hasWagers = true;
    if (_pendingTiers) ApplyTiers(*std::exchange(_pendingTiers, std::nullopt));
    UpdateProgress();
}

void BetTierController::Handle_SetTiers(const Value& data) {
    if (!data.Is<std::vector<BetTierInfo>>()) return;
    _pendingTiers = data.As<std::vector<BetTierInfo>>();
    if (_hasWagers) Handle_SetWagers();
}

void BetTierController::ApplyTiers(std::vector<BetTierInfo> tiers) {
    // The default minimum bets of the tiers, as indexes in the list of bets.
    static constexpr int32_t cDefaultBetIndexes[] = {0, 3, 7, 12};
    std::ranges::stable_sort(tiers, {}, &BetTierInfo::_tierId);
    const bool haveOwnBets = HaveOwnBets(tiers);
    for (BetTierInfo& tier : tiers) {
        BetDescription lowest = Wagers().FindBetByValue(tier._minBet);
        if (!haveOwnBets) {
            const int32_t highest = Wagers().GetMaxBet()._index;
            const bool hasDefault = tier._tierId >= 0 && tier._tierId < std::ssize(cDefaultBetIndexes);
            const int32_t betIndex = hasDefault ? std::min(cDefaultBetIndexes[tier._tierId], highest) : highest;
            QzLogger::LogWarning("BetTier", "Initializing tier {0} with wager index:{1}", tier._tierId, betIndex);
            lowest = Wagers().FindBetByIndex(betIndex);
        }
        tier._minBet = lowest._totalBet;
        tier._unlockLevel = lowest._unlockLevel;
    }
    _tiers = std::move(tiers);
    _game.Events->DispatchEvent(CoreEvents::BETBOOSTER_ONTIERSCHANGED, _tiers);
    if (_tiers.empty()) return _current.reset();
    _current = _tiers[TierIndexOf(Wagers().GetTotalWager())];
    _game.Events->DispatchEvent(CoreEvents::BETBOOSTER_ONCURRENTTIERCHANGED, *_current);
}

size_t BetTierController::TierIndexOf(int64_t totalBet) const {
    size_t index = 0;
    for (size_t i = 0; i < _tiers.size(); ++i)
        if (_tiers[i]._minBet <= totalBet) index = i;
    return index;
}

void BetTierController::UpdateProgress() {
    _progress.clear();
    if (_tiers.empty()) return;
    const auto firstBetIndexOf = [&](size_t tier) {
        return tier < _tiers.size() ? Wagers().FindBetByValue(_tiers[tier]._minBet)._index
                                    : Wagers().GetMaxBet()._index;
    };
    for (const BetDescription& bet : Wagers().GetAllBets()) {
        const size_t tier = TierIndexOf(bet._totalBet);
        const int32_t begin = firstBetIndexOf(tier), end = firstBetIndexOf(tier + 1);
        const float share = begin == end ? 1 : static_cast<float>(bet._index - begin) / static_cast<float>(end - begin);
        _progress.push_back({static_cast<float>(_tiers[tier]._tierId) + share, bet._totalBet});
    }
}

void BetTierController::Handle_CHANGE_WAGER_COMPLETE(const Value& data) {
    if (!data.Is<BetResponse>() || _tiers.empty()) return;
    const int64_t total = data.As<BetResponse>()._totalBet;
    const BetTierInfo& tier = _tiers[TierIndexOf(total)];
    if (_current != tier) {
        _current = tier;
        _game.Events->DispatchEvent(CoreEvents::BETBOOSTER_ONCURRENTTIERCHANGED, tier);
    }
    const auto progress = std::ranges::find(_progress, total, &TierProgress::_totalBet);
    if (progress != _progress.end())
        _game.Events->DispatchEvent(CoreEvents::BETBOOSTER_ONCURRENTBETCHANGED, progress->_progress);
    else
        QzLogger::LogWarning("BetTier",
                             "Current Bet {0} is not in Bet Amount Tier Progress. Event "
                             "BETBOOSTER_ONCURRENTBETCHANGED was not raised.",
                             total);
}

void BetTierController::Handle_BroadcastTiers() {
    EventSystem& events = *_game.Events;
    events.DispatchEvent(CoreEvents::BETBOOSTER_ONTIERSCHANGED, _tiers);
    events.DispatchEvent(CoreEvents::BETBOOSTER_ONCURRENTTIERCHANGED, _current ? Value(*_current) : Value());
    events.DispatchEvent(CoreEvents::BETBOOSTER_ONTIERBETSCHANGED, _progress);
    for (int32_t color = 1; color <= 3; ++color)
        events.DispatchEvent("BETBOOSTER_SETTIERCOLOR_" + std::to_string(color), color);
}

} // namespace ZodaDerira2
