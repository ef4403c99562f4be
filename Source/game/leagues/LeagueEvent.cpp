#include "game/leagues/LeagueEvent.h"

#include "game/MetaSimulation.h"
#include "game/clubs/Guild.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/leagues/Leagues.h"
#include "game/leagues/ProtoLeagueEvent.h"
#include "game/liveevents/EventScheduler.h"
#include "game/loot/RewardsReport.h"
#include "game/player/Player.h"

namespace Brackwen::Sim::Meta {

QZ_RECORD(LeagueEventEndedEvent, LeagueEvent)

static constexpr TimeSpan cScoreboardLifetime = TimeSpan::FromDays(7);

// The backend measures both time spans from the previous midnight.
static ScoreboardCreateParams MakePlayerScoreboardParams(int64_t size, SimTime closeTime, SimTime now) {
    const TimeSpan untilClose = closeTime.ToDateTime() - now.ToDateTime().Date();
    return {size, untilClose, untilClose + cScoreboardLifetime, "gap"};
}

static RequestScoreboardUpdate MakePlayerUpdate(const MetaSimulation& sim, std::string board, int64_t delta) {
    const Guild& club = *sim.Guild();
    const std::string& clubId = club.Descriptor.GroupId;
    return {.ScoreboardName = std::move(board),
            .EntryId = std::to_string(sim.Player()->QzID()) + "_" + clubId,
            .Bucket = clubId,
            .Delta = delta,
            .InitialValue = 0,
            .GroupId = clubId,
            .HashMods = sim.Player()->GetScoreboardEntryHashMods(),
            .GroupHashMods = club.GetGroupScoreboardEntryHashMods()};
}

// Seasons.

void LeagueEventSeason::Describe(DescriptionOf<LeagueEventSeason>& type) {
    using Self = LeagueEventSeason;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _protoRef, _seasonId, _eventCount, _startTime, _endTime, IsActive)
    QZ_EACH(QZ_PROPERTY, SeasonId, Proto, StartTime, EndTime, IsPastStartTime, IsPastEndTime, EventCount,
            SeasonScoreboardName)
}

LeagueEventSeason::LeagueEventSeason(const Ref<ProtoLeagueEventSeason>& proto, Run run)
    : _protoRef(proto), _seasonId(std::move(run.SeasonId)), _eventCount(run.EventCount), _startTime(run.Start),
      _endTime(run.End) {}

Ref<ProtoLeagueEventSeason> LeagueEventSeason::Proto() const { return Current(_protoRef); }

bool LeagueEventSeason::IsScoreboardDeleted() const {
    return Sim()->Now() >= _endTime + SimTimeSpan(cScoreboardLifetime);
}

RequestScoreboardUpdate LeagueEventSeason::MakeScoreboardUpdate(int64_t delta) const {
    const Ref<MetaSimulation> sim = MetaSim();
    RequestScoreboardUpdate update = MakePlayerUpdate(*sim, SeasonScoreboardName(), delta);
    update.CreateParams = MakePlayerScoreboardParams(SEASON_SCOREBOARD_TOP_SIZE, _endTime, sim->Now());
    update.GroupCreateParams = {.TopSize = SEASON_SCOREBOARD_TOP_SIZE, .TieResolveType = "gap"};
    return update;
}

void LeagueEventSeason::IncrementScore(int64_t amount) {
    const Ref<MetaSimulation> sim = MetaSim();
    if (!sim->Guild()->PlayerIsMember()) return;
    if (!sim->Guild()->LeagueSeasons.Contains(_seasonId)) sim->Guild()->LeagueSeasons[_seasonId].Score = amount;
    PublishGlobal(sim->EventDispatcher(), MakeScoreboardUpdate(amount));
}

// Events.

