#pragma once
// Provides the player's progress in the season pass, and the rewards claimed so far, to all screens that show the pass.
//
//     const auto pass = services.Resolve<ZidorPassManager>();
//     if (pass->Pass()) ShowBadge(pass->CheckIfHaveClaimableReward(), pass->Event()->EndTime());
//     const ZidorPassManager::Goal goal = pass->CurrentMileStone();        // the third milestone: 15 of 50 points
//     if (pass->StatusOf(goal.Index, true) == PassRewardStatus::Claimable) …
//
// The player's simulation contains the points and the golden pass. Only the server knows which rewards were claimed, so
// it is queried at login. If it doesn't answer, the query is repeated every minute, and the pass is unavailable until
// the server answers. LastSeasonRewards.h grants the unclaimed rewards of the previous season.
#include "game/liveevents/ScheduledEvent.h"
#include "game/pass/ZidorPassMetaData.h"
#include "session/LoginServices.h"
#include "session/MetaSessionProvider.h"
#include "simulation/ISimulationProvider.h"

#include <set>

namespace Brackwen::Client {

using Sim::Proto::ProtoZidorPass;

enum class PassRewardStatus : int32_t { UnClaimable, Claimable, Claimed };

// Published in the Presentation event domain after the manager has updated its own state.
struct ZidorPassEventActivated {
    ProtoRef<ProtoZidorPass> ProtoZidorPass;
};
struct ZidorPassEventDeactivated {
    ProtoRef<ProtoZidorPass> ProtoZidorPass;
};
struct ZidorPassProgressChanged {}; // the player has received points or the golden pass, or has claimed a reward

class ZidorPassManager final : public Object, public ISeasonPassProgress {
public:
    // Telemetry names of the pass's screens, and of the screens that lead to the pass.
    struct PassScreenName {
        static constexpr const char *MainScreen = "main screen", *InfoScreen = "info screen",
                                    *PurchaseScreen = "purchase screen", *HomeScreen = "home screen",
                                    *IntroPopup = "intro popup";
    };
    // A milestone, or a tier of the bonus bank, and the player's points towards it.
    struct Goal {
        int32_t Index = 0;
        int32_t Points = 0, Needed = 0; // counted from the previous milestone or tier
        float Ratio() const;            // greater than 1 if there are more points than needed
        float Fill() const;             // from 0 to 1
        std::string ToString() const;   // "15/50"
    };

    ZidorPassManager(Ref<ISimulationProvider<MetaSimulation>> player, Ref<MetaSessionProvider> sessions,
                     Ref<IClock> clock);

    Task<> FetchZidorUserProgressData() override;
    // Returns the commands that claim the previous season's unclaimed rewards.
    Task<std::vector<Ref<ISimCommand>>> FindUnclaimedRewards() const;

    Ref<ProtoZidorPass> Pass() const;             // null between seasons, and until the server has answered
    Ref<Sim::Meta::ScheduledEvent> Event() const; // the season's event; null if Pass() is null
    const std::string& EventId() const { return Season().EventId(); }
    bool IsUnlocked() const { return Season().UnlockedFeature(); }
    int32_t UnlockedLevel() const;
    bool IsPurchasedGoldenPass() const { return Season().IsPremium(); }

    PassRewardStatus StatusOf(int32_t mileStone, bool isGolden) const; // UnClaimable if the milestone has no such gift
    Goal CurrentMileStone() const;                                     // the first unreached milestone, or the last one
    bool IsReachBonusBank() const;                                     // whether all milestones are reached
    Goal CurrentBonusTier() const; // the tier after the last claimed one; overfull if further tiers are reached
    bool HasFullBonusTier() const;
    bool CanClaimBonusBankReward() const { return HasFullBonusTier() && IsPurchasedGoldenPass(); }
    // Returns whether there is a reward to claim. A full bonus tier counts even without the golden pass.
    bool CheckIfHaveClaimableReward() const;

private:
    // The claimed rewards of a season, as indexes of milestones and bonus tiers.
    struct Claims {
        std::string EventId;
        std::set<int32_t> Free, Golden, BonusTiers;
    };
    static Claims ParseClaims(const JsonValue& answer);
    Task<std::optional<Claims>> FetchClaims(std::string eventId) const; // empty if the server doesn't answer
    Task<bool> UpdateClaims(std::string eventId);                       // false if the server doesn't answer
    static Task<> AskUntilAnswered(WeakRef<ZidorPassManager> pass, Ref<IClock> clock, std::string eventId);

    const Sim::Meta::ZidorPassMetaData& Season() const { return *_player->Sim()->ZidorPass(); }
    void Listen();

    const Ref<ISimulationProvider<MetaSimulation>> _player;
    const Ref<MetaSessionProvider> _sessions;
    const Ref<IClock> _clock;
    std::optional<Claims> _claims; // empty while unknown
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
