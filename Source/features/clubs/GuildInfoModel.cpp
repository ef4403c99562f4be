#include "features/clubs/GuildInfoModel.h"

#include "game/EventDomains.h"
#include "game/HardCodedStrings.h"
#include "game/clubs/GuildEvents.h"
#include "session/SocialPlayerManager.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(GuildInfoModel, GuildModelBase, Banner, GroupId, Name, MemberCount, MaxMembers, IsFull, Privacy,
               PlayFrequency, LevelRequirement, LevelReqSearchResultString, LevelReqDetailsString, Location, LeaderName,
               LeaderPortrait, Description, MOTD, IsRecommended, IsJoinEnabled, IsCancelEnabled, IsMemberEnabled,
               IsLeaderEnabled)

GuildInfoModel::GuildInfoModel(const ClubSystems& systems)
    : GuildModelBase(systems, HardCodedProtoIDs::Strings::GuildGenericError), Banner(*systems.Rules) {}

void GuildInfoModel::OnAdd() {
    GuildModelBase::OnAdd();
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                {this, [](GuildInfoModel& self, const Sim::Meta::GuildNameReservedEvent& named) {
                                     if (self.GroupId->Value() == named.GroupId) self.Name->Set(named.Name);
                                 }});
}

void GuildInfoModel::OnRemove() {
    _subscriber.UnsubscribeAll();
    GuildModelBase::OnRemove();
}

void GuildInfoModel::InitFrom(const Guild::GuildDescriptor& club, int64_t memberCount) {
    GroupId->Set(club.GroupId);
    SetupButtonModels();
    Name->Set(club.Name);
    Description->Set(club.Description);
    MOTD->Set(club.MOTD);
    LeaderName->Set(club.LeaderName);
    PlayFrequency->Set(Translated(club.PlayFrequency));
    Privacy->Set(Translated(TextOf(club.Privacy)));
    IsPrivate = club.Privacy == Guild::Privacy::Private;
    LevelRequirement->Set(club.LevelRequirement);
    SetUpLevelReqStrings();
    MaxMembers->Set(_systems.Rules->MaxMembers);
    MemberCount->Set(static_cast<int32_t>(memberCount));
    IsFull->Set(MemberCount->Value() == MaxMembers->Value());
    Banner->InitFrom(club.Insignia);
    Location->Name->Set(Translated(club.Nationality));
    if (std::exchange(_leaderId, club.LeaderId) != club.LeaderId) LeaderPortrait->Set({}, {}, {}, false);
}

void GuildInfoModel::InitFrom(const GuildInfoModel& other) {
    GroupId->Set(other.GroupId->Value());
    SetupButtonModels();
    for (const auto text :
         {&GuildInfoModel::Name, &GuildInfoModel::Description, &GuildInfoModel::MOTD, &GuildInfoModel::LeaderName,
          &GuildInfoModel::PlayFrequency, &GuildInfoModel::Privacy, &GuildInfoModel::LevelRequirement})
        (this->*text)->Set((other.*text)->Value());
    IsPrivate = other.IsPrivate;
    SetUpLevelReqStrings();
    MaxMembers->Set(other.MaxMembers->Value());
    MemberCount->Set(other.MemberCount->Value());
    IsFull->Set(other.IsFull->Value());
    IsRecommended->Set(other.IsRecommended->Value());
    Banner->InitFrom(*other.Banner);
    Location->Name->Set(other.Location->Name->Value());
    LeaderPortrait->Set(*other.LeaderPortrait);
    _leaderId = other._leaderId;
}

void GuildInfoModel::SetupButtonModels() {
    const Guild& ownClub = *_systems.Club();
    const int64_t player = _systems.PlayerID();
    const bool isInGroup = GroupId->Value() == ownClub.Descriptor.GroupId;
    const bool isPending = isInGroup && ownClub.HasPendingMember(player);
    IsCancelEnabled->Set(isPending);
    IsJoinEnabled->Set(!isInGroup);
    IsMemberEnabled->Set(isInGroup && !isPending);
    IsLeaderEnabled->Set(isInGroup && !isPending && ownClub.Descriptor.LeaderId == player);
}

void GuildInfoModel::SetUpLevelReqStrings() {
    const std::string& level = LevelRequirement->Value();
    const bool isForAll = level.empty() || level == "None";
    LevelReqSearchResultString->Set(isForAll ? "" : "(" + level + "+)");
    LevelReqDetailsString->Set(isForAll ? Translated("Any Level") : level + "+");
}

Task<> GuildInfoModel::UpdateLeaderInfo() {
    const int64_t leader = _leaderId;
    const auto profile = co_await _systems.People->FindProfile(leader, true);
    if (!profile || leader != _leaderId) co_return;
    LeaderName->Set(profile->Name);
    LeaderPortrait->Set(*profile, *_systems.Resolver);
}

} // namespace Brackwen::Client
