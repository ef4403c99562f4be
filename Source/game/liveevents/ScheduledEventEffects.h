#pragma once
// Effects with which live events start adventures, add loot to bingo rooms, and set amounts of resources. Loot tables
// and roundels belong to the event that added them; the end of another event doesn't remove them.
//
//     {"type": "StartAdventure", "adventure_proto": "adventures.island", "duration_exp": "2d"}
//     {"type": "AddZidorLootTable", "event_loot_table": "event_loot_tables.double_xp"}
//     {"type": "SetEventResourceAmount", "proto": "resources.party_hats", "amount": 0}
#include "content/ProtoRef.h"
#include "expressions/CompiledExpression.h"
#include "game/effects/ProtoScheduledEventEffect.h"
#include "simulation/time/SimTime.h"

namespace Brackwen::Sim::Proto {

class ProtoAdventure;
class ProtoEventLootTable;
class ProtoEventResourceList;
class ProtoResource;
class ProtoZidorRoundel;

// Starts an adventure. Without an end time or a duration, the player keeps it.
class StartAdventureEffect final : public ProtoScheduledEventEffect {
public:
    static void Describe(DescriptionOf<StartAdventureEffect>& type);
    void Validate(IValidationServices& services) override;
    Task<> Execute(IContext& context) override;

private:
    ProtoRef<ProtoAdventure> _adventureProtoRef;
    Ref<Express::CompiledExpression<IContext, SimTime>> _startTimeExp, _endTimeExp; // without a start, it starts now
    Ref<Express::CompiledExpression<IContext, TimeSpan>> _durationExp;              // in place of an end
};

class AddZidorLootTableEffect final : public ProtoScheduledEventEffect {
public:
    static void Describe(DescriptionOf<AddZidorLootTableEffect>& type);
    Task<> Execute(IContext& context) override;

private:
    ProtoRef<ProtoEventLootTable> _eventLootTable;
};
class RemoveZidorLootTablesEffect final : public ProtoScheduledEventEffect {
public:
    static void Describe(DescriptionOf<RemoveZidorLootTablesEffect>& type);
    Task<> Execute(IContext& context) override;
};

class AddZidorRoomRoundel final : public ProtoScheduledEventEffect {
public:
    static void Describe(DescriptionOf<AddZidorRoomRoundel>& type);
    Task<> Execute(IContext& context) override;

private:
    ProtoRef<ProtoZidorRoundel> _zidorRoundel;
};
class RemoveZidorRoundelsEffect final : public ProtoScheduledEventEffect {
public:
    static void Describe(DescriptionOf<RemoveZidorRoundelsEffect>& type);
    Task<> Execute(IContext& context) override;
};

// Only for resources that belong to events (EventResourceLists.h).
class SetEventResourceAmountEffect final : public ProtoScheduledEventEffect {
public:
    static void Describe(DescriptionOf<SetEventResourceAmountEffect>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;
    Task<> Execute(IContext& context) override;

private:
    ProtoRef<ProtoResource> _resource;
    Ref<Express::CompiledExpression<IContext, int32_t>> _amount;
    ProtoRef<ProtoEventResourceList> _whitelist; // always "event_resources"
};

// These effects start and end a week of the clubs' bingo.
class StartClubZidorWeekEventEffect final : public ProtoScheduledEventEffect {
public:
    static void Describe(DescriptionOf<StartClubZidorWeekEventEffect>& type);
    Task<> Execute(IContext& context) override;
};
class ClubZidorResetEventEffect final : public ProtoScheduledEventEffect {
public:
    static void Describe(DescriptionOf<ClubZidorResetEventEffect>& type);
    Task<> Execute(IContext& context) override;
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

// A week of the clubs' bingo is over.
struct ClubZidorResetGameEvent {
    static void Describe(DescriptionOf<ClubZidorResetGameEvent>& type);
};

} // namespace Brackwen::Sim::Meta
