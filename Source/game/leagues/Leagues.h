#pragma once
// The events and seasons of the clubs' league that the player knows. When one is over, his club's place brings him a
// mail with its rewards.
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

    // Empty if its end has passed. One that runs already under that id is the result.
    Ref<LeagueEvent> StartLeagueEvent(const EventProto& proto, LeagueEvent::Run run);
    void DeactivateLeagueEvent(const std::string& eventId); // the live event has ended
    void RemoveLeagueEvent(const Ref<LeagueEvent>& event);
    void GrantLeagueEventRewards(LeagueEvent& event);

    // Empty without an id, and if there is one with that id.
    Ref<LeagueEventSeason> StartLeagueEventSeason(const SeasonProto& proto, LeagueEventSeason::Run run);
    void DeactivateLeagueEventSeason(const std::string& seasonId);
    void ForgetEndedSeasons(); // of a club that the player leaves: the next one has played without him
    void EndAndRemoveLeagueEventSeason(const Ref<LeagueEventSeason>& season); // with its rewards
    void RemoveSeason(const Ref<LeagueEventSeason>& season);

    void DEBUG_SendFakeLeagueEventMessages(); // to look at the mails

private:
    void SendMail(const LeagueEvent& event, const Guild::LeagueEventData& standing);
    void SendMail(const LeagueEventSeason& season, const Guild::LeagueSeasonData& standing);

    Dictionary<std::string, Ref<LeagueEvent>> _leagueEvents;
    Dictionary<std::string, Ref<LeagueEventSeason>> _leagueEventSeasons;
};

} // namespace Brackwen::Sim::Meta
