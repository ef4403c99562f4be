#include "game/leagues/LeagueReports.h"

#include "game/MetaSimulation.h"
#include "game/clubs/ProtoGuild.h"
#include "game/leagues/LeagueEvent.h"
#include "game/leagues/ProtoLeagueEvent.h"

namespace Brackwen::Sim::Meta {

QZ_SERIALIZED_RECORD(LeagueEventEndReport, Proto, Rank, Score, MyContribution, MyContributionPercent, League,
                     LeagueAtEnd, EndDate, ScoreboardName, BucketID)
QZ_SERIALIZED_RECORD(LeagueEventSeasonEndReport, Proto, Rank, Score, LeagueReached, EndDate, ScoreboardName)

template<class T> static std::string NameOf(const ProtoRef<T>& proto) {
    return proto ? std::string(proto->ProtoName()) : "(None)";
}

LeagueEventEndReport::LeagueEventEndReport(const MetaSimulation& sim, const LeagueEvent& event,
                                           const Guild::LeagueEventData& standing)
    : Proto(event.Proto()), Rank(standing.Rank), Score(standing.Score), MyContribution(standing.MyContribution),
      League(standing.LeagueIndex), LeagueAtEnd(sim.Guild()->Descriptor.LeagueIndex),
      EndDate(std::min(event.EndTime(), sim.Now()).ToDateTime()), ScoreboardName(event.EventScoreboardName()),
      BucketID(standing.BucketId) {
    if (Score >= 1) MyContributionPercent = FixedPointNumber(MyContribution) / Score;
}

std::string LeagueEventEndReport::ToString() const {
    return Format("LeagueEventEndReport\n  Proto: {0}\n  Rank: {1}\n  Score: {2}\n  MyContribution: {3}\n  League: {4}",
                  NameOf(Proto), Rank, Score, MyContribution, League) +
           Format("\n  LeagueAtEnd: {0}\n  MyContributionPercent: {1}\n  ScoreboardName: {2}\n  BucketID: {3}\n"
                  "  EndDate: {4}",
                  LeagueAtEnd, MyContributionPercent, ScoreboardName, BucketID, TextOf(EndDate, "d"));
}

LeagueEventSeasonEndReport::LeagueEventSeasonEndReport(const LeagueEventSeason& season,
                                                       const Guild::LeagueSeasonData& standing)
    : Proto(season.Proto()), Rank(standing.Rank), Score(standing.Score), LeagueReached(standing.LeagueReached),
      EndDate(season.EndTime().ToDateTime()), ScoreboardName(season.SeasonScoreboardName()) {}

std::string LeagueEventSeasonEndReport::ToString() const {
    return Format(
        "LeagueEventEndReport\n  Proto: {0}\n  Rank: {1}\n  Score: {2}\n  League Reached: {3}\n  EndDate: {4}",
        NameOf(Proto), Rank, Score, LeagueReached, TextOf(EndDate, "d"));
}

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Proto {

// Exposes a field of the report to expressions.
#define SEEN(NAME) type.Field(#NAME, static_cast<decltype(Self::NAME) Self::*>(&Self::NAME));

void LeagueEventContext::Describe(DescriptionOf<LeagueEventContext>& type) {
    using Self = LeagueEventContext;
    type.Base<MetaSimContext>();
    QZ_EACH(SEEN, Rank, Score, MyContribution, MyContributionPercent, League, LeagueAtEnd)
    type.Property("Proto", &Self::Event);
    type.Property("EndDateText", &Self::EndDateText);
    type.Property("LeagueAtEndName", &Self::LeagueAtEndName);
}
Ref<ProtoLeagueEvent> LeagueEventContext::Event() const { return TryResolve(Sim(), Proto).Proto(); }
std::string LeagueEventContext::EndDateText() const { return TextOf(EndDate, "d", *DateFormat); }
std::string LeagueEventContext::LeagueAtEndName() const {
    const Ref<ProtoLeague> league = Sim()->Guild()->Proto()->GetProtoLeague(LeagueAtEnd);
    return league ? TextOf(league->Name) : "";
}

void LeagueSeasonContext::Describe(DescriptionOf<LeagueSeasonContext>& type) {
    using Self = LeagueSeasonContext;
    type.Base<MetaSimContext>();
    QZ_EACH(SEEN, Rank, Score, LeagueReached)
    type.Property("Proto", &Self::Season);
    type.Property("EndDateText", &Self::EndDateText);
}
Ref<ProtoLeagueEventSeason> LeagueSeasonContext::Season() const { return TryResolve(Sim(), Proto).Proto(); }
std::string LeagueSeasonContext::EndDateText() const { return TextOf(EndDate, "d", *DateFormat); }

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Mail {

#define STORED(NAME)                                                                                                   \
    type.Field(#NAME, static_cast<decltype(Self::NAME) Self::*>(&Self::NAME)).Mark(Serialization::SerializedField());
#define MESSAGE(TYPE)                                                                                                  \
    void TYPE::Describe(DescriptionOf<TYPE>& type) {                                                                   \
        using Self = TYPE;                                                                                             \
        type.Base<MessageContent>().Mark(Serialization::SerializedType());                                             \
        type.Constructor<>();                                                                                          \
        QZ_EACH(STORED, _protoRef, _metaSimRef, _report)                                                               \
    }
MESSAGE(LeagueEventMessageContent)
MESSAGE(LeagueEventSeasonMessageContent)

} // namespace Brackwen::Sim::Mail