void LeagueEvent::Describe(DescriptionOf<LeagueEvent>& type) {
    using Self = LeagueEvent;
    type.Base<SimObject>().Implements<ISimTimerCallbackHandler>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _protoRef, _eventId, _seasonId, _eventIndex, _groupSize, _startTime, _endTime,
            _cooldownDuration, RewardsGranted, IsActive, SeenStart, _seenEnd, MaxClaimedThresholdRewardIndex,
            _eventEndTimer)
    QZ_EACH(QZ_PROPERTY, EventId, SeasonId, GroupSize, InCooldown, IsPlayed, IsValid, NextAvailableThresholdRewardIndex,
            Proto, Season, EventIndex, StartTime, EndTime, TimeRemaining, CooldownTimeRemaining, PostCooldownTime,
            EventScoreboardName)
    QZ_EACH(QZ_METHOD, CanClaimScoreThresholdReward)
    type.Field("CooldownDuration", &Self::_cooldownDuration);
    type.Property("SeenEnd", &Self::HasSeenEnd);
    type.Method("WouldBePromoted", &Self::Promotes, {"rank", "groupSize"});
    type.Method("WouldBeDemoted", &Self::Demotes, {"rank", "groupSize"});
}

LeagueEvent::LeagueEvent(const Ref<ProtoLeagueEvent>& proto, Run run)
    : _protoRef(proto), _eventId(std::move(run.EventId)), _seasonId(std::move(run.SeasonId)),
      _eventIndex(run.EventIndex), _groupSize(run.GroupSize), _startTime(run.Start), _endTime(run.End),
      _cooldownDuration(run.Cooldown) {}

Ref<ProtoLeagueEvent> LeagueEvent::Proto() const { return Current(_protoRef); }
Ref<LeagueEventSeason> LeagueEvent::Season() const {
    const Ref<LeagueEventSeason>* season = MetaSim()->Leagues()->Seasons().Find(_seasonId);
    return season ? *season : nullptr;
}
bool LeagueEvent::IsValid() const {
    const Ref<MetaSimulation> sim = MetaSim();
    const Ref<ScheduledEvent>* event = sim ? sim->EventScheduler()->Events().Find(_eventId) : nullptr;
    return event && (*event)->IsActive();
}

TimeSpan LeagueEvent::TimeRemaining() const { return _endTime.ToDateTime() - Sim()->Now().ToDateTime(); }
TimeSpan LeagueEvent::CooldownTimeRemaining() const {
    return PostCooldownTime().ToDateTime() - Sim()->Now().ToDateTime();
}
bool LeagueEvent::InCooldown() const {
    const SimTime now = Sim()->Now();
    return now >= _endTime && now < PostCooldownTime();
}
bool LeagueEvent::IsPlayed() const { return IsActive && Sim()->Now() < _endTime; }
bool LeagueEvent::IsClubTakingPart() const {
    const Ref<Guild> club = MetaSim()->Guild();
    const Guild::LeagueEventData* standing = club->LeagueEvents.Find(_eventId);
    return club->PlayerIsMember() && standing && !standing->BucketId.empty();
}

// Returns a third of the group size, rounded to the nearest integer, but at least 1.
static int32_t CountRanksThatMove(int32_t groupSize) {
    return std::max(1, FixedPointNumber::FloorToInt(FixedPointNumber(groupSize) / 3 + FixedPointNumber(1) / 2));
}
bool LeagueEvent::WouldBePromoted(int32_t rank, int32_t groupSize) { return rank <= CountRanksThatMove(groupSize); }
bool LeagueEvent::WouldBeDemoted(int32_t rank, int32_t groupSize) {
    return groupSize > 3 && rank > 3 && rank >= groupSize - CountRanksThatMove(groupSize) + 1;
}

