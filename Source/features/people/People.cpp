#include "features/people/People.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/player/Player.h"

namespace Brackwen::Client {

using Sim::Meta::ePortraitOptionType;

QZ_SCREEN_DATA(PlayerPortraitModel, NamedModelCollection, PortraitImage, BadgeImage, FrameImage, BadgeSet)
QZ_SCREEN_DATA(ClubModel, NamedModelCollection, Name, Insignia, Id)
QZ_SCREEN_DATA(PlayerModel, NamedModelCollection, Name, Username, Title, CatchPhrase, BadgesEarned, Level, Badge, Club,
               InGuild)
QZ_SCREEN_DATA(LeagueModel, NamedModelCollection, Name, SubTierName, Icon)

std::string PlayerPortraitModel::PictureOf(IProtoResolver& content, int32_t option, const std::string& ownPicture) {
    if (!ownPicture.empty() && option == HardCodedProtoIDs::DefaultPortraitKey) return ownPicture;
    const auto proto = content.GetOrDefaultByID<ProtoPortraitOption>(option);
    return proto ? proto->Image : std::string();
}

void PlayerPortraitModel::Set(std::string portrait, std::string badge, std::string frame, bool isBadgeSet) {
    PortraitImage->Set(std::move(portrait));
    BadgeImage->Set(std::move(badge));
    FrameImage->Set(std::move(frame));
    BadgeSet->Set(isBadgeSet);
}

void PlayerPortraitModel::Set(const Sim::Meta::Player& player, IProtoResolver& content) {
    const Sim::Meta::PlayerPortrait& own = player.Portrait();
    Set(PictureOf(content, own.PortraitKey, player.FacebookProfileImg()), PictureOf(content, own.BadgeKey),
        PictureOf(content, own.FrameKey), own.BadgeSet);
}

void PlayerPortraitModel::Set(const SocialPlayerProfile& profile, IProtoResolver& content) {
    Set(PictureOf(content, profile.PortraitKey, profile.FacebookPortraitUrl), PictureOf(content, profile.BadgeKey),
        PictureOf(content, profile.FrameKey), profile.BadgeSet);
}

void PlayerPortraitModel::Set(const PlayerPortraitModel& other) {
    Set(other.PortraitImage->ResourceIDModel->Value(), other.BadgeImage->ResourceIDModel->Value(),
        other.FrameImage->ResourceIDModel->Value(), other.BadgeSet->Value());
}

PlayerModel::PlayerModel(const MetaSimulation& sim)
    : Name(sim.Player()->Name()), Username(sim.Player()->Name()), Title(sim.Player()->Title()),
      BadgesEarned(static_cast<int32_t>(sim.PortraitItems()->GetByCategory(ePortraitOptionType::Badge).size())),
      Level(sim.Player()->Level()), InGuild(sim.Guild()->IsValid()) {
    if (InGuild->Value()) Club->Name->Set(sim.Guild()->Descriptor.Name);
}

void LeagueModel::Set(const Ref<Sim::Proto::ProtoLeague>& league) {
    ProtoLeague = league;
    Name->Set(league ? TextOf(league->Name) : "");
    SubTierName->Set(league ? TextOf(league->SubTierName) : "");
    Icon->Set(league ? league->Icon : "");
}

} // namespace Brackwen::Client
