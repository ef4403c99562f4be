#include "slots/bonus/jackpots/NTierProgressiveController.h"

#include "runtime/text/Strings.h"
#include "slots/config/ConfigDocuments.h"

namespace ZodaDerira2 {

using namespace ModelStrategies;

QZ_RECORD(ProgressivePoolBetTierEventData, ProgressivePoolId, BetTier)

Routine NTierProgressiveController::BuildProgressivePools() {
    std::optional<NTierProgressivesDisplay> all;
    co_await LoadRecord(_game, "_common/zodaderira2", "Config/NTierProgressivesDisplay", all);
    std::string id = _game.Name;
    for (const auto& game : all ? all->ProgressiveGames : std::vector<NTierProgressiveGameDisplay>())
        if (EqualsIgnoringCase(game.ServerGameId, _game.Name)) {
            id = game.ProgressiveId.value_or(_game.Name);
            break;
        }

    const std::string path = "Config/" + id + "ProgressivesDisplay";
    co_await LoadRecord(_game, _game.Name, path, _display);
    _levelToPoolNames.Clear();
    if (!_display || !_display->PoolToLevel)
        QzLogger::LogError(
            "Slots", "There was an error retrieving or parsing the config {0} or PoolToLevel list is not set", path);
    else
        for (const auto& [level, pool] : *_display->PoolToLevel) _levelToPoolNames[level] = pool;

    if (const auto model = _game.Models.Get<NTierProgressiveModelStrategy>())
        if (auto tiers = ChargeTiersOf(*model)) _betTierToChargeTier = std::move(tiers);
    _pools = OpenPools(_game.Host->ProgressivesMetaModel(), GetStateDataFromModel());

    using Self = NTierProgressiveController;
    _events.RegisterEvent(CoreEvents::CHANGE_WAGER_COMPLETE, HandlerOf(this, &Self::Handle_CHANGE_WAGER_COMPLETE));
    _events.RegisterEvent("CollectJackpotWin", HandlerOf(this, &Self::Handle_CollectJackpotWin));
}

void NTierProgressiveController::AddChargeTier(ChargeTiers& tiers, int32_t betTier, int32_t chargeTier) const {
    if (!_display) return;
    const auto& displays = _display->ChargeTiersToDisplay;
    const auto found = std::ranges::find(displays, chargeTier, &ChargeTierDisplay::ChargeTier);
    if (found != displays.end()) tiers[betTier] = *found;
}

// Returns the charge tier of each bet, based on the bet's amount. If the model doesn't contain the amounts, uses
// BetLevelsToProgressiveTiers, where bets are counted from 1.
std::optional<NTierProgressiveController::ChargeTiers>
NTierProgressiveController::ChargeTiersOf(const NTierProgressiveModelStrategy& model) const {
    ChargeTiers tiers;
    if (model.ChargeInfoDTO && model.JackpotInfo) {
        for (const auto& [betTier, fullWager] : model.JackpotInfo->TierToFullWager) {
            const auto& all = model.ChargeInfoDTO->ChargeTiers;
            const auto reached = std::find_if(all.rbegin(), all.rend(), [wager = fullWager](const ChargeTierDTO& tier) {
                return wager >= tier.MinimumFullWager;
            });
            if (reached != all.rend()) AddChargeTier(tiers, betTier, reached->ChargeTier);
        }
        return tiers;
    }
    if (model.BetLevelsToProgressiveTiers.empty()) return {};
    for (const auto& levelToTier : model.BetLevelsToProgressiveTiers)
        if (levelToTier.size() < 2)
            QzLogger::LogError("Slots", "BetLevelsToProgressiveTiers has an incorrect levelToTier");
        else
            AddChargeTier(tiers, levelToTier[0] - 1, levelToTier[1]);
    return tiers;
}

ProgressivesStateData NTierProgressiveController::GetStateDataFromModel() const {
    ProgressivesStateData state;
    const auto model = _game.Models.Get<NTierProgressiveModelStrategy>();
    if (!model || !model->JackpotInfo) return state;
    for (const auto& [level, jackpots] : model->JackpotInfo->LevelToPerLevel) {
        const std::string* id = _levelToPoolNames.Find(level);
        if (!id) continue;
        ProgressivePoolStateData& pool = state[*id];
        pool = {};
        for (const auto& [betTier, jackpot] : jackpots.TierToPerJackpot) {
            pool.ResetBaseValueByBetTiers[betTier] = jackpot.Balance;
            pool.Jackpot = jackpot.Balance; // ends up as the balance of the last bet tier
        }
    }
    return state;
}

void NTierProgressiveController::Handle_CHANGE_WAGER_COMPLETE(const Value& data) {
    if (data.Is<BetResponse>()) _currentBet = data.As<BetResponse>();
    const int32_t betTier = data.Is<BetResponse>() ? _currentBet->_betIndex : 0;
    std::string animation;
    if (_betTierToChargeTier) {
        if (const auto display = GetChargeTierDisplayFromBetTier(betTier)) animation = display->BetAnimation;
    } else {
        if (!_display || !_display->PoolToLevel || betTier < 0 || betTier >= std::ssize(_display->BetAnimationNames))
            return;
        animation = _display->BetAnimationNames[static_cast<size_t>(betTier)];
    }
    if (!animation.empty()) _game.Events->DispatchEvent(animation);
    for (const auto& pool : _pools)
        _game.Events->DispatchEvent("ProgressiveBetTierChanged",
                                    ProgressivePoolBetTierEventData{pool->ProgressivePoolId(), betTier});
}

void NTierProgressiveController::Handle_CollectJackpotWin() {
    const auto model = _game.Models.Get<NTierProgressiveModelStrategy>();
    const auto meta = _game.Host->ProgressivesMetaModel();
    if (!meta || !model || model->PossibleGameCentricRelevant.empty()) return;
    const PossibleGameCentricRelevant& won = model->PossibleGameCentricRelevant[0];
    // Also updates the model, because the next stage builds its pools from it.
    for (const auto& [level, balance] : won.LevelToBalanceSeen)
        if (auto* const jackpots = model->JackpotInfo ? model->JackpotInfo->LevelToPerLevel.Find(level) : nullptr)
            jackpots->TierToPerJackpot[won.Tier].Balance = balance;
    meta->UpdateProgressiveState(GetStateDataFromModel(), true);
}

std::vector<std::string> NTierProgressiveController::GetEligibleProgressiveIds() const {
    std::vector<std::string> ids;
    const auto tier = _currentBet ? GetChargeTierDisplayFromBetTier(_currentBet->_betIndex) : std::nullopt;
    for (const auto& [level, id] : _levelToPoolNames)
        if (tier && level <= tier->ChargeTier &&
            std::ranges::find(_pools, id, [](const auto& pool) { return pool->ProgressivePoolId(); }) != _pools.end())
            ids.push_back(id);
    return ids.empty() ? std::vector<std::string>{"Unknown"} : ids;
}

std::optional<JackpotStrike> NTierProgressiveController::GetJackpotWonOnSpin() const {
    const auto model = _game.Models.Get<NTierProgressiveWinModelStrategy>();
    if (!model || model->PossibleJackpotStrike.empty()) return {};
    return model->PossibleJackpotStrike[0];
}

std::optional<ChargeTierDisplay> NTierProgressiveController::GetChargeTierDisplayFromBetTier(int32_t betTier) const {
    const auto* found = _betTierToChargeTier ? _betTierToChargeTier->Find(betTier) : nullptr;
    return found ? std::optional(*found) : std::nullopt;
}

} // namespace ZodaDerira2
