#pragma once
// The representation of a league event and of its season in the player's simulation. Live events start and end both
// (LeagueEffects.h); the client's commands do the rest (LeagueCommands.h).
//
//     for (const auto& [id, event] : sim->Leagues()->Events()) ShowTime(event->TimeRemaining());
//     event->WouldBePromoted(standing.Rank, standing.GroupSize)
//
// The server stores the scores. Guild::LeagueEvents and Guild::LeagueSeasons contain the club's last known rank.
#include "game/MetaSimObject.h"
#include "game/shared/BackendRequests.h"

namespace Brackwen::Sim::Proto {
class ProtoLeagueEvent;
class ProtoLeagueEventSeason;
} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

namespace Commands {
struct RewardsReportGenerated;
}

struct LeagueSeasonRun {
    std::string SeasonId;
    int32_t EventCount = 0;
    SimTime Start, End;
};

class LeagueEventSeason final : public MetaSimObject {
public:
    using Run = LeagueSeasonRun;
    static constexpr int32_t SEASON_SCOREBOARD_TOP_SIZE = 50;

    explicit LeagueEventSeason(const Ref<ProtoLeagueEventSeason>& proto = {}, Run run = {});
    static void Describe(DescriptionOf<LeagueEventSeason>& type);

    Ref<ProtoLeagueEventSeason> Proto() const; // null if a patch removed it
    const std::string& SeasonId() const noexcept { return _seasonId; }
    int32_t EventCount() const noexcept { return _eventCount; }
    SimTime StartTime() const noexcept { return _startTime; }
    SimTime EndTime() const noexcept { return _endTime; }
    bool IsPastStartTime() const { return Sim()->Now() >= _startTime; }
    bool IsPastEndTime() const { return Sim()->Now() >= _endTime; }
    std::string SeasonScoreboardName() const { return "season_" + _seasonId; }
    bool IsScoreboardDeleted() const;

    void IncrementScore(int64_t amount);
    RequestScoreboardUpdate MakeScoreboardUpdate(int64_t delta) const;

    bool IsActive = true; // false once the live event has ended

private:
    ProtoRef<ProtoLeagueEventSeason> _protoRef;
    std::string _seasonId;
    int32_t _eventCount = 0;
    SimTime _startTime, _endTime;
};

struct LeagueEventRun {
    std::string EventId, SeasonId;
    int32_t EventIndex = 0, GroupSize = 0;
    SimTime Start, End;
    TimeSpan Cooldown; // the time between the end of play and the end of the live event
};

class LeagueEvent final : public MetaSimObject, public ISimTimerCallbackHandler {
public:
    using Run = LeagueEventRun;
    static constexpr int32_t MY_CLUB_SCOREBOARD_TOP_SIZE = 25;

    explicit LeagueEvent(const Ref<ProtoLeagueEvent>& proto = {}, Run run = {});
    static void Describe(DescriptionOf<LeagueEvent>& type);

    Ref<ProtoLeagueEvent> Proto() const;                             // null if a patch removed it
    const std::string& EventId() const noexcept { return _eventId; } // the live event's id
    const std::string& SeasonId() const noexcept { return _seasonId; }
    int32_t EventIndex() const noexcept { return _eventIndex; } // the event's index in its season
    int32_t GroupSize() const noexcept { return _groupSize; }   // the number of clubs that compete with each other
    Ref<LeagueEventSeason> Season() const;                      // may be null
    std::string EventScoreboardName() const { return _seasonId + "_" + _eventId; }
    bool IsValid() const; // whether the live event is active

    SimTime StartTime() const noexcept { return _startTime; }
    SimTime EndTime() const noexcept { return _endTime; } // the end of play; the cooldown follows
    SimTime PostCooldownTime() const { return _endTime + SimTimeSpan(_cooldownDuration); }
    TimeSpan TimeRemaining() const;
    TimeSpan CooldownTimeRemaining() const;
    bool InCooldown() const;
    bool IsPlayed() const;         // whether clubs can still score points; false once the cooldown has begun
    bool IsClubTakingPart() const; // whether the player's club has opponents, so that its points count

    // The ranks that are promoted or demoted depend on the group size. In groups of up to three clubs, none is demoted.
    static bool WouldBePromoted(int32_t rank, int32_t groupSize);
    static bool WouldBeDemoted(int32_t rank, int32_t groupSize);

    // Returns the index of the next unclaimed reward for the club's score, or -1 if the player has claimed all of them.
    int32_t NextAvailableThresholdRewardIndex() const;
    bool CanClaimScoreThresholdReward(int64_t withScore) const;
    struct Progress {
        bool HasNext = false;
        int64_t Min = 0, Max = 1;
    };
    Progress GetNextThresholdRewardProgress() const; // for the progress bar

    void IncrementScore(int64_t amount); // adds points that the player has earned for the club
    RequestScoreboardUpdate MakeScoreboardUpdate(const std::string& groupBucket, int64_t delta) const;

    bool HasSeenEnd() const noexcept { return _seenEnd; }
    void MarkEndAsSeen();
    void OnDueTimer(const SimTimerID& dueTimer, const AdvanceTarget& target) override;

    bool IsActive = true; // false once the live event has ended
    bool SeenStart = false;
    bool RewardsGranted = false; // true once the end has been handled, even if there were no rewards
    int32_t MaxClaimedThresholdRewardIndex = -1;

protected:
    void Listen(SimSubscriber& events) override;
    void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override;

private:
    // Non-static wrappers for expressions in the content.
    bool Promotes(int32_t rank, int32_t groupSize) const { return WouldBePromoted(rank, groupSize); }
    bool Demotes(int32_t rank, int32_t groupSize) const { return WouldBeDemoted(rank, groupSize); }

    void OnRoundRewarded(const Commands::RewardsReportGenerated& report);
    void RemoveTimer(const Ref<Simulation>& sim);

    ProtoRef<ProtoLeagueEvent> _protoRef;
    std::string _eventId, _seasonId;
    int32_t _eventIndex = 0, _groupSize = 0;
    SimTime _startTime, _endTime;
    TimeSpan _cooldownDuration;
    bool _seenEnd = false;
    std::optional<SimTimerID> _eventEndTimer;
};

struct LeagueEventEndedEvent { // published at the end of play, when the cooldown begins
    Ref<Meta::LeagueEvent> LeagueEvent;
    static void Describe(DescriptionOf<LeagueEventEndedEvent>& type);
};

} // namespace Brackwen::Sim::Meta
