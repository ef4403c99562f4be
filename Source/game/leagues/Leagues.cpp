#include "game/leagues/Leagues.h"

#include "content/compiler/ProtoIDGen.h"
#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"
#include "game/clubs/ProtoGuild.h"
#include "game/leagues/ProtoLeagueEvent.h"
#include "game/loot/LootContexts.h"
#include "game/loot/Reward.h"
#include "game/mail/Mailbox.h"
#include "simulation/Hierarchy.h"

namespace Brackwen::Sim::Meta {

static constexpr std::string_view cLogChannel = MetaSimulation::cLogChannel;

void Leagues::Describe(DescriptionOf<Leagues>& type) {
    using Self = Leagues;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _leagueEvents, _leagueEventSeasons)
}

// Events.

Ref<LeagueEvent> Leagues::StartLeagueEvent(const EventProto& proto, LeagueEvent::Run run) {
    if (const Ref<LeagueEvent>* known = _leagueEvents.Find(run.EventId)) return *known;
    if (run.End <= Sim()->Now()) {
        QzLogger::LogError(cLogChannel, "Attempted to start LeagueEvent {0} with an end time in the past.",
                           proto->ProtoName());
        return {};
    }
    const auto event = AddChild(New<LeagueEvent>(proto, std::move(run)));
    _leagueEvents[event->EventId()] = event;
    QzLogger::LogDebug(cLogChannel, "Started LeagueEvent {0}, ID {1}, Season ID {2}.", proto->ProtoName(),
                       event->EventId(), event->SeasonId());
    return event;
}

void Leagues::DeactivateLeagueEvent(const std::string& eventId) {
    const Ref<LeagueEvent>* known = _leagueEvents.Find(eventId);
    if (!known) return;
    const Ref<LeagueEvent> event = *known;
    event->IsActive = false;
    if (event->HasSeenEnd()) RemoveLeagueEvent(event);
}

void Leagues::RemoveLeagueEvent(const Ref<LeagueEvent>& event) {
    _leagueEvents.Remove(event->EventId());
    MetaSim()->Guild()->LeagueEvents.Remove(event->EventId());
    RemoveFromSimAndHierarchy(event);
}

void Leagues::GrantLeagueEventRewards(LeagueEvent& event) {
    const Ref<Guild> club = MetaSim()->Guild();
    const Guild::LeagueEventData* standing = club->LeagueEvents.Find(event.EventId());
    if (club->PlayerIsMember() && standing) SendMail(event, *standing);
    event.RewardsGranted = true;
}

// Rolls the rewards that the club's score has unlocked and the player hasn't claimed yet, and marks them as claimed.
static std::vector<GeneratedLoot> RollUnclaimedRewards(LeagueEvent& event, int64_t score,
                                                       const Ref<MetaSimulation>& sim) {
    std::vector<GeneratedLoot> all;
    while (event.CanClaimScoreThresholdReward(score)) {
        const int32_t next = ++event.MaxClaimedThresholdRewardIndex;
        const auto reward = event.Proto()->ScoreThresholdRewards[static_cast<size_t>(next)];
        std::ranges::move(RollLoot(*reward->Rewards, New<LootMetaSimContext>(sim)), std::back_inserter(all));
    }
    return AggregateLoot(all);
}

void Leagues::ClaimThresholdRewards() {
    const Ref<MetaSimulation> sim = MetaSim();
    std::vector<GeneratedLoot> all;
    for (const auto& [id, event] : _leagueEvents)
        if (const Guild::LeagueEventData* standing = sim->Guild()->LeagueEvents.Find(id))
            std::ranges::move(RollUnclaimedRewards(*event, standing->Score, sim), std::back_inserter(all));
    if (!all.empty()) GrantLoot(*sim, all, {.Celebration = false});
}

void Leagues::SendMail(LeagueEvent& event, const Guild::LeagueEventData& standing) {
    const EventProto proto = event.Proto();
    if (!proto || !proto->RewardMail)
        return QzLogger::LogWarning(cLogChannel,
                                    "No mail proto specified for ProtoLeagueEvent {0}. Cannot send rewards to player.",
                                    proto ? proto->ProtoName() : "(None)");
    const Ref<MetaSimulation> sim = MetaSim();
    const LeagueEventEndReport report(*sim, event, standing);
    QzLogger::LogDebug(cLogChannel, "{0}", report.ToString());
    std::vector<GeneratedLoot> unclaimed = RollUnclaimedRewards(event, standing.Score, sim);
    const Ref<Mail::Message> mail =
        sim->Mailbox().Send(*sim, New<LeagueEventMessageContent>(proto->RewardMail, sim, report), std::move(unclaimed));
    const Ref<ProtoLeague> league = sim->Guild()->League();
    QzLogger::LogDebug(cLogChannel,
                       "League event end mail sent for rank: {0}, league reached: {1} (index {2}). Message ID: {3}",
                       report.Rank, league ? league->ProtoName() : "(None)", report.LeagueAtEnd, mail->ID().UniqueID);
}

