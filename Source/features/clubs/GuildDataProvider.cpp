#include "features/clubs/GuildDataProvider.h"

#include "features/clubs/stickers/GuildCollectableRequestsDataProvider.h"
#include "features/tutorial/TutorialEvents.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/HardCodedStrings.h"
#include "game/clubs/GuildCommands.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/leagues/Leagues.h"
#include "game/player/PlayerEvents.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/zidor/round/ZidorSim.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/toasts/ToasterManager.h"
#include "session/chat/ChatManager.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;
namespace Strings = HardCodedProtoIDs::Strings;

QZ_SCREEN_DATA(GuildFeatureLockedModel, NamedModelCollection, UnlockLevel)
QZ_SCREEN_DATA(GuildNationalityModel, NamedModelCollection, Locations)
QZ_SCREEN_DATA(GuildInvitesModel, NamedModelCollection, Invites)
void GuildDataProvider::Describe(DescriptionOf<GuildDataProvider>& type) {
    using Self = GuildDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EXPAND(QZ_EACH(QZ_RECORD_FIELD, GuildModel, FeatureLockedModel, CreationModel, LocationsModel, SearchModel,
                      JoinModel, EditModel, RosterModel, JoinRequestsModel, InvitesModel, RenameModel, LeaveModel,
                      LeagueEventModel, LeagueEventPage, FeatureLockedPage, CreationPage, LocationsPage, JoinPage,
                      SearchPage, EditPage, RosterPage, JoinRequestsPage, InvitesPage, RenamePage,
                      CollectableRequestsPageVisible, ShowHomePage, ShowClubZidorPage, IsLeagueEventAvailable,
                      _clubZidorLocked, _pipChat, _pipClub, _useArrowOnSearchBackButton))
}

struct GuildDataProvider::PageActions {
    const char *shows, *hides;
    Own<GuildPageModel> GuildDataProvider::*page;
    bool isForMaintenance = false;
};

const std::vector<GuildDataProvider::PageActions>& GuildDataProvider::Pages() {
    using Self = GuildDataProvider;
    static const std::vector<PageActions> sPages = {
        {"guild_show_feature_locked_page", "guild_close_feature_locked", &Self::FeatureLockedPage},
        {"guild_show_create_page", "guild_creation_page_back", &Self::CreationPage},
        {"guild_show_locations_page", "guild_close_locations", &Self::LocationsPage},
        {"guild_show_join_page", "guild_close_join_page", &Self::JoinPage},
        {"guild_show_rename_page", "guild_hide_rename_page", &Self::RenamePage},
        {"guild_show_roster_page", "guild_hide_roster_page", &Self::RosterPage, true},
        {"guild_show_join_requests_page", "guild_hide_join_requests_page", &Self::JoinRequestsPage, true},
        {"guild_show_invites_page", "guild_hide_invites_page", &Self::InvitesPage, true},
        {"guild_show_edit_page", "guild_hide_edit_page", &Self::EditPage, true}};
    return sPages;
}

void GuildDataProvider::Initialize(const Ref<IIntent>&) {
    const ClubSystems& systems = _systems.emplace(*_container.Lock());
    GuildModel = New<GuildInfoModel>(systems);
    FeatureLockedModel = New<GuildFeatureLockedModel>(*systems.Rules);
    CreationModel = New<GuildCreationModel>(systems);
    LocationsModel = New<GuildNationalityModel>(*systems.Rules);
    SearchModel = New<GuildSearchModel>(systems);
    JoinModel = New<GuildJoinModel>(systems);
    EditModel = New<GuildEditModel>(systems);
    RosterModel = New<GuildRosterModel>(systems);
    JoinRequestsModel = New<GuildJoinRequestsModel>(systems);
    RenameModel = New<GuildRenameModel>(systems);
    LeaveModel = New<GuildLeaveModel>(systems);
    LeagueEventModel = New<GuildLeagueEventModel>(systems, _container.Lock()->Resolve<ScoreboardsClient>());
    ToggleChatPip();
    _pipClub->Set(systems.Club()->PlayerHasUnspentClubZidorBalls());
    const auto misc = systems.Content<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    _clubZidorLocked->Set(misc->IsMet(misc->ClubZidorLocked, systems.Player));
    UpdateGuildInfo();
}

void GuildDataProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    using Self = GuildDataProvider;
    const auto on = [this](const char* action, auto handler) { _actions.On(Systems().Actions, action, this, handler); };
    for (const PageActions& each : Pages()) {
        on(each.shows, [&each](Self& self) {
            const Ref<GuildPageModel>& page = self.*each.page;
            if (each.isForMaintenance)
                self.ShowMaintenancePage(page);
            else
                page->Visible->Set(true);
        });
        on(each.hides, [&each](Self& self) {
            if (each.isForMaintenance)
                self.HideMaintenancePages();
            else
                (self.*each.page)->Visible->Set(false);
        });
    }
    on("guild_show_search_page", &Self::ShowSearchPage);
    on("guild_search_page_back", &Self::HideSearchPage);
    on("guild_show_collectable_requests_page", &Self::ShowCollectableRequestsPage);
    on("guild_hide_collectable_requests_page", &Self::HideMaintenancePages);
    on("guild_show_league_event_page", &Self::ShowLeagueEventPage);
    on("guild_hide_league_event_page", [](Self& self) { self.LeagueEventPage->Visible->Set(false); });
    on("guild_show_home_page", [](Self& self) { self.ShowHomePage->Set(true); });
    on("guild_hide_home_page", [](Self& self) { self.ShowHomePage->Set(false); });
    on("close_chat", &Self::HideMaintenancePages); // the maintenance pages are shown above the chat
    on("guild_refresh_info", &Self::UpdateGuildInfo);
    on("guild_show_chat", &Self::ShowChat);
    on("guild_chat_message_sent", &Self::ToggleChatPip);
    on("guild_chat_new_messge", &Self::ToggleChatPip);
    on("show_club_zidor", &Self::ShowClubZidor);
    on("hide_club_zidor", &Self::HideClubZidor);
    on("enter_store_view", &Self::LeaveClubZidor);
    on("guild_leave", &Self::OnGuildLeft);
    on("guild_member_removed", [](Self& self) { ForgetTask(self.FetchClub()); }); // triggers OnStandingChanged()
    on("guild_members_changed", [](Self& self) { ForgetTask(self.SyncMembers()); });
    on("guild_sync_league_events", [](Self& self) { ForgetTask(self.SyncLeagueEvents()); });
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                {this, [](Self& self, const PlayerNamedEvent&) { self.OnPlayerNameUpdated(); }});
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), {this, &Self::OnStandingChanged});
    _subscriber.SubscribeGlobal(Systems().Player->EventDispatcher(),
                                {this, [](Self& self, const DCC::Shared::DCCUpdateLocalEvent&) { self.ShowCosts(); }});
}

void GuildDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
    MetaDataProvider::OnRemove();
}

// The pages.

void GuildDataProvider::UpdateGuildInfo() {
    GuildModel->InitFrom(Systems().Club()->Descriptor, Systems().Club()->NonPendingMemberCount());
    if (Systems().Club()->IsValid()) ForgetTask(GuildModel->UpdateLeaderInfo());
    JoinRequestsModel->UpdatePips();
}

void GuildDataProvider::ShowCosts() {
    const auto rules = Systems().Content<Sim::Proto::ProtoGuild>(HardCodedProtoIDs::Guilds::Collection);
    CreationModel->_creationCost->Set(Translated(rules->CreationCost));
    RenameModel->_renameCost->Set(Translated(rules->RenameCost));
}

void GuildDataProvider::HideAllPages() {
    for (const PageActions& each : Pages()) (this->*each.page)->Visible->Set(false);
    for (const auto& shown : {SearchPage->Visible, LeagueEventPage->Visible, ShowHomePage, ShowClubZidorPage, _pipChat})
        shown->Set(false);
}

void GuildDataProvider::HideMaintenancePages() {
    for (const PageActions& each : Pages())
        if (each.isForMaintenance) (this->*each.page)->Visible->Set(false);
    CollectableRequestsPageVisible->Set(false);
}

void GuildDataProvider::ShowMaintenancePage(const Ref<GuildPageModel>& page) {
    HideMaintenancePages();
    page->Visible->Set(true);
    JoinRequestsModel->UpdatePips();
}

void GuildDataProvider::ShowSearchPage() {
    SearchPage->Visible->Set(true);
    _useArrowOnSearchBackButton->Set(Systems().Club()->PlayerIsMember());
}

// Players who aren't members of a club leave the clubs' screen, because no other page is available to them.
void GuildDataProvider::HideSearchPage() {
    if (Systems().Club()->PlayerIsMember())
        SearchPage->Visible->Set(false);
    else
        Systems().Actions->TryTriggerAction("enter_territory_state");
}

void GuildDataProvider::ShowCollectableRequestsPage() {
    if (const auto stickers = OwningService()->GetDataProvider<GuildCollectableRequestsDataProvider>())
        ForgetTask(stickers->GuildCollectableRequests->UpdateCollectableRequestData(false));
    HideMaintenancePages();
    CollectableRequestsPageVisible->Set(true);
}

// Events that have ended may stay in the list until the player has been notified.
Ref<Sim::Meta::LeagueEvent> GuildDataProvider::FindLeagueEvent() const {
    for (const auto& [id, event] : Systems().Player->Leagues()->Events())
        if (event->IsValid()) return event;
    return nullptr;
}

void GuildDataProvider::ShowLeagueEventPage() {
    const auto event = FindLeagueEvent();
    if (!event) return;
    HideMaintenancePages();
    LeagueEventModel->InitFrom(event);
    LeagueEventPage->Visible->Set(true);
}

