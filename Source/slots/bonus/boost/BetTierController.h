#pragma once
// Manages the bet tiers of a slot machine. Each tier has a minimum bet and a list of features that its bets enable.
//
//     const auto& tiers = game.Service<BetTierController>();
//     if (tiers.HasBetBoost()) …                             // whether any tier has a feature
//
// The controller handles events from the start of the machine: BETBOOSTER_SETTIERS contains the tiers of a reply,
// SET_WAGERS means that the machine's bets are known, and CHANGE_WAGER_COMPLETE contains each new bet. The controller
// sends the events below when their data changes. On BETBOOSTER_BROADCASTTIERS, it sends the first three of them with
// the current data:
//
//     BETBOOSTER_ONTIERSCHANGED            std::vector<BetTierInfo>, the lowest first
//     BETBOOSTER_ONCURRENTTIERCHANGED      BetTierInfo, the tier of the current bet; empty if there are no tiers
//     BETBOOSTER_ONTIERBETSCHANGED         std::vector<TierProgress>, for each bet (only when requested)
//     BETBOOSTER_ONCURRENTBETCHANGED       float, the progress of the current bet
#include "slots/model/BetModels.h"
#include "slots/model/WagerController.h"

namespace ZodaDerira2 {

// The position of a bet among the tiers. 1.5 is halfway between the first bets of tiers 1 and 2, measured in bet
// indexes.
struct TierProgress {
    static void Describe(DescriptionOf<TierProgress>& type);
    float _progress = 0;
    int64_t _totalBet = 0;
};

// The data of BETBOOSTER_CELEBRATETIER: the tier's emblem flies from the bet slider to `targetPoint`.
struct TierAndTargetStruct {
    static void Describe(DescriptionOf<TierAndTargetStruct>& type);
    int32_t tier = 0;
    Vec3 targetPoint;
};

class BetTierController : public Object {
public:
    explicit BetTierController(SlotGame& game);

    bool HasBetBoost() const;
    const std::vector<BetTierInfo>& Tiers() const noexcept { return _tiers; }
    const std::vector<TierProgress>& Progress() const noexcept { return _progress; } // the lowest bet first

private:
    void Handle_SetWagers();
    void Handle_SetTiers(const Value& data);
    void Handle_CHANGE_WAGER_COMPLETE(const Value& data);
    void Handle_BroadcastTiers();

    void ApplyTiers(std::vector<BetTierInfo> tiers);
    void UpdateProgress();
    size_t TierIndexOf(int64_t totalBet) const; // _tiers mustn't be empty
    WagerController& Wagers() const { return _game.Service<WagerController>(); }

    SlotGame& _game;
    EventsGroup _events;
    bool _hasWagers = false;
    std::optional<std::vector<BetTierInfo>> _pendingTiers; // tiers that arrived before the bets
    std::vector<BetTierInfo> _tiers;
    std::optional<BetTierInfo> _current;
    std::vector<TierProgress> _progress;
};

} // namespace ZodaDerira2