// Seasons.

Ref<LeagueEventSeason> Leagues::StartLeagueEventSeason(const SeasonProto& proto, LeagueEventSeason::Run run) {
    if (run.SeasonId.empty()) return {};
    if (_leagueEventSeasons.Contains(run.SeasonId)) {
        QzLogger::LogError(cLogChannel,
                           "Cannot start LeagueEventSeason {0} with Season ID {1}, another season with the same ID "
                           "already exists.",
                           proto->ProtoName(), run.SeasonId);
        return {};
    }
    const auto season = AddChild(New<LeagueEventSeason>(proto, std::move(run)));
    _leagueEventSeasons[season->SeasonId()] = season;
    QzLogger::Log(cLogChannel, Utils::LoggingLevel::Verbose, "Started LeagueEventSeason {0}, Season ID {1}.",
                  proto->ProtoName(), season->SeasonId());
    return season;
}

void Leagues::DeactivateLeagueEventSeason(const std::string& seasonId) {
    const Ref<LeagueEventSeason>* known = _leagueEventSeasons.Find(seasonId);
    if (!known) return;
    const Ref<LeagueEventSeason> season = *known;
    season->IsActive = false;
    const Ref<Guild> club = MetaSim()->Guild();
    if (club->PlayerIsMember() || club->IsClubUnknown()) return;
    QzLogger::LogWarning(cLogChannel, "Player is not in a guild, removing league event season right away.");
    RemoveSeason(season);
}

void Leagues::RemoveEndedSeasons() {
    for (const auto& [id, season] : Dictionary(_leagueEventSeasons))
        if (!season->IsActive) RemoveSeason(season);
}

void Leagues::RemoveSeason(const Ref<LeagueEventSeason>& season) {
    _leagueEventSeasons.Remove(season->SeasonId());
    MetaSim()->Guild()->LeagueSeasons.Remove(season->SeasonId());
    RemoveFromSimAndHierarchy(season);
}

void Leagues::EndAndRemoveLeagueEventSeason(const Ref<LeagueEventSeason>& season) {
    const Ref<Guild> club = MetaSim()->Guild();
    Guild::LeagueSeasonData* standing = club->LeagueSeasons.Find(season->SeasonId());
    if (club->PlayerIsMember() && standing) {
        standing->LeagueReached = club->Descriptor.LeagueIndex;
        SendMail(*season, *standing);
    }
    RemoveSeason(season);
}

void Leagues::SendMail(const LeagueEventSeason& season, const Guild::LeagueSeasonData& standing) {
    const SeasonProto proto = season.Proto();
    if (!proto || !proto->SeasonEndRewardMail)
        return QzLogger::LogWarning(
            cLogChannel, "No mail proto specified for ProtoLeagueEventSeason {0}. Cannot send rewards to player.",
            proto ? proto->ProtoName() : "(None)");
    const Ref<MetaSimulation> sim = MetaSim();
    const LeagueEventSeasonEndReport report(season, standing);
    QzLogger::LogDebug(cLogChannel, "{0}", report.ToString());
    const Ref<Mail::Message> mail =
        sim->Mailbox().Send(*sim, New<LeagueEventSeasonMessageContent>(proto->SeasonEndRewardMail, sim, report));
    QzLogger::LogDebug(cLogChannel, "Season end rewards sent for rank: {0}, league reached: {1}. Message ID: {2}",
                       report.Rank, report.LeagueReached, mail->ID().UniqueID);
}

void Leagues::DEBUG_SendFakeLeagueEventMessages() {
    const auto find = [&]<class T>(std::type_identity<T>, const char* path) {
        return Sim()->ProtoResolver()->GetOrDefaultByID<T>(Proto::ProtoIDGen::FromPath(path));
    };
    const SimTime now = Sim()->Now(), before = now - SimTimeSpan(TimeSpan::FromHours(1));
    const auto event = find(std::type_identity<ProtoLeagueEvent>(), "league_events.fat_stacks_tournament");
    if (event && event->RewardMail) {
        SendMail(*New<LeagueEvent>(event, LeagueEvent::Run{"test", "none", 0, 10, before, now, {}}),
                 {.BucketId = "cookies", .Rank = 1, .Score = 50'000});
        QzLogger::LogDebug(cLogChannel, "Fake league event end mail sent.");
    }
    const auto season =
        find(std::type_identity<ProtoLeagueEventSeason>(), "league_seasons.fat_stacks_tournament_season");
    if (season && season->SeasonEndRewardMail) {
        SendMail(*New<LeagueEventSeason>(season, LeagueEventSeason::Run{"none", 4, before, now}),
                 {.Rank = 1, .Score = 80'000, .LeagueReached = 1});
        QzLogger::LogDebug(cLogChannel, "Fake league event season end mail sent.");
    }
}

} // namespace Brackwen::Sim::Meta
