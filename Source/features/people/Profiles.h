#pragma once
// Models for player profiles: statistics, badges, and the casino with the biggest win.
//
//     const auto own = New<ProfileModel>(services.Player, misc->MinimumBadgeSlots);
//
//     const auto others = New<SocialProfileModel>(services);                // empty until Init() is called
//     if (const auto profile = co_await players->GetSocialPlayerProfile(id)) others->Init(*profile);
#include "features/MetaServices.h"
#include "features/people/People.h"

namespace Brackwen::Client {

class StatModel final : public NamedModelCollection {
public:
    explicit StatModel(const Sim::Meta::StatTracker::StatItem& item);
    static void Describe(DescriptionOf<StatModel>& type);

    Own<StringModel> Title, Description, Value;
};

// The profile of the local player.
class ProfileModel final : public NamedModelCollection {
public:
    static constexpr int32_t cRecentBadges = 5;

    ProfileModel(const Ref<MetaSimulation>& player, int32_t minimumBadgeSlots);
    static void Describe(DescriptionOf<ProfileModel>& type);

    Ref<PlayerModel> Player;
    Own<ArrayModel> Stats;  // StatModels
    Own<ArrayModel> Badges; // the newest badges, padded with empty slots to the minimum number
    Own<StringModel> BiggestCasinoWinValue, BiggestCasinoWinCasino; // empty before the first win
};

// The profile of any player, as stored on the server.
class SocialProfileModel final : public NamedModelCollection {
public:
    explicit SocialProfileModel(const MetaServices& services) : _services(services) {}
    static void Describe(DescriptionOf<SocialProfileModel>& type);
    void Init(const SocialPlayerProfile& profile);

    Own<StringModel> Name, Username, Title, CatchPhrase;
    Own<IntModel> BadgesEarned, Level;
    Own<PlayerPortraitModel> Portrait;
    Own<BoolModel> InGuild;
    Own<ClubModel> Club;
    Own<ArrayModel> Stats;                // StatModels
    Own<ArrayModel> Badges, RecentBadges; // PortraitOptionModels; RecentBadges starts with the newest badge
    Own<StringModel> GroupId, Language;
    Own<SpriteModel> BiggestWinIcon{"UI/ResourceIcons/resourceIcons_0"};
    Own<StringModel> BiggestWinAmount{"0"}, BiggestWinLocation;

private:
    Ref<PortraitOptionModel> BadgeAt(const std::string& path) const; // null if the badge is no longer in the content

    const MetaServices _services;
};

} // namespace Brackwen::Client
