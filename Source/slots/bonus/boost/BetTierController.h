#pragma once
// The tiers of a slot machine's bets. Each tier has a minimum bet, and a list of the features that come with its bets.
//
//     const auto& tiers = game.Service<BetTierController>();
//     if (tiers.HasBetBoost()) …                             // whether any tier has a feature
//
// The controller listens from the start of the machine. It receives the tiers of a reply with BETBOOSTER_SETTIERS, the
// machine's bets with SET_WAGERS, and each new bet with CHANGE_WAGER_COMPLETE. It sends the events below when something
// changes. BETBOOSTER_BROADCASTTIERS requests the current state, and is answered with the first three:
//
//     BETBOOSTER_ONTIERSCHANGED            std::vector<BetTierInfo>, the lowest first
//     BETBOOSTER_ONCURRENTTIERCHANGED      BetTierInfo, that of the current bet; empty if there are no tiers
//     BETBOOSTER_ONTIERBETSCHANGED         std::vector<TierProgress>, for each bet (only when requested)
//     BETBOOSTER_ONCURRENTBETCHANGED       float, the progress of the current bet
#include "slots/model/BetModels.h"
#include "slots/model/WagerController.h"

namespace ZodaDerira2 {

// The position of a bet among the tiers. 1.5 is half way from the first bet of tier 1 to the first bet of tier 2, by
// the number of bets in between.
struct TierProgress {
    static void Describe(DescriptionOf<TierProgress>& type);
    float _progress = 0;
    int64_t _totalBet = 0;
};

// The data of BETBOOSTER_CELEBRATETIER: the tier's emblem flies from the bet's slider to `targetPoint`.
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

    void Accept(std::vector<BetTierInfo> tiers);
    void MeasureBets();
    size_t TierIndexOf(int64_t totalBet) const; // _tiers mustn't be empty
    WagerController& Wagers() const { return _game.Service<WagerController>(); }

    SlotGame& _game;
    EventsGroup _events;
    bool _hasWagers = false;
    std::optional<std::vector<BetTierInfo>> _waiting; // tiers that arrived before the bets
    std::vector<BetTierInfo> _tiers;
    std::optional<BetTierInfo> _current;
    std::vector<TierProgress> _progress;
};

} // namespace ZodaDerira2
