#pragma once
// A service for jackpots whose value also depends on the bet. Each jackpot has a level.
//
//     auto& jackpots = game.Service<NTierProgressiveController>();
//     co_await jackpots.BuildProgressivePools();                     // after the first reply
//     for (const auto& pool : jackpots.GetProgressivePools()) …
//
// When the bet changes, the controller sends the bet's animation event (see ProgressivesDisplay), and
// "ProgressiveBetTierChanged" for each pool. On "CollectJackpotWin", it updates the balances of the pools.
#include "slots/bonus/jackpots/IProgressivesMetaModel.h"
#include "slots/bonus/jackpots/ProgressiveDisplays.h"
#include "slots/model/JackpotModels.h"
#include "slots/model/WagerController.h"

namespace ZodaDerira2 {

struct ProgressivePoolBetTierEventData { // the data of "ProgressiveBetTierChanged"
    static void Describe(DescriptionOf<ProgressivePoolBetTierEventData>& type);
    std::string ProgressivePoolId;
    int32_t BetTier = 0; // the bet's index in the list of bets
};

class NTierProgressiveController : public Object {
public:
    explicit NTierProgressiveController(SlotGame& game) : _game(game), _events(game.Events) {}

    Routine BuildProgressivePools();
    bool IsProgressiveActive() const noexcept { return !_pools.empty(); }
    const std::vector<Ref<IProgressivePool>>& GetProgressivePools() const noexcept { return _pools; }
    const std::optional<ProgressivesDisplay>& GetProgressivesDisplay() const noexcept { return _display; }
    std::vector<std::string> GetEligibleProgressiveIds() const; // pools that the current bet can win; "Unknown" if none
    std::optional<ModelStrategies::JackpotStrike> GetJackpotWonOnSpin() const;
    std::optional<ChargeTierDisplay> GetChargeTierDisplayFromBetTier(int32_t betTier) const;
    bool ChargeTiersEnabled() const noexcept { return _betTierToChargeTier.has_value(); }
    Ref<ModelStrategies::NTierProgressiveWinModelStrategy> LastShownWin; // shared by the panels of all stages

private:
    using ChargeTiers = Dictionary<int32_t, ChargeTierDisplay>; // by bet tier

    void Handle_CHANGE_WAGER_COMPLETE(const Value& data);
    void Handle_CollectJackpotWin();
    void AddChargeTier(ChargeTiers& tiers, int32_t betTier, int32_t chargeTier) const;
    std::optional<ChargeTiers> ChargeTiersOf(const ModelStrategies::NTierProgressiveModelStrategy& model) const;
    ProgressivesStateData GetStateDataFromModel() const;

    SlotGame& _game;
    EventsGroup _events;
    std::optional<ProgressivesDisplay> _display;
    Dictionary<int32_t, std::string> _levelToPoolNames;
    std::optional<ChargeTiers> _betTierToChargeTier;
    std::vector<Ref<IProgressivePool>> _pools;
    std::optional<BetResponse> _currentBet;
};

} // namespace ZodaDerira2
