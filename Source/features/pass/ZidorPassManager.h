#pragma once
// The player's progress in the season pass, and the rewards claimed so far, for everything that shows the pass.
//
//     const auto pass = services.Resolve<ZidorPassManager>();
//     if (pass->Pass()) ShowBadge(pass->CheckIfHaveClaimableReward(), pass->Event()->EndTime());
//     const ZidorPassManager::Stretch way = pass->CurrentMileStone();      // to the third one, 15 of 50 points
//     if (pass->StatusOf(way.Index, true) == PassRewardStatus::Claimable) …
//
// The points and the golden pass are in the player's game. Only the server knows what was claimed, so it is asked at
// the login. If it doesn't answer, it is asked again each minute, and there is no pass until it does.
// LastSeasonRewards.h gives the player the unclaimed rewards of the previous season.
#include "game/liveevents/ScheduledEvent.h"
#include "game/pass/ZidorPassMetaData.h"
#include "session/LoginServices.h"
#include "session/MetaSessionProvider.h"
#include "simulation/ISimulationProvider.h"

#include <set>

namespace Brackwen::Client {

using Sim::Proto::ProtoZidorPass;

enum class PassRewardStatus : int32_t { UnClaimable, Claimable, Claimed };

// Published on the presentation's domain, after the manager has updated its own state.
struct ZidorPassEventActivated {
    ProtoRef<ProtoZidorPass> ProtoZidorPass;
};
struct ZidorPassEventDeactivated {
    ProtoRef<ProtoZidorPass> ProtoZidorPass;
};
struct ZidorPassProgressChanged {}; // the player has got points or the golden pass, or claimed something

class ZidorPassManager final : public Object, public ISeasonPassProgress {
public:
    // The telemetry's names for the screens of the pass, and for those that lead to it.
    struct PassScreenName {
        static constexpr const char *MainScreen = "main screen", *InfoScreen = "info screen",
                                    *PurchaseScreen = "purchase screen", *HomeScreen = "home screen",
                                    *IntroPopup = "intro popup";
    };
    // The way to a milestone, or to a tier of the bonus bank.
    struct Stretch {
        int32_t Index = 0;
        int32_t Points = 0, Needed = 0; // since the previous milestone or tier
        float Ratio() const;            // more than 1 if it is overfull
        float Fill() const;             // from 0 to 1
        std::string ToString() const;   // "15/50"
    };

    ZidorPassManager(Ref<ISimulationProvider<MetaSimulation>> player, Ref<MetaSessionProvider> sessions,
                     Ref<IClock> clock);

    Task<> FetchZidorUserProgressData() override;
    // Returns the commands that claim the rewards which the player left unclaimed in the previous season.
    Task<std::vector<Ref<ISimCommand>>> FindForgottenRewards() const;

    Ref<ProtoZidorPass> Pass() const;             // null between seasons
    Ref<Sim::Meta::ScheduledEvent> Event() const; // the season; null between seasons
    const std::string& EventId() const { return Season().EventId(); }
    bool IsUnlocked() const { return Season().UnlockedFeature(); }
    int32_t UnlockedLevel() const;
    bool IsPurchasedGoldenPass() const { return Season().IsPremium(); }

    PassRewardStatus StatusOf(int32_t mileStone, bool isGolden) const; // UnClaimable if the milestone has no such gift
    Stretch CurrentMileStone() const;                                  // the first that isn't reached, or else the last
    bool IsReachBonusBank() const;                                     // whether all milestones are reached
    Stretch CurrentBonusTier() const; // the tier after the last claimed one; overfull if further tiers are reached
    bool HasFullBonusTier() const;
    bool CanClaimBonusBankReward() const { return HasFullBonusTier() && IsPurchasedGoldenPass(); }
    // A full tier of the bonus bank counts even if the player doesn't have the golden pass yet.
    bool CheckIfHaveClaimableReward() const;

private:
    // The claims of a season.
    struct Progress {
        std::string EventId;
        std::set<int32_t> Free, Golden, BonusTiers;
    };
    static Progress ReadProgress(const JsonValue& answer);
    Task<std::optional<Progress>> FetchProgress(std::string eventId) const; // empty if the server doesn't answer
    Task<bool> TakeProgress(std::string eventId);                           // false if the server doesn't answer
    static Task<> AskUntilAnswered(WeakRef<ZidorPassManager> pass, Ref<IClock> clock, std::string eventId);

    const Sim::Meta::ZidorPassMetaData& Season() const { return *_player->Sim()->ZidorPass(); }
    void Listen();

    const Ref<ISimulationProvider<MetaSimulation>> _player;
    const Ref<MetaSessionProvider> _sessions;
    const Ref<IClock> _clock;
    std::optional<Progress> _progress; // empty while it isn't known
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
