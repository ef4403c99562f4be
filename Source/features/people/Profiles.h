#pragma once
// What a profile says of a player: his statistics, his badges, and where he has won the most.
//
//     const auto own = New<ProfileModel>(services.Player, misc->MinimumBadgeSlots);
//
//     const auto others = New<SocialProfileModel>(services);                // empty, until it is known who he is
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

// Of the one who plays here.
class ProfileModel final : public NamedModelCollection {
public:
    static constexpr int32_t cRecentBadges = 5;

    ProfileModel(const Ref<MetaSimulation>& player, int32_t minimumBadgeSlots);
    static void Describe(DescriptionOf<ProfileModel>& type);

    Ref<PlayerModel> Player;
    Own<ArrayModel> Stats;  // of StatModels
    Own<ArrayModel> Badges; // his newest, and empty places up to the least number
    Own<StringModel> BiggestCasinoWinValue, BiggestCasinoWinCasino; // empty if he has won nothing yet
};

// Of anybody, as the server tells.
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
    Own<ArrayModel> Stats;                // of StatModels
    Own<ArrayModel> Badges, RecentBadges; // of PortraitOptionModels; the newest of the recent ones comes first
    Own<StringModel> GroupId, Language;
    Own<SpriteModel> BiggestWinIcon{"UI/ResourceIcons/resourceIcons_0"};
    Own<StringModel> BiggestWinAmount{"0"}, BiggestWinLocation;

private:
    Ref<PortraitOptionModel> BadgeAt(const std::string& path) const; // empty if the content has lost it

    const MetaServices _services;
};

} // namespace Brackwen::Client
