#include "game/leagues/LeagueEffects.h"

#include "content/ProtoDescription.h"
#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"
#include "game/leagues/Leagues.h"
#include "game/leagues/ProtoLeagueEvent.h"
#include "game/liveevents/ScheduledEvent.h"
#include "runtime/tasks/TaskCompletionSource.h"

namespace Brackwen::Sim::Proto {

#define EFFECT(TYPE, ...) QZ_CONTENT_PART(TYPE, b.Base<ProtoScheduledEventEffect>() __VA_OPT__(, __VA_ARGS__))

EFFECT(StartLeagueEventEffect,
       QZ_KEY(_proto, "proto").Required("StartLeagueEventEffect must specify a ProtoLeagueEvent."),
       QZ_KEY(_seasonIdExp, "season_id").Required("StartLeagueEventEffect must specify a Season ID."),
       QZ_KEY(_groupSizeExp, "group_size").Required("StartLeagueEventEffect must specify a scoreboard size."),
       QZ_KEY(_cooldownExp, "cooldown_hrs"), QZ_KEY(_eventIndexExp, "event_index").Required())

Task<> StartLeagueEventEffect::Execute(IContext& context) {
    const ScheduledEvent& event = *context.Event;
    const SimTimeSpan length = event.EndTime() - event.StartTime();
    const FixedPointNumber hours = _cooldownExp ? _cooldownExp->Evaluate(&context) : FixedPointNumber::Zero;
    TimeSpan cooldown{(hours * 3600).ToLong() * TimeSpan::cTicksPerSecond};
    if (SimTimeSpan(cooldown) >= length) {
        QzLogger::LogWarning("StartLeagueEventEffect",
                             "Cooldown duration of {0} is longer than event duration of {1}, ignoring cooldown.",
                             cooldown, length);
        cooldown = {};
    }
    context.Sim()->Leagues()->StartLeagueEvent(TryResolve(context.Sim(), _proto).Proto(),
                                               {.EventId = event.EventId(),
                                                .SeasonId = _seasonIdExp->Evaluate(&context),
                                                .EventIndex = _eventIndexExp->Evaluate(&context),
                                                .GroupSize = _groupSizeExp->Evaluate(&context),
                                                .Start = event.StartTime(),
                                                .End = event.EndTime() - SimTimeSpan(cooldown),
                                                .Cooldown = cooldown});
    return CompletedTask();
}

EFFECT(EndLeagueEventEffect)
Task<> EndLeagueEventEffect::Execute(IContext& context) {
    context.Sim()->Leagues()->DeactivateLeagueEvent(context.EventId);
    return CompletedTask();
}

EFFECT(SkipLeagueEventEffect,
       QZ_KEY(_seasonIdExp, "season_id").Required("SkipLeagueEventEffect must specify a Season ID."))
Task<> SkipLeagueEventEffect::Execute(IContext& context) {
    QzLogger::Log(MetaSimulation::cLogChannel, Utils::LoggingLevel::Debug,
                  "League event with season ID {0} was skipped.", _seasonIdExp->Evaluate(&context));
    return CompletedTask();
}

EFFECT(StartLeagueEventSeasonEffect,
       QZ_KEY(_proto, "proto").Required("StartLeagueEventSeasonEffect must specify a ProtoLeagueEventSeason."),
       QZ_KEY(_seasonIdExp, "season_id").Required("StartLeagueEventSeasonEffect must specify a Season ID."),
       QZ_KEY(_eventCountExp, "event_count").Required("StartLeagueEventSeasonEffect must specify an Event Count."))
Task<> StartLeagueEventSeasonEffect::Execute(IContext& context) {
    context.Sim()->Leagues()->StartLeagueEventSeason(TryResolve(context.Sim(), _proto).Proto(),
                                                     {_seasonIdExp->Evaluate(&context),
                                                      _eventCountExp->Evaluate(&context), context.Event->StartTime(),
                                                      context.Event->EndTime()});
    return CompletedTask();
}

EFFECT(EndLeagueEventSeasonEffect,
       QZ_KEY(_seasonIdExp, "season_id").Required("EndLeagueEventSeasonEffect must specify a Season ID."))
Task<> EndLeagueEventSeasonEffect::Execute(IContext& context) {
    context.Sim()->Leagues()->DeactivateLeagueEventSeason(_seasonIdExp->Evaluate(&context));
    return CompletedTask();
}

} // namespace Brackwen::Sim::Proto
