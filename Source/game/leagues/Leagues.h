#pragma once
// The league events and seasons in the player's simulation. When an event or season is over, the player receives a mail
// with the rewards for the club's rank.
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

    const Dictionary<std::string, Ref<LeagueEvent>>& Events() const noexcept { return _leagueEvents; } // by event id
    const Dictionary<std::string, Ref<LeagueEventSeason>>& Seasons() const noexcept { return _leagueEventSeasons; }

    // Returns the existing event if the event id is already in use, or null if the end time has passed.
    Ref<LeagueEvent> StartLeagueEvent(const EventProto& proto, LeagueEvent::Run run);
    void DeactivateLeagueEvent(const std::string& eventId); // called when the live event ends
    void RemoveLeagueEvent(const Ref<LeagueEvent>& event);
    void GrantLeagueEventRewards(LeagueEvent& event);
    void ClaimThresholdRewards(); // call before the player leaves the club: grants unclaimed rewards for its scores

    // Returns null if the season id is empty or already in use.
    Ref<LeagueEventSeason> StartLeagueEventSeason(const SeasonProto& proto, LeagueEventSeason::Run run);
    void DeactivateLeagueEventSeason(const std::string& seasonId);
    void RemoveEndedSeasons(); // call when the player leaves the club, so that the next club's rank earns no rewards
    void EndAndRemoveLeagueEventSeason(const Ref<LeagueEventSeason>& season); // sends the mail with the rewards first
    void RemoveSeason(const Ref<LeagueEventSeason>& season);

    void DEBUG_SendFakeLeagueEventMessages(); // for testing how the mails look

private:
    void SendMail(LeagueEvent& event, const Guild::LeagueEventData& standing);
    void SendMail(const LeagueEventSeason& season, const Guild::LeagueSeasonData& standing);

    Dictionary<std::string, Ref<LeagueEvent>> _leagueEvents;
    Dictionary<std::string, Ref<LeagueEventSeason>> _leagueEventSeasons;
};

} // namespace Brackwen::Sim::Meta
