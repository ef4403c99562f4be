#pragma once
// The tiers of a machine's bets: each begins at a bet, and names the features that such bets buy.
//
//     const auto& tiers = game.Service<BetTierController>();
//     if (tiers.HasBetBoost()) …                             // any tier buys a feature
//
// It listens from the machine's start on: replies bring tiers (BETBOOSTER_SETTIERS), and the wager controller brings
// its bets (SET_WAGERS) and each change (CHANGE_WAGER_COMPLETE). Code that shows the tiers sends
// BETBOOSTER_BROADCASTTIERS, and receives these events, also whenever something changes:
//
//     BETBOOSTER_ONTIERSCHANGED            std::vector<BetTierInfo>, the lowest first
//     BETBOOSTER_ONCURRENTTIERCHANGED      BetTierInfo, that of the current bet; empty if there are no tiers
//     BETBOOSTER_ONTIERBETSCHANGED         std::vector<TierProgress>, for each bet (only when asked)
//     BETBOOSTER_ONCURRENTBETCHANGED       float, the progress of the current bet
#include "slots/model/BetModels.h"
#include "slots/model/WagerController.h"

namespace ZodaDerira2 {

// How far a bet reaches: 1.5 is half way, by the number of bets, from the beginning of tier 1 to that of tier 2.
struct TierProgress {
    static void Describe(DescriptionOf<TierProgress>& type);
    float _progress = 0;
    int64_t _totalBet = 0;
};

// The data of BETBOOSTER_CELEBRATETIER: something flies from the reels to the tier's icon.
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
    size_t PlaceOfTier(int64_t totalBet) const; // an index in the list, which mustn't be empty
    WagerController& Wagers() const { return _game.Service<WagerController>(); }

    SlotGame& _game;
    EventsGroup _events;
    bool _hasWagers = false;
    std::optional<std::vector<BetTierInfo>> _waiting; // until there are bets
    std::vector<BetTierInfo> _tiers;
    std::optional<BetTierInfo> _current;
    std::vector<TierProgress> _progress;
};

} // namespace ZodaDerira2
