#pragma once
// Effects with which live events start adventures, add loot to bingo rooms, and set resource amounts. Loot tables and
// roundels belong to the event that added them, so the end of another event doesn't remove them.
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

// Starts an adventure. The adventure is permanent if it has neither an end time nor a duration.
class StartAdventureEffect final : public ProtoScheduledEventEffect {
public:
    static void Describe(DescriptionOf<StartAdventureEffect>& type);
    void Validate(IValidationServices& services) override;
    Task<> Execute(IContext& context) override;

private:
    ProtoRef<ProtoAdventure> _adventureProtoRef;
    Ref<Express::CompiledExpression<IContext, SimTime>> _startTimeExp, _endTimeExp; // the start defaults to now
    Ref<Express::CompiledExpression<IContext, TimeSpan>> _durationExp;              // an alternative to the end time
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

// Sets the amount of a resource that belongs to events (EventResourceLists.h).
class SetEventResourceAmountEffect final : public ProtoScheduledEventEffect {
public:
    static void Describe(DescriptionOf<SetEventResourceAmountEffect>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;
    Task<> Execute(IContext& context) override;
    int32_t ResourceID() const noexcept { return _resource.ProtoID(); }

private:
    ProtoRef<ProtoResource> _resource;
    Ref<Express::CompiledExpression<IContext, int32_t>> _amount;
    ProtoRef<ProtoEventResourceList> _whitelist; // always "event_resources"
};

// The following effects start and end a week of club bingo.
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

// Published when a week of club bingo is over.
struct ClubZidorResetGameEvent {
    static void Describe(DescriptionOf<ClubZidorResetGameEvent>& type);
};

} // namespace Brackwen::Sim::Meta