// Opens the chat, or the city for players who aren't members of a club. Opens neither if the player has left the clubs'
// screen.
void GuildDataProvider::ShowChat() {
    LeaveClubZidor();
    HideAllPages();
    const bool isMember = Systems().Club()->PlayerIsMember();
    if (isMember) {
        UpdateGuildInfo();
        Systems().Chat->StartClient(Systems().Club()->Descriptor.ChatChannel);
    }
    if (Systems().IsOnClubsScreen())
        Systems().Actions->TryTriggerAction(isMember ? "show_chat" : "enter_territory_state");
}

// Waits for one frame, because players who join a club are taken to this page and, in the same frame, on to the chat.
static Task<> PublishClubZidorShown(Ref<BoolModel> isShown) {
    co_await Yield();
    if (isShown->Value()) PublishGlobal(Sim::ClientEventDomains::Presentation(), ClubZidorShownEvent{});
}

void GuildDataProvider::ShowClubZidor() {
    HideAllPages();
    if (!Systems().Club()->PlayerIsMember())
        return static_cast<void>(Systems().Actions->TryTriggerAction("enter_territory_state"));
    ShowClubZidorPage->Set(true);
    ToggleChatPip();
    ForgetTask(PublishClubZidorShown(ShowClubZidorPage));
}

void GuildDataProvider::HideClubZidor() {
    ShowClubZidorPage->Set(false);
    _pipClub->Set(Systems().Club()->PlayerHasUnspentClubZidorBalls());
}

// Triggers the action instead of calling HideClubZidor(), because other parts of the game also react to the action.
void GuildDataProvider::LeaveClubZidor() {
    if (ShowClubZidorPage->Value()) Systems().Actions->TryTriggerAction("hide_club_zidor");
}

void GuildDataProvider::ToggleChatPip() { _pipChat->Set(Systems().Chat->HasUnreadMessages()); }

// Players without a name must choose one before they can chat, so the chat opens once the name is set.
void GuildDataProvider::OnPlayerNameUpdated() {
    if (!Systems().Club()->IsValid()) return;
    Systems().Commands->Dispatch(New<SyncGuildMemberCmd>());
    if (Systems().IsOnClubsScreen() && Systems().Club()->PlayerIsMember()) ShowChat();
}

// Called after others have changed the player's standing in the club.

void GuildDataProvider::OnStandingChanged(const Sim::Meta::Commands::GuildStandingChangedEvent& event) {
    const bool wasPending = event.Before == Guild::MemberRank::Pending;
    if (!wasPending && (!event.Now || event.IsGuildGone)) {
        Systems().Actions->TryTriggerAction("guild_leave");
        const bool isInRound =
            static_cast<bool>(_container.Lock()->Resolve<ISimulationProvider<Sim::ZidorSim>>()->Sim());
        if (!isInRound && !event.IsGuildGone) return ShowRemovalMessage(); // the message would cover a round's cards
    }
    const bool isIn = Systems().Club()->PlayerIsMember();
    const bool isSearching = Systems().IsOnClubsScreen() && SearchPage->Visible->Value();
    // Players who are just withdrawing their request get a message about that.
    ShowStandingNotice(*_container.Lock(), event, isSearching && !isIn && !LeaveModel->IsSubmitting());
    if (!wasPending || !isIn) return;
    ForgetTask(SyncLeagueEvents()); // from now on, the player's wins count for the club
    if (isSearching)
        ShowChat();
    else
        Systems().Chat->StartClient(Systems().Club()->Descriptor.ChatChannel);
}

// Leaving the club.

void GuildDataProvider::HideLobbyPip() const {
    if (const auto pip = OwningService()->TryGetModel<BoolModel>(DataKey{"MetaGameData", "_pipClub"})) pip->Set(false);
}

void GuildDataProvider::OnGuildLeft() {
    HideLobbyPip();
    Systems().Chat->Shutdown();
    _container.Lock()->Resolve<ToasterManager>()->Drop(Systems().Club()); // the club may have just let the player in
    LeaveClubZidor();
    HideAllPages();
    if (Systems().IsOnClubsScreen()) Systems().Actions->TryTriggerAction("enter_territory_state");
}

void GuildDataProvider::ShowRemovalMessage() const {
    const ClubSystems& systems = Systems();
    systems.Panels().ActivateGenericMessageBox(
        UILayerId::GlobalPopupLayer, systems.Text(Strings::GuildKickedTitle), systems.Text(Strings::GuildKickedMessage),
        false, StackInsertPosition::Active,
        {{.ButtonText = TextOf(BuiltInLocStrings::OK),
          .ButtonCallback = [actions = systems.Actions] { actions->TryTriggerAction("close_chat"); },
          .ButtonTransition = GenericMessageBoxOption::Transition::CloseWithoutAction,
          .IsDefaultAction = true}});
}

} // namespace Brackwen::Client