int32_t LeagueEvent::NextAvailableThresholdRewardIndex() const {
    const Ref<ProtoLeagueEvent> proto = Proto();
    const int32_t next = MaxClaimedThresholdRewardIndex + 1;
    return proto && next < std::ssize(proto->ScoreThresholdRewards) ? next : -1;
}
bool LeagueEvent::CanClaimScoreThresholdReward(int64_t withScore) const {
    const int32_t next = NextAvailableThresholdRewardIndex();
    return next >= 0 && withScore >= Proto()->ScoreThresholdRewards[static_cast<size_t>(next)]->Score;
}
LeagueEvent::Progress LeagueEvent::GetNextThresholdRewardProgress() const {
    const int32_t next = NextAvailableThresholdRewardIndex();
    if (next < 0) return {};
    const auto scoreAt = [&, proto = Proto()](int32_t index) {
        return proto->ScoreThresholdRewards[static_cast<size_t>(index)]->Score;
    };
    return {true, next > 0 ? scoreAt(next - 1) : 0, scoreAt(next)};
}

// The score.

RequestScoreboardUpdate LeagueEvent::MakeScoreboardUpdate(const std::string& groupBucket, int64_t delta) const {
    const Ref<MetaSimulation> sim = MetaSim();
    RequestScoreboardUpdate update = MakePlayerUpdate(*sim, EventScoreboardName(), delta);
    update.GroupBucket = groupBucket;
    update.CreateParams = MakePlayerScoreboardParams(MY_CLUB_SCOREBOARD_TOP_SIZE, PostCooldownTime(), sim->Now());
    update.GroupCreateParams = {.TopSize = _groupSize, .TieResolveType = "gap"};
    return update;
}

void LeagueEvent::IncrementScore(int64_t amount) {
    if (!IsClubTakingPart()) return;
    const Ref<MetaSimulation> sim = MetaSim();
    Guild::LeagueEventData& standing = sim->Guild()->LeagueEvents.At(_eventId);
    standing.MyContribution += amount;
    PublishGlobal(sim->EventDispatcher(), MakeScoreboardUpdate(standing.BucketId, amount));
    if (const Ref<LeagueEventSeason> season = Season()) season->IncrementScore(amount);
}

void LeagueEvent::Listen(SimSubscriber& events) {
    using DCC::Shared::DCCUpdateLocalEvent; // a content patch may change which loot counts toward the score
    events.SubscribeGlobal(EventDispatcher(),
                           {this, [](LeagueEvent& self, const DCCUpdateLocalEvent&) { self.Resubscribe(); }});
    const Ref<ProtoLeagueEvent> proto = Proto();
    if (proto && proto->ScoreLootProto && proto->Type == ProtoLeagueEvent::ScoreType::AutoFromLoot)
        events.SubscribeGlobal(EventDispatcher(), {this, &LeagueEvent::OnRoundRewarded});
}

void LeagueEvent::OnRoundRewarded(const Commands::RewardsReportGenerated& report) {
    if (!IsPlayed() || !MetaSim()->Guild()->PlayerIsMember()) return;
    int64_t score = 0;
    for (const GeneratedLoot& loot : report.AllZidorLoot)
        if (loot.Type == LootType::Resource && loot.Proto == Proto()->ScoreLootProto) score += loot.WholeAmount();
    if (score > 0) IncrementScore(score);
}

// The end of the event.

void LeagueEvent::RemoveTimer(const Ref<Simulation>& sim) {
    if (_eventEndTimer) sim->RemoveTimer(*std::exchange(_eventEndTimer, std::nullopt));
}

void LeagueEvent::MarkEndAsSeen() {
    _seenEnd = true;
    RemoveTimer(Sim());
}

void LeagueEvent::OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) {
    MetaSimObject::OnSimChanged(oldSim, newSim);
    if (oldSim) RemoveTimer(oldSim);
    if (newSim && !_seenEnd) _eventEndTimer = newSim->ScheduleTimer(_endTime, RefTo(this));
}

void LeagueEvent::OnDueTimer(const SimTimerID&, const AdvanceTarget&) {
    _eventEndTimer.reset();
    Publish(LeagueEventEndedEvent{RefTo(this)});
}

} // namespace Brackwen::Sim::Meta
