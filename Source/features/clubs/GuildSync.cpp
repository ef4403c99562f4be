// Updates the player's club and its league's events from the server.
#include "core/logging/QzLogger.h"
#include "features/clubs/GuildDataProvider.h"
#include "game/clubs/GuildCommands.h"
#include "game/leagues/LeagueCommands.h"
#include "game/leagues/LeagueViews.h"
#include "game/leagues/Leagues.h"
#include "game/leagues/ProtoLeagueEvent.h"
#include "game/player/Player.h"
#include "game/shared/MetaSharedKeys.h"
#include "screens/frame/TaskExtensions.h"
#include "session/Scoreboards.h"
#include "session/SharedValueFetcher.h"

namespace Brackwen::Client {

using EventData = Guild::LeagueEventData;

static const TimeSpan cAcceptanceCheckInterval = TimeSpan::FromSeconds(10);

Task<> GuildDataProvider::FetchClub() { return _lastClubFetch = InternalFetchClub(_lastClubFetch); }

// Leaves the club if it no longer lists the player, or if no member is left who could accept the player. Leaving
// requires a command: if only the device forgot the club, the player could never join another.
Task<> GuildDataProvider::InternalFetchClub(Task<> former) {
    if (former) co_await former.End();
    const ClubSystems& systems = Systems();
    const Ref<Guild> club = systems.Club();
    co_await systems.Commands->CheckAndDispatchAsync(New<FetchGuildCmd>(_needsRefresh));
    if (club->IsValid() && (!club->HasMember(systems.PlayerID()) || club->NonPendingMemberCount() == 0))
        co_await systems.Commands->CheckAndDispatchAsync(New<LeaveGuildCmd>());
    // The league's rewards are claimed when the player leaves the club, or the club has ended.
    if (!club->IsGroupIdSet()) systems.Actions->TryTriggerAction("update_hud_resources_instant");
}

Task<> GuildDataProvider::SyncMembers() {
    co_await FetchClub();
    UpdateGuildInfo();
    if (RosterPage->Visible->Value()) RosterModel->ListMembers();
    if (JoinRequestsPage->Visible->Value()) JoinRequestsModel->ListMembers();
}

// Members are informed of changes through the club's chat. Players with a pending request can't read the chat, so the
// server is polled instead.
void GuildDataProvider::Update() {
    if (!Systems().Club()->HasPendingMember(Systems().PlayerID())) return;
    const TimeSpan now = Systems().Clock->Elapsed();
    if (now < _nextAcceptanceCheck) return;
    _nextAcceptanceCheck = now + cAcceptanceCheckInterval;
    DeferredClient::ForgetTask(CheckIfAccepted());
}

Task<> GuildDataProvider::CheckIfAccepted() {
    const auto fetcher = _container.Lock()->Resolve<SharedValueFetcher>();
    const auto answer =
        fetcher->FetchViewAsync<GuildSharedView>(New<GuildFetchRequest>(), FetchOption::RetrieveValuesOnly);
    co_await answer.End();
    if (answer.HasFailed()) // the server will be asked again soon
        co_return QzLogger::LogNormal("Guild", "Failed to fetch the club: {0}", MessageOf(answer.Failure()));
    const auto* club = answer.Result()->Payload.TryAs<JsonObject>();
    const Guild::MembersById members = club ? Guild::MembersIn(*club) : Guild::MembersById();
    const Guild::Member* const player = members.Find(Systems().PlayerID());
    const bool isLed = std::ranges::any_of(members, [](const auto& each) { return !each.second.IsPending(); });
    if (!player || !player->IsPending() || !isLed) co_await SyncMembers();
}

// Players who have just founded or joined a club have the club's id before the rest of its data. Therefore, the id
// determines whether the club is fetched.
Task<bool> GuildDataProvider::Sync() {
    const ClubSystems& systems = Systems();
    const Ref<Guild> club = systems.Club();
    const auto dispatch = [&](const Ref<ISimCommand>& command) {
        return systems.Commands->CheckAndDispatchAsync(command);
    };
    IsLeagueEventAvailable->Set(false);
    if (club->IsGroupIdSet()) co_await FetchClub();
    UpdateGuildInfo(); // also needed if the player is no longer in the club
    if (!club->IsValid()) co_return false;
    if (club->SyncPlayerLevel(systems.Player->Player())) co_await dispatch(New<SyncGuildMemberCmd>());
    co_await SyncLeagueEvents();
    if (!_needsRefresh || !club->IsValid()) co_return false;
    co_await dispatch(New<RefreshGuildTTLCmd>());
    _needsRefresh = false;
    co_return true;
}

Task<> GuildDataProvider::SyncLeagueEvents() { return _lastLeagueSync = InternalSyncLeagueEvents(_lastLeagueSync); }

// The latest standings are fetched first, because they determine how an event ends. The player may leave the club
// between two steps.
Task<> GuildDataProvider::InternalSyncLeagueEvents(Task<> former) {
    if (former) co_await former.End();
    using Self = GuildDataProvider;
    for (const auto step : {&Self::FetchLeagueStandings, &Self::EndLeagueEvents, &Self::EnterLeagueEvents}) {
        if (!Systems().Club()->PlayerIsMember()) co_return;
        co_await (this->*step)();
    }
    const auto event = FindLeagueEvent();
    IsLeagueEventAvailable->Set(static_cast<bool>(event));
    // The next event may have started while the last one's page is open.
    if (event && LeagueEventPage->Visible->Value() && !LeagueEventModel->Shows(event))
        LeagueEventModel->InitFrom(event);
}

Task<> GuildDataProvider::FetchLeagueStandings() {
    const auto& commands = Systems().Commands;
    const Ref<Guild> club = Systems().Club();
    const auto scoreboards = _container.Lock()->Resolve<ScoreboardsClient>();
    const auto fetcher = _container.Lock()->Resolve<SharedValueFetcher>();
    for (const auto& [id, event] : Dictionary(Systems().Player->Leagues()->Events())) {
        co_await commands->CheckAndDispatchAsync(New<FetchLeagueEventScoreboardEntryCmd>(event));
        // The clubs are only counted if the backend doesn't include their number in the club's entry.
        if (fetcher->GetLocalView<GroupScoreboardEntrySharedView>(MetaSharedKeys::GroupScoreboardEntry)->GroupSize > 0)
            continue;
        const EventData* const standing = club->GetLeagueEventData(id);
        if (!standing || standing->BucketId.empty()) continue;
        const auto rows =
            co_await scoreboards->GetLeagueEventScoreboard({.ScoreboardName = event->EventScoreboardName(),
                                                            .AlwaysIncludeEntryId = club->Descriptor.GroupId,
                                                            .Bucket = standing->BucketId});
        if (rows.empty()) continue; // the request has failed, because the player's club is always listed
        // Two clubs that entered at the same time may both have taken the last free place in the group.
        const auto clubs = std::min(static_cast<int32_t>(rows.size()), event->GroupSize());
        co_await commands->CheckAndDispatchAsync(New<UpdateLeagueEventGroupSizeCmd>(event, clubs));
    }
}

Task<> GuildDataProvider::EndLeagueEvents() {
    const auto& commands = Systems().Commands;
    const Leagues& leagues = *Systems().Player->Leagues();
    for (const auto& [id, event] : Dictionary(leagues.Events()))
        if (!event->RewardsGranted && !event->IsPlayed() && Systems().Club()->GetLeagueEventData(id))
            co_await commands->CheckAndDispatchAsync(New<EndLeagueEventCmd>(event));
    const auto seasons = Dictionary(leagues.Seasons());
    for (const auto& [id, season] : seasons)
        if (season->IsActive)
            co_await commands->CheckAndDispatchAsync(New<FetchLeagueSeasonScoreboardEntryCmd>(season));
    for (const auto& [id, season] : seasons)
        if (!season->IsActive) co_await commands->CheckAndDispatchAsync(New<EndLeagueEventSeasonCmd>(season));
}

// Requests a group of rival clubs for each event that doesn't have one yet.
Task<> GuildDataProvider::EnterLeagueEvents() {
    for (const auto& [id, event] : Dictionary(Systems().Player->Leagues()->Events())) {
        const auto proto = event->Proto();
        const std::string name(proto ? proto->ProtoName() : "");
        if (!event->IsValid()) {
            QzLogger::LogWarning(
                "GuildDataProvider",
                "Skipping bucket ID request for league event '{0}' whose scheduled event was null or no "
                "longer running.",
                name);
            continue;
        }
        const EventData* const standing = Systems().Club()->GetLeagueEventData(id);
        if (!event->IsPlayed() || (standing && !standing->BucketId.empty())) continue;
        QzLogger::LogVerbose("GuildDataProvider", "No data or BucketID for LeagueEvent {0} ({1}), requesting it now.",
                             name, id);
        co_await Systems().Commands->CheckAndDispatchAsync(New<RequestLeagueEventBucketCmd>(event));
    }
}

} // namespace Brackwen::Client
