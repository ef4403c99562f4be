#pragma once
// Provides the data of the clubs' pages, and decides which pages are visible. It exists as long as the player is in the
// lobby.
//
//     co_await provider->Sync();                                 // fetches the player's club from the server
//     actions->TriggerAction("guild_show_chat");                 // takes players without a club to the city instead
//     actions->TriggerAction("guild_show_roster_page");
//
//     {"type": "VisibilityBinder", "DataKey": "RosterPage.Visible", "Target": "Roster"}
//
// A table in GuildDataProvider.cpp lists the actions that open and close the pages. The classes of the pages are in
// GuildForms.h, GuildMembership.h, GuildMemberPages.h, GuildSearchModel.h.
#include "features/MetaDataProvider.h"
#include "features/clubs/GuildForms.h"
#include "features/clubs/GuildMemberPages.h"
#include "features/clubs/GuildMembership.h"
#include "features/clubs/GuildSearchModel.h"
#include "features/clubs/StandingNews.h"
#include "features/leagues/GuildLeagueEventModel.h"

namespace Brackwen::Client {

// Shown to players who haven't unlocked clubs yet.
class GuildFeatureLockedModel final : public NamedModelCollection {
public:
    explicit GuildFeatureLockedModel(const Sim::Proto::ProtoGuild& rules) : UnlockLevel(rules.UnlockLevel) {}
    static void Describe(DescriptionOf<GuildFeatureLockedModel>& type);

    Own<IntModel> UnlockLevel;
};

class GuildNationalityModel final : public NamedModelCollection {
public:
    explicit GuildNationalityModel(const Sim::Proto::ProtoGuild& rules) : Locations(CreateLocations(rules)) {}
    static void Describe(DescriptionOf<GuildNationalityModel>& type);

    Own<ArrayModel> Locations; // GuildLocationModel
};

// Clubs that have invited the player. Always empty, because the server doesn't send invitations.
class GuildInvitesModel final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<GuildInvitesModel>& type);

    Own<ArrayModel> Invites;
};

class GuildDataProvider final : public MetaDataProvider, public IPerFrameDataModelUpdate {
public:
    static void Describe(DescriptionOf<GuildDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;
    void OnAdd() override;
    void OnRemove() override;
    void Update() override;

    // Updates the player's club from the server. Once for each visit to the lobby, also asks the server to keep the
    // club's data for longer, and returns true.
    Task<bool> Sync();
    // Fetches the club's standings in its league's events, ends events that are over, and enters new events. Concurrent
    // calls run one after the other.
    Task<> SyncLeagueEvents();

    Ref<GuildInfoModel> GuildModel; // the player's club
    Ref<GuildFeatureLockedModel> FeatureLockedModel;
    Ref<GuildCreationModel> CreationModel;
    Ref<GuildNationalityModel> LocationsModel;
    Ref<GuildSearchModel> SearchModel;
    Ref<GuildJoinModel> JoinModel;
    Ref<GuildEditModel> EditModel;
    Ref<GuildRosterModel> RosterModel;
    Ref<GuildJoinRequestsModel> JoinRequestsModel;
    Own<GuildInvitesModel> InvitesModel;
    Ref<GuildRenameModel> RenameModel;
    Ref<GuildLeaveModel> LeaveModel;
    Ref<GuildLeagueEventModel> LeagueEventModel;

    Own<GuildPageModel> FeatureLockedPage, CreationPage, LocationsPage, JoinPage, SearchPage, EditPage, RosterPage,
        JoinRequestsPage, InvitesPage, RenamePage, LeagueEventPage;
    Own<BoolModel> CollectableRequestsPageVisible; // the page with the members' requests for stickers
    Own<BoolModel> ShowHomePage, ShowClubZidorPage;

    Own<BoolModel> IsLeagueEventAvailable;
    Own<BoolModel> _clubZidorLocked;
    Own<BoolModel> _pipChat, _pipClub; // whether there are unread messages, and balls to call
    Own<BoolModel> _useArrowOnSearchBackButton;

private:
    struct PageActions;
    static const std::vector<PageActions>& Pages();

    const ClubSystems& Systems() const { return *_systems; }
    void UpdateGuildInfo();
    void ShowCosts(); // also called after patches, because they may change the costs
    void HideAllPages();
    void HideMaintenancePages(); // the pages for managing the club and for stickers; at most one is open
    void ShowMaintenancePage(const Ref<GuildPageModel>& page);
    void ShowSearchPage();
    void HideSearchPage();
    void ShowCollectableRequestsPage();
    Ref<Sim::Meta::LeagueEvent> FindLeagueEvent() const; // the event that the page shows; null between two events
    void ShowLeagueEventPage();
    void ShowChat();
    void ShowClubZidor();
    void HideClubZidor();
    void LeaveClubZidor();
    void ToggleChatPip();
    void OnPlayerNameUpdated();
    void HideLobbyPip() const;
    void OnGuildLeft();
    void OnStandingChanged(const Sim::Meta::Commands::GuildStandingChangedEvent& event);
    void ShowRemovalMessage() const;

    // GuildSync.cpp
    Task<> FetchClub(); // calls run one after another
    Task<> InternalFetchClub(Task<> former);
    Task<> CheckIfAccepted();
    Task<> SyncMembers(); // called after other players have joined, left or been promoted
    Task<> InternalSyncLeagueEvents(Task<> former);
    Task<> FetchLeagueStandings();
    Task<> EndLeagueEvents();
    Task<> EnterLeagueEvents();

    std::optional<ClubSystems> _systems;
    bool _needsRefresh = true;
    TimeSpan _nextAcceptanceCheck;          // when to ask the server again whether the club has accepted the player
    Task<> _lastClubFetch, _lastLeagueSync; // initially null
    Subscriber _subscriber;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
