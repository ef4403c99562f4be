#pragma once
// Provides the data of the clubs' pages, and decides which pages are visible. It exists as long as the player is in the
// lobby.
//
//     co_await provider->Sync();                                 // fetches the player's club from the server
//     actions->TriggerAction("guild_show_chat");                 // players without a club get to the city instead
//     actions->TriggerAction("guild_show_roster_page");
//
//     {"type": "VisibilityBinder", "DataKey": "RosterPage.Visible", "Target": "Roster"}
//
// GuildDataProvider.cpp has the actions of the pages in a table. What players can do on a page is in the page's own
// class: GuildForms.h, GuildMembership.h, GuildMemberPages.h, GuildSearchModel.h.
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
    explicit GuildNationalityModel(const Sim::Proto::ProtoGuild& rules) : Locations(PlacesIn(rules)) {}
    static void Describe(DescriptionOf<GuildNationalityModel>& type);

    Own<ArrayModel> Locations; // GuildLocationModel
};

// Clubs that have invited the player. The server doesn't send any invitations.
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

    // Returns true if it made the server keep the club's data for longer, which happens once for each visit to the
    // lobby.
    Task<bool> Sync();
    // Fetches the club's standings in its league's events, ends events that are over, and enters new ones. Calls run
    // one after the other.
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
    Own<BoolModel> CollectableRequestsPageVisible; // the stickers for which members ask
    Own<BoolModel> ShowHomePage, ShowClubZidorPage;

    Own<BoolModel> IsLeagueEventAvailable;
    Own<BoolModel> _clubZidorLocked;
    Own<BoolModel> _pipChat, _pipClub; // unread messages, and balls that the player may call
    Own<BoolModel> _useArrowOnSearchBackButton;

private:
    struct PageActions;
    static const std::vector<PageActions>& Pages();

    const ClubSystems& Club() const { return *_systems; }
    void UpdateGuildInfo();
    void ShowCosts(); // a patch may change them
    void HideAllPages();
    void HideMaintenancePages(); // the pages for managing the club, and for stickers; one is open at a time
    void ShowMaintenancePage(const Ref<GuildPageModel>& page);
    void ShowSearchPage();
    void HideSearchPage();
    void ShowCollectableRequestsPage();
    Ref<Sim::Meta::LeagueEvent> FindLeagueEvent() const; // the one that the page shows; null between two events
    void ShowLeagueEventPage();
    void ShowChat();
    void ShowClubZidor();
    void HideClubZidor();
    void LeaveClubZidor();
    void ToggleChatPip();
    void OnPlayerNameUpdated();
    void ClearLobbyPip() const;
    void OnGuildLeft();
    void OnStandingChanged(const Sim::Meta::Commands::GuildStandingChangedEvent& event);
    void TellOfRemoval() const;

    // GuildSync.cpp
    Task<> FetchClub(); // calls run one after another
    Task<> InternalFetchClub(Task<> former);
    Task<> CheckIfAccepted();
    Task<> SyncMembers(); // after others have joined, left or been promoted
    Task<> InternalSyncLeagueEvents(Task<> former);
    Task<> FetchLeagueStandings();
    Task<> EndLeagueEvents();
    Task<> EnterLeagueEvents();

    std::optional<ClubSystems> _systems;
    bool _needsRefresh = true;
    TimeSpan _nextQuestion;                 // when to ask again whether the player is let in
    Task<> _lastClubFetch, _lastLeagueSync; // null at first
    Subscriber _subscriber;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
