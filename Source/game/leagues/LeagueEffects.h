#pragma once
// Effects with which live events start and end league events and league seasons.
//
//     {"type": "StartLeagueEvent", "proto": "league_events.weekend_cup", "season_id": "'spring'", "group_size": 10,
//      "event_index": 0, "cooldown_hrs": 12}
#include "content/ProtoRef.h"
#include "core/numbers/FixedPointNumber.h"
#include "expressions/CompiledExpression.h"
#include "game/effects/ProtoScheduledEventEffect.h"

namespace Brackwen::Sim::Proto {

class ProtoLeagueEvent;
class ProtoLeagueEventSeason;

class StartLeagueEventEffect final : public ProtoScheduledEventEffect {
public:
    static void Describe(DescriptionOf<StartLeagueEventEffect>& type);
    Task<> Execute(IContext& context) override;

private:
    ProtoRef<ProtoLeagueEvent> _proto;
    Ref<Express::CompiledExpression<IContext, std::string>> _seasonIdExp;
    Ref<Express::CompiledExpression<IContext, int32_t>> _groupSizeExp, _eventIndexExp;
    Ref<Express::CompiledExpression<IContext, FixedPointNumber>> _cooldownExp; // in hours; null if there is no cooldown
};
class EndLeagueEventEffect final : public ProtoScheduledEventEffect {
public:
    static void Describe(DescriptionOf<EndLeagueEventEffect>& type);
    Task<> Execute(IContext& context) override;
};
class SkipLeagueEventEffect final : public ProtoScheduledEventEffect {
public:
    static void Describe(DescriptionOf<SkipLeagueEventEffect>& type);
    Task<> Execute(IContext& context) override;

private:
    Ref<Express::CompiledExpression<IContext, std::string>> _seasonIdExp;
};

class StartLeagueEventSeasonEffect final : public ProtoScheduledEventEffect {
public:
    static void Describe(DescriptionOf<StartLeagueEventSeasonEffect>& type);
    Task<> Execute(IContext& context) override;

private:
    ProtoRef<ProtoLeagueEventSeason> _proto;
    Ref<Express::CompiledExpression<IContext, std::string>> _seasonIdExp;
    Ref<Express::CompiledExpression<IContext, int32_t>> _eventCountExp;
};
class EndLeagueEventSeasonEffect final : public ProtoScheduledEventEffect {
public:
    static void Describe(DescriptionOf<EndLeagueEventSeasonEffect>& type);
    Task<> Execute(IContext& context) override;

private:
    Ref<Express::CompiledExpression<IContext, std::string>> _seasonIdExp;
};

} // namespace Brackwen::Sim::Proto
