#pragma once
// Models for the players, clubs and leagues that many screens show in rows and headers.
//
//     Own<PlayerPortraitModel> Portrait;                     // the picture's data key is ".Portrait.PortraitImage"
//     Portrait->Set(*services.Player->Player(), *services.Resolver);            // the local player's portrait
//     if (const auto profile = co_await players->GetSocialPlayerProfile(id)) Portrait->Set(*profile, *services.Resolver);
//
// See PortraitOptions.h for the portraits, badges and frames that players can choose.
#include "features/people/PortraitOptions.h"
#include "game/clubs/Guild.h"
#include "game/clubs/SocialPlayerProfile.h"

namespace Brackwen::Client {

class PlayerPortraitModel final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<PlayerPortraitModel>& type);

    // Returns the image of a portrait option. For the default option, returns `ownPicture`, the address of the player's
    // own picture, unless it is empty.
    static std::string PictureOf(IProtoResolver& content, int32_t option, const std::string& ownPicture = {});

    void Set(std::string portrait, std::string badge, std::string frame, bool isBadgeSet);
    void Set(const Sim::Meta::Player& player, IProtoResolver& content);
    void Set(const SocialPlayerProfile& profile, IProtoResolver& content);
    void Set(const PlayerPortraitModel& other);

    Own<SpriteModel> PortraitImage, BadgeImage, FrameImage;
    Own<BoolModel> BadgeSet; // whether the player displays the badge
};

class ClubModel final : public NamedModelCollection {
public:
    explicit ClubModel(std::string name = {}, std::string insignia = {}, std::string id = {})
        : Name(std::move(name)), Insignia(std::move(insignia)), Id(std::move(id)) {}
    static void Describe(DescriptionOf<ClubModel>& type);

    Own<StringModel> Name;
    Own<SpriteModel> Insignia;
    Own<StringModel> Id;
};

// The name, title, level and club of the local player.
class PlayerModel final : public NamedModelCollection {
public:
    explicit PlayerModel(const MetaSimulation& sim);
    static void Describe(DescriptionOf<PlayerModel>& type);

    Own<StringModel> Name, Username, Title, CatchPhrase;
    Own<IntModel> BadgesEarned, Level;
    Own<PortraitOptionModel> Badge;
    Own<ClubModel> Club;
    Own<BoolModel> InGuild;
};

class LeagueModel final : public NamedModelCollection {
public:
    explicit LeagueModel(const Ref<Sim::Proto::ProtoLeague>& league = {}) { Set(league); }
    static void Describe(DescriptionOf<LeagueModel>& type);
    void Set(const Ref<Sim::Proto::ProtoLeague>& league); // null clears the model

    Ref<Sim::Proto::ProtoLeague> ProtoLeague;
    Own<StringModel> Name, SubTierName;
    Own<SpriteModel> Icon;
};

} // namespace Brackwen::Client
