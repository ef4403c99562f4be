#pragma once
// The events and seasons of the clubs' league that the player knows of. When one is over, the player gets a mail with
// the rewards for the club's rank.
//
//     sim->Leagues()->StartLeagueEvent(proto, {.EventId = "cup_7", .SeasonId = "spring", .GroupSize = 10, …});
//     sim->Leagues()->GrantLeagueEventRewards(*event);
#include "game/clubs/Guild.h"
#include "game/leagues/LeagueEvent.h"

namespace Brackwen::Sim::Meta {

class Leagues final : public MetaSimObject {
public:
    using EventProto = Ref<ProtoLeagueEvent>;
    using SeasonProto = Ref<ProtoLeagueEventSeason>;

    static void Describe(DescriptionOf<Leagues>& type);

    const Dictionary<std::string, Ref<LeagueEvent>>& Events() const noexcept { return _leagueEvents; } // by their ids
    const Dictionary<std::string, Ref<LeagueEventSeason>>& Seasons() const noexcept { return _leagueEventSeasons; }

    // Returns the existing event if there is one with that id, or null if the end has already passed.
    Ref<LeagueEvent> StartLeagueEvent(const EventProto& proto, LeagueEvent::Run run);
    void DeactivateLeagueEvent(const std::string& eventId); // the live event has ended
    void RemoveLeagueEvent(const Ref<LeagueEvent>& event);
    void GrantLeagueEventRewards(LeagueEvent& event);
    void ClaimThresholdRewards(); // for Guild::Leave: the player's next club may never reach this one's score

    // Null if the id is empty, or if there is already a season with that id.
    Ref<LeagueEventSeason> StartLeagueEventSeason(const SeasonProto& proto, LeagueEventSeason::Run run);
    void DeactivateLeagueEventSeason(const std::string& seasonId);
    void ForgetEndedSeasons(); // for a player who leaves the club: the next club's rank mustn't bring rewards
    void EndAndRemoveLeagueEventSeason(const Ref<LeagueEventSeason>& season); // sends its rewards first
    void RemoveSeason(const Ref<LeagueEventSeason>& season);

    void DEBUG_SendFakeLeagueEventMessages(); // to look at the mails

private:
    void SendMail(LeagueEvent& event, const Guild::LeagueEventData& standing);
    void SendMail(const LeagueEventSeason& season, const Guild::LeagueSeasonData& standing);

    Dictionary<std::string, Ref<LeagueEvent>> _leagueEvents;
    Dictionary<std::string, Ref<LeagueEventSeason>> _leagueEventSeasons;
};

} // namespace Brackwen::Sim::Meta
