#include "features/people/ProfileDataProviders.h"

#include "features/ModelParam.h"
#include "features/clubs/GuildInfoModel.h"
#include "game/HardCodedProtoIDs.h"
#include "game/player/FriendsList.h"
#include "game/player/Player.h"
#include "game/player/PlayerCommands.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "screens/frame/TaskExtensions.h"
#include "session/MetaSessionProvider.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;

QZ_SCREEN_DATA(ProfilePageModelData, NamedModelCollection, Profile, IsVisible, CanChangeName)
QZ_SCREEN_DATA(SocialProfilePageModelData, NamedModelCollection, Profile, BadgeDetails, ShowAllBadges, ShowBadgeDetails)
QZ_SCREEN_DATA(FriendsListModel::FriendModel, NamedModelCollection, Name, CanInviteToClub)
QZ_SCREEN_DATA(FriendsListModel, NamedModelCollection, _friends)

template<class T, class Page> static void DescribePage(DescriptionOf<T>& type, const char* name, Page T::*page) {
    type.template Base<MetaDataProvider>();
    type.template Constructor<>();
    type.Field(name, page);
}
void ProfileDataProvider::Describe(DescriptionOf<ProfileDataProvider>& type) {
    DescribePage(type, "ProfilePage", &ProfileDataProvider::ProfilePage);
}
void SocialProfileDataProvider::Describe(DescriptionOf<SocialProfileDataProvider>& type) {
    DescribePage(type, "ProfilePage", &SocialProfileDataProvider::ProfilePage);
}
void FriendsListDataProvider::Describe(DescriptionOf<FriendsListDataProvider>& type) {
    DescribePage(type, "Friends", &FriendsListDataProvider::Friends);
}

// The player's own profile.

ProfilePageModelData::ProfilePageModelData(const MetaServices& services)
    : Profile(New<ProfileModel>(services.Player,
                                services.Content<ProtoMiscellaneous>(HardCodedProtoIDs::Misc)->MinimumBadgeSlots)),
      CanChangeName(!services.Player->Player()->IsNameSet()), _services(services) {
    _subscriber.SubscribeGlobal(services.Player->EventDispatcher(),
                                [this](const PlayerNamedEvent&) { CanChangeName->Set(false); });
}

bool ProfilePageModelData::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (actionName != "Select") return NamedModelCollection::TryDefaultActionHandling(actionName, params);
    const auto badge = ModelParam<PortraitOptionModel>(Value(params));
    if (badge && badge->Owned->Value()) WearBadge(*badge);
    return true;
}

void ProfilePageModelData::WearBadge(const PortraitOptionModel& badge) const {
    const int32_t id = badge.Proto->ProtoID();
    badge.HasSeen->Set(true);
    ForgetTask(DeferredClient::Then(
        _services.Commands->CheckAndDispatchAsync(New<SeenPortraitOptionUnlockCmd>(id)),
        [actions = _services.Actions](const Task<bool>&) { actions->TryTriggerAction("update_pips"); }));
    const Sim::Meta::PlayerPortrait& own = _services.Player->Player()->Portrait();
    const auto wear = New<SetPlayerPortraitCmd>();
    wear->PortraitProtoID = own.PortraitKey;
    wear->BadgeProtoID = id;
    wear->FrameProtoID = own.FrameKey;
    wear->HasBadgeSet = true;
    _services.Commands->Dispatch(wear);
}

void ProfileDataProvider::Initialize(const Ref<IIntent>& intent) {
    if (intent.As<ProfileIntent>()) ProfilePage = New<ProfilePageModelData>(Services());
}

// The profiles of others.

SocialProfilePageModelData::SocialProfilePageModelData(const MetaServices& services, Container& container)
    : Profile(New<SocialProfileModel>(services)),
      BadgeDetails(New<PortraitItemDetailsModel>(container.TryResolve<IDeepLinks>())), _services(services),
      _container(RefTo(&container)) {}

void SocialProfilePageModelData::OnAdd() {
    NamedModelCollection::OnAdd();
    using Self = SocialProfilePageModelData;
    const auto on = [this](const char* action, auto handler) { _actions.On(_services.Actions, action, this, handler); };
    on("show_club_info", [](Self& self) { ForgetTask(self.ShowClub()); });
    on("show_all_badges", [](Self& self) { self.ShowAllBadges->Set(true); });
    on("close_all_badges", [](Self& self) { self.ShowAllBadges->Set(false); });
    on("hide_details", [](Self& self) { self.ShowBadgeDetails->Set(false); });
    _actions.On(_services.Actions, "show_badge_details", this, [](Self& self, const Value& param) {
        const auto badge = ModelParam<PortraitOptionModel>(param);
        if (!badge) return;
        self.BadgeDetails->Set(*badge, self._services.Player, true);
        self.ShowBadgeDetails->Set(true);
    });
}

void SocialProfilePageModelData::OnRemove() {
    _actions.UnsubscribeAll();
    NamedModelCollection::OnRemove();
}

// Returns a substitute profile for players who haven't played for a long time, because the server doesn't have their
// profiles. The name and level come from the club's member list. The name is "???" if the player isn't a member.
static Ref<SocialPlayerProfile> ProfileFromClub(int64_t playerId, const Guild& club) {
    auto profile = New<SocialPlayerProfile>(playerId);
    profile->Name = "???";
    if (const Guild::Member* member = club.Members().Find(playerId)) {
        profile->Name = member->Name;
        profile->Level = std::max(profile->Level, static_cast<int32_t>(member->Level));
        profile->GroupId = club.Descriptor.GroupId;
        profile->GroupName = club.Descriptor.Name;
    }
    return profile;
}

Task<> SocialProfilePageModelData::FetchProfile(int64_t playerId) {
    const auto people = _container.Lock()->Resolve<SocialPlayerManager>();
    const auto profile = co_await people->FindProfile(playerId);
    Profile->Init(profile ? *profile : *ProfileFromClub(playerId, *_services.Player->Guild()));
}

// Opens the displayed player's club on the club pages, from anywhere in the city.
Task<> SocialProfilePageModelData::ShowClub() const {
    const Ref<Container> container = _container.Lock();
    const Ref<UIActionRegistry> actions = _services.Actions;
    const Ref<IMetaServerSession> session = container->Resolve<MetaSessionProvider>()->Session();
    const auto clubs = co_await session->SearchGuilds(GuildSearchType::GroupId, Profile->GroupId->Value());
    if (clubs.empty() || !OwningService()) co_return; // the club is gone, or the player has closed the profile
    const auto club = New<GuildInfoModel>(ClubSystems(*container));
    club->InitFrom(clubs.front(), clubs.front().MemberCount);
    actions->TryTriggerAction("guild_show_join_page", ActionParams{Ref<ModelBase>(club)});
    actions->TryTriggerAction("enter_club_state", std::string("join"));
}

void SocialProfileDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto opened = intent.As<SocialProfileIntent>();
    if (!opened) return;
    ProfilePage = New<SocialProfilePageModelData>(Services(), *_container.Lock());
    ForgetTask(ProfilePage->FetchProfile(opened->qzid));
}

// The player's friends.

void FriendsListDataProvider::Initialize(const Ref<IIntent>&) {
    for (const auto& each : Services().Player->FriendsList()->Friends)
        Friends->_friends->Add(New<FriendsListModel::FriendModel>(each.Name));
}

} // namespace Brackwen::Client
