#include "game/leagues/LeagueCommands.h"

#include "core/config/Json.h"
#include "core/logging/QzLogger.h"
#include "game/clubs/GuildEvents.h"
#include "game/clubs/ProtoGuild.h"
#include "game/commands/Refuse.h"
#include "game/leagues/ProtoLeagueEvent.h"
#include "game/loot/Reward.h"
#include "game/mail/Mailbox.h"
#include "game/player/PortraitItems.h"
#include "game/resources/ResourceInventory.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "game/telemetry/SourceSinkEvents.h"

namespace Brackwen::Sim::Meta {

QZ_RECORD(LeagueEventRewardsGrantedEvent, Report, Rewards)
QZ_RECORD(LeagueEventSeasonRewardsGrantedEvent, Report, Rewards)

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

template<class... Args> static void LogDebug(const char* channel, std::string_view format, const Args&... args) {
    QzLogger::Log(channel, Utils::LoggingLevel::Debug, format, args...);
}
static const std::string& GetClubId(const MetaSimulation& sim) { return sim.Guild()->Descriptor.GroupId; }

// The club's opponents and rank.

// The scoreboard update adds no points. It creates the scoreboard on which the members of the player's club compete.
static void EnterEvent(MetaSimulation& sim, const LeagueEvent& event, Guild::LeagueEventData standing) {
    standing.LeagueIndex = sim.Guild()->Descriptor.LeagueIndex;
    const std::string bucket = standing.BucketId;
    sim.Guild()->LeagueEvents[event.EventId()] = std::move(standing);
    sim.Publish(event.MakeScoreboardUpdate(bucket, 0));
}

QZ_COMMAND(RequestLeagueEventBucketCmd, "meta_sim_commands.request_league_event_bucket", LeagueEventRef)
Ref<FetchRequest> RequestLeagueEventBucketCmd::MakeRequest(const MetaSimulation& sim) const {
    static constexpr int32_t cMaxMemberDifference = 5;
    const LeagueEvent& event = *LeagueEventRef.Instance();
    // The count includes requests to join, so it may exceed the club's places.
    const int32_t members = std::min(sim.Guild()->MemberCount(), sim.Guild()->Proto()->MaxMembers);
    auto request = New<GuildTournamentBucketFetchRequest>();
    request->LeagueId = std::to_string(sim.Guild()->Descriptor.LeagueIndex);
    request->ScoreboardName = event.EventScoreboardName();
    request->MaxSize = event.GroupSize();
    request->MinMemberCount = std::max(members - cMaxMemberDifference, 1);
    request->MaxMemberCount = members + cMaxMemberDifference;
    request->CreateNewBucket = true;
    return request;
}
void RequestLeagueEventBucketCmd::Apply(Context& context) const {
    static constexpr const char* cLogChannel = "RequestLeagueEventBucketCmd";
    MetaSimulation& sim = *context.Sim();
    const LeagueEvent& event = *LeagueEventRef.Instance();
    const std::string& bucket = context.View->BucketId;
    const Ref<ProtoLeagueEvent> proto = event.Proto();
    const std::string name = Format("{0} ({1})", proto ? proto->ProtoName() : "(None)", event.EventId());
    BrackwenTelemetry::Emit(
        sim.TelemetryReceiver(), TelemetryType::ClubAction,
        {{"player_action", "request_league_event_bucket"}, {"action_param", bucket}, {"guild_id", GetClubId(sim)}});
    if (bucket.empty()) return QzLogger::LogWarning(cLogChannel, "Received null Bucket ID for league event {0}.", name);
    LogDebug(cLogChannel, "Received Bucket ID {0} for league event {1}.", bucket, name);
    if (Guild::LeagueEventData* standing = sim.Guild()->LeagueEvents.Find(event.EventId())) {
        standing->BucketId = bucket;
        sim.Publish(event.MakeScoreboardUpdate(bucket, 0));
    } else {
        EnterEvent(sim, event, {.BucketId = bucket});
    }
}

Ref<FetchRequest> FetchingStandingCmd::MakeRequest(const MetaSimulation& sim) const {
    return New<GroupScoreboardEntryFetchRequest>(LeagueEventRef.Instance()->EventScoreboardName(), GetClubId(sim));
}
static bool IsClubsEntry(const GroupScoreboardEntrySharedView& entry, const MetaSimulation& sim) {
    return !entry.EntryId.empty() && entry.EntryId == GetClubId(sim);
}
// The group size determines which clubs are promoted or demoted, so the backend's value overrides the value that a
// member's client reported. The value is capped because the group may exceed the planned size if two clubs enter at the
// same time.
static void UpdateStanding(Guild::LeagueEventData& standing, const GroupScoreboardEntrySharedView& entry,
                           const LeagueEvent& event) {
    standing.BucketId = entry.BucketId;
    standing.Rank = entry.Rank;
    standing.Score = entry.Score;
    if (entry.GroupSize > 0) standing.GroupSize = std::min(entry.GroupSize, event.GroupSize());
}

QZ_COMMAND(FetchLeagueEventScoreboardEntryCmd, "meta_sim_commands.fetch_league_event_scoreboard_entry", LeagueEventRef)
void FetchLeagueEventScoreboardEntryCmd::Apply(Context& context) const {
    static constexpr const char* cLogChannel = "FetchLeagueEventScoreboardEntryCmd";
    MetaSimulation& sim = *context.Sim();
    const LeagueEvent& event = *LeagueEventRef.Instance();
    const GroupScoreboardEntrySharedView& entry = *context.View;
    if (!IsClubsEntry(entry, sim))
        return LogDebug(cLogChannel, "No existing group scoreboard entry for {0} ({1}).", event.EventScoreboardName(),
                        GetClubId(sim));
    if (Guild::LeagueEventData* standing = sim.Guild()->LeagueEvents.Find(event.EventId())) {
        UpdateStanding(*standing, entry, event);
    } else if (event.IsPlayed()) {
        Guild::LeagueEventData entered;
        UpdateStanding(entered, entry, event);
        EnterEvent(sim, event, std::move(entered));
    } else {
        return; // players who join the club during the cooldown haven't contributed to its score
    }
    LogDebug(cLogChannel, "Fetched entry, updated League Event data for {0}.\n{1}", event.EventScoreboardName(),
             sim.Guild()->LeagueEvents.At(event.EventId()).ToString());
}

QZ_COMMAND(UpdateLeagueEventGroupSizeCmd, "meta_sim_commands.update_league_event_group_size", LeagueEventRef, GroupSize)
void UpdateLeagueEventGroupSizeCmd::Apply(MetaSimulation& sim) const {
    const LeagueEvent& event = *LeagueEventRef.Instance();
    Guild::LeagueEventData* standing = sim.Guild()->LeagueEvents.Find(event.EventId());
    if (sim.Guild()->PlayerIsMember() && standing) standing->GroupSize = GroupSize;
    LogDebug("UpdateLeagueEventGroupSizeCmd", "Updating group size for league event scoreboard {0} to {1}.",
             event.EventScoreboardName(), GroupSize);
}

// The end of an event.

// Every member's client calls this function, but only the first call may move the club. On later calls, the club is
// already in another league. If a later event has moved the club back, `lastMoveTime` is after the end of this event.
static void PromoteOrDemoteClub(MetaSimulation& sim, const LeagueEvent& event, const Guild::LeagueEventData& standing,
                                int64_t lastMoveTime) {
    Guild& club = *sim.Guild();
    const int32_t league = club.Descriptor.LeagueIndex;
    const int64_t end = event.EndTime().ToDateTime().ToUnixMilliseconds();
    if (league != standing.LeagueIndex || end <= lastMoveTime) return;
    int32_t next = league;
    if (standing.Score > 0 && LeagueEvent::WouldBePromoted(standing.Rank, standing.GroupSize))
        ++next;
    else if (LeagueEvent::WouldBeDemoted(standing.Rank, standing.GroupSize))
        --next;
    if (next == league || !club.Proto()->GetProtoLeague(next)) return;
    club.Descriptor.LeagueIndex = next;
    PublishGlobal(sim.EventDispatcher(), GuildLeagueChangedEvent{league, next, end});
}

QZ_COMMAND(EndLeagueEventCmd, "meta_sim_commands.end_league_event", LeagueEventRef)
FetchRequests EndLeagueEventCmd::MakeFetchRequests(const Ref<Simulation>& sim) const {
    FetchRequests requests = FetchingStandingCmd::MakeFetchRequests(sim);
    requests.push_back(New<GuildFetchRequest>());
    return requests;
}
void EndLeagueEventCmd::Apply(Context& context) const {
    static constexpr const char* cLogChannel = "EndLeagueEventCmd";
    MetaSimulation& sim = *context.Sim();
    LeagueEvent& event = *LeagueEventRef.Instance();
    const Ref<Guild> club = sim.Guild();
    int64_t lastMoveTime = 0;
    if (const auto* known = context.Club ? context.Club->Payload.TryAs<JsonObject>() : nullptr;
        known && !known->IsEmpty()) {
        club->InitFromPayload(*known);
        lastMoveTime = Json::GetValue<int64_t>(*known, {"properties", cLastCup});
    }
    const int32_t before = club->Descriptor.LeagueIndex;
    Guild::LeagueEventData* standing = club->LeagueEvents.Find(event.EventId());
    if (club->PlayerIsMember() && standing) {
        if (!IsClubsEntry(*context.View, sim))
            return LogDebug(cLogChannel, "No existing group scoreboard entry for {0} ({1}), cannot grant rewards.",
                            event.EventScoreboardName(), GetClubId(sim));
        UpdateStanding(*standing, *context.View, event);
        PromoteOrDemoteClub(sim, event, *standing, lastMoveTime);
    }
    const Ref<ProtoLeague> league = club->League();
    LogDebug(cLogChannel, "Ending League event {0} (guild {1}).\nGuild's League {2}: <b>{3}</b>",
             event.EventScoreboardName(), GetClubId(sim),
             club->Descriptor.LeagueIndex == before ? "did _not_ change" : "was changed",
             league ? TextOf(league->Name) : "");
    sim.Leagues()->GrantLeagueEventRewards(event);
}

QZ_COMMAND(SeenStartLeagueEventCmd, "meta_sim_commands.seen_start_league_event", LeagueEventRef)
void SeenStartLeagueEventCmd::Apply(MetaSimulation&) const { LeagueEventRef.Instance()->SeenStart = true; }

QZ_COMMAND(SeenEndLeagueEventCmd, "meta_sim_commands.seen_end_league_event", LeagueEventRef)
void SeenEndLeagueEventCmd::Apply(MetaSimulation& sim) const {
    const Ref<LeagueEvent>& event = LeagueEventRef.Instance();
    event->MarkEndAsSeen();
    if (!event->IsActive) sim.Leagues()->RemoveLeagueEvent(event);
}

// Seasons.

Ref<FetchRequest> FetchingSeasonCmd::MakeRequest(const MetaSimulation& sim) const {
    return New<GroupScoreboardEntryFetchRequest>(LeagueEventSeasonRef.Instance()->SeasonScoreboardName(),
                                                 GetClubId(sim));
}

QZ_COMMAND(FetchLeagueSeasonScoreboardEntryCmd, "meta_sim_commands.fetch_league_season_scoreboard_entry",
           LeagueEventSeasonRef)
void FetchLeagueSeasonScoreboardEntryCmd::Apply(Context& context) const {
    MetaSimulation& sim = *context.Sim();
    const LeagueEventSeason& season = *LeagueEventSeasonRef.Instance();
    const GroupScoreboardEntrySharedView& entry = *context.View;
    if (entry.EntryId.empty())
        return LogDebug("FetchLeagueSeasonScoreboardEntryCmd", "No existing group scoreboard entry for {0} ({1}).",
                        season.SeasonScoreboardName(), GetClubId(sim));
    const bool isNew = !sim.Guild()->LeagueSeasons.Contains(season.SeasonId());
    Guild::LeagueSeasonData& standing = sim.Guild()->LeagueSeasons[season.SeasonId()];
    standing.Rank = entry.Rank;
    standing.Score = entry.Score;
    if (isNew) sim.Publish(season.MakeScoreboardUpdate(0));
}

QZ_COMMAND(EndLeagueEventSeasonCmd, "meta_sim_commands.end_league_event_season", LeagueEventSeasonRef)
void EndLeagueEventSeasonCmd::Apply(Context& context) const {
    static constexpr const char* cLogChannel = "EndLeagueEventSeasonCmd";
    MetaSimulation& sim = *context.Sim();
    const Ref<LeagueEventSeason>& season = LeagueEventSeasonRef.Instance();
    const GroupScoreboardEntrySharedView& entry = *context.View;
    if (entry.EntryId.empty()) {
        LogDebug(cLogChannel, "No existing group scoreboard entry for {0} ({1}), cannot grant rewards.",
                 season->SeasonScoreboardName(), GetClubId(sim));
        if (season->IsScoreboardDeleted()) sim.Leagues()->RemoveSeason(season);
        return;
    }
    Guild::LeagueSeasonData& standing = sim.Guild()->LeagueSeasons[season->SeasonId()];
    standing.Rank = entry.Rank;
    standing.Score = entry.Score;
    LogDebug(cLogChannel, "Ending and sending out rewards for Season {0} ({1}).", season->SeasonScoreboardName(),
             GetClubId(sim));
    sim.Leagues()->EndAndRemoveLeagueEventSeason(season);
}

// Rewards.

// Returns the unclaimed mail with the given report, or null if there is none.
template<class TContent, class TReport>
static Ref<Mail::Message> FindMail(const MetaSimulation& sim, const TReport& report) {
    for (const Ref<Mail::Message>& mail : sim.Mailbox().Messages())
        if (const auto content = mail->Content().As<TContent>())
            if (!mail->AttachmentsClaimed() && content->Report() == report) return sim.Mailbox().TryGet(mail->ID());
    return {};
}

QZ_COMMAND(GrantLeagueEventRewardsCmd, "meta_sim_commands.grant_league_event_rewards", Report)
bool GrantLeagueEventRewardsCmd::CheckAdditionalPreconditions(MetaSimulation& sim,
                                                              IFailedPreconditionHandler& failed) const {
    return FindMail<LeagueEventMessageContent>(sim, Report) || Refuse(failed, "No mail has this report");
}
void GrantLeagueEventRewardsCmd::PreExecute(MetaSimulation& sim) const {
    sim.Publish(SetSourceSinkFieldsEvent{
        .Cat01 = "event", .Cat02 = "guild", .Name = Report.Proto ? std::string(Report.Proto->ProtoName()) : ""});
}
void GrantLeagueEventRewardsCmd::Apply(MetaSimulation& sim) const {
    const Ref<Mail::Message> mail = FindMail<LeagueEventMessageContent>(sim, Report);
    mail->MarkAsClaimed();
    const Ref<ProtoLeagueEvent> proto = TryResolve(RefTo(&sim), Report.Proto).Proto();
    std::vector<GeneratedLoot> loot;
    if (proto && proto->Rewards) loot = RollLoot(*proto->Rewards, New<Proto::LeagueEventContext>(RefTo(&sim), Report));
    const Ref<ProtoLeague> league = sim.Guild()->Proto()->GetProtoLeague(Report.League); // the event's league
    if (league && league->PortraitFrame)
        loot.push_back({.Type = LootType::PortraitItem, .Proto = league->PortraitFrame.Proto()});
    std::ranges::copy(mail->LootAttachments(), std::back_inserter(loot));
    GrantLoot(sim, loot, {.Celebration = false});
    sim.Publish(LeagueEventRewardsGrantedEvent{Report, std::move(loot)});
}

QZ_COMMAND(GrantLeagueEventSeasonRewardsCmd, "meta_sim_commands.grant_league_event_season_rewards", Report)
bool GrantLeagueEventSeasonRewardsCmd::CheckAdditionalPreconditions(MetaSimulation& sim,
                                                                    IFailedPreconditionHandler& failed) const {
    return FindMail<LeagueEventSeasonMessageContent>(sim, Report) || Refuse(failed, "No mail has this report");
}
void GrantLeagueEventSeasonRewardsCmd::Apply(MetaSimulation& sim) const {
    FindMail<LeagueEventSeasonMessageContent>(sim, Report)->MarkAsClaimed();
    const Ref<ProtoLeagueEventSeason> proto = TryResolve(RefTo(&sim), Report.Proto).Proto();
    std::vector<GeneratedLoot> loot;
    if (proto && proto->Rewards)
        loot =
            Reward(sim, *proto->Rewards, New<Proto::LeagueSeasonContext>(RefTo(&sim), Report), {.Celebration = false});
    sim.Publish(LeagueEventSeasonRewardsGrantedEvent{Report, std::move(loot)});
}

QZ_COMMAND(ClaimLeagueEventScoreThresholdRewardCmd, "meta_sim_commands.claim_league_event_score_threshold_reward",
           LeagueEventRef)
bool ClaimLeagueEventScoreThresholdRewardCmd::CheckAdditionalPreconditions(MetaSimulation& sim,
                                                                           IFailedPreconditionHandler& failed) const {
    const LeagueEvent& event = *LeagueEventRef.Instance();
    const Guild::LeagueEventData* standing = sim.Guild()->LeagueEvents.Find(event.EventId());
    if (!sim.Guild()->PlayerIsMember() || !standing) return Refuse(failed, "The player's club doesn't take part");
    const int32_t next = event.NextAvailableThresholdRewardIndex();
    if (next < 0) return Refuse(failed, "All rewards for the score were claimed");
    const auto& reward = event.Proto()->ScoreThresholdRewards[static_cast<size_t>(next)];
    return standing->Score >= reward->Score ||
           Refuse(failed, Format("Attempted to claim score threshold reward {0} (index {1} for LeagueEvent {2} without "
                                 "having earned enough points.",
                                 reward->Name, next, event.Proto()->ProtoName()));
}
void ClaimLeagueEventScoreThresholdRewardCmd::Apply(MetaSimulation& sim) const {
    LeagueEvent& event = *LeagueEventRef.Instance();
    const int32_t next = event.NextAvailableThresholdRewardIndex();
    const auto reward = event.Proto()->ScoreThresholdRewards[static_cast<size_t>(next)];
    event.MaxClaimedThresholdRewardIndex = next;
    Reward(sim, *reward->Rewards, New<LootMetaSimContext>(RefTo(&sim)));
    LogDebug("ClaimLeagueEventScoreThresholdRewardCmd",
             "Granted score threshold reward {0} (index {1}) for LeagueEvent {2}.", reward->Name, next,
             event.Proto()->ProtoName());
}

// Scores from sources other than rounds.

QZ_COMMAND(ContributeLeagueEventResourceCmd, "meta_sim_commands.contribute_league_event_resource", LeagueEventRef)
// Prevents players from spending resources on points that wouldn't count.
bool ContributeLeagueEventResourceCmd::CheckAdditionalPreconditions(MetaSimulation&,
                                                                    IFailedPreconditionHandler& failed) const {
    const LeagueEvent& event = *LeagueEventRef.Instance();
    if (!event.IsClubTakingPart()) return Refuse(failed, "The player's club doesn't take part");
    return event.IsPlayed() || Refuse(failed, "The league event is over");
}
void ContributeLeagueEventResourceCmd::Apply(MetaSimulation& sim) const {
    LeagueEvent& event = *LeagueEventRef.Instance();
    const Ref<ProtoLeagueEvent> proto = event.Proto();
    const Ref<Resource> resource = proto ? sim.Resources()->Find(proto->ContributionResource.ProtoID()) : nullptr;
    if (!sim.Guild()->PlayerIsMember() || !resource) return;
    const int32_t amount = resource->Current();
    resource->Spend(amount);
    event.IncrementScore(amount);
}

QZ_COMMAND(DEBUG_AddLeagueEventScoreCmd, "meta_sim_commands.DEBUG_add_league_event_score", LeagueEventRef, Amount)
void DEBUG_AddLeagueEventScoreCmd::Apply(MetaSimulation&) const { LeagueEventRef.Instance()->IncrementScore(Amount); }

QZ_COMMAND(DEBUG_SendFakeLeagueEventMessagesCmd, "meta_sim_commands.DEBUG_send_fake_league_event_messages")
void DEBUG_SendFakeLeagueEventMessagesCmd::Apply(MetaSimulation& sim) const {
    sim.Leagues()->DEBUG_SendFakeLeagueEventMessages();
}

} // namespace Brackwen::Sim::Meta::Commands
