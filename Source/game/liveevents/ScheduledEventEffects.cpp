#include "game/liveevents/ScheduledEventEffects.h"

#include "content/ProtoParsingServices.h"
#include "game/MetaSimulation.h"
#include "game/adventures/AdventureManager.h"
#include "game/clubbingo/ClubZidorOperation.h"
#include "game/clubs/Guild.h"
#include "game/liveevents/EventResourceLists.h"
#include "game/liveevents/ScheduledEvent.h"
#include "game/loot/EventLootTables.h"
#include "game/loot/LootEvents.h"
#include "game/player/Player.h"
#include "game/resources/ResourceInventory.h"
#include "game/zidor/content/ZidorAwards.h"
#include "runtime/tasks/TaskCompletionSource.h"

namespace Brackwen::Sim::Meta {

QZ_RECORD(ClubZidorResetGameEvent)

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Proto {

#define EFFECT(TYPE, ...) QZ_CONTENT_PART(TYPE, b.Base<ProtoScheduledEventEffect>() __VA_OPT__(, __VA_ARGS__))

EFFECT(StartAdventureEffect, QZ_KEY(_adventureProtoRef, "adventure_proto").Required(),
       QZ_KEY(_startTimeExp, "start_time_exp"), QZ_KEY(_endTimeExp, "end_time_exp"),
       QZ_KEY(_durationExp, "duration_exp"))

void StartAdventureEffect::Validate(IValidationServices& services) {
    ProtoScheduledEventEffect::Validate(services);
    if (_endTimeExp && _durationExp)
        services.RecordError("StartAdventure scheduled event effect must define either a 'end_time_exp' or a "
                             "'duration_exp', but not both.");
}

Task<> StartAdventureEffect::Execute(IContext& context) {
    const Ref<MetaSimulation> sim = context.Sim();
    const Ref<ProtoAdventure> adventure = TryResolve(sim, _adventureProtoRef).Proto();
    const Ref<Adventures::Adventure> known = sim->AdventureManager()->GetCurrentAdventure(adventure);
    if (known && known->IsPersistent()) return CompletedTask(); // a second copy would count stars twice
    if (!_endTimeExp && !_durationExp) {
        sim->AdventureManager()->AddPersistentAdventure(adventure);
        return CompletedTask();
    }
    const SimTime start = _startTimeExp ? _startTimeExp->Evaluate(&context) : sim->Now();
    const SimTime end =
        _endTimeExp ? _endTimeExp->Evaluate(&context) : start + SimTimeSpan(_durationExp->Evaluate(&context));
    sim->AdventureManager()->AddScheduledAdventure(adventure, start, end);
    return CompletedTask();
}

EFFECT(AddZidorLootTableEffect, QZ_KEY(_eventLootTable, "event_loot_table")
                                    .Required("AddZidorLootTableEffect must specify an event loot table to add."))
Task<> AddZidorLootTableEffect::Execute(IContext& context) {
    context.Sim()->EventLootTables.Add(context.Event, _eventLootTable);
    return CompletedTask();
}
EFFECT(RemoveZidorLootTablesEffect)
Task<> RemoveZidorLootTablesEffect::Execute(IContext& context) {
    context.Sim()->EventLootTables.Remove(context.Event);
    return CompletedTask();
}

EFFECT(AddZidorRoomRoundel,
       QZ_KEY(_zidorRoundel, "roundel_data").Required("AddZidorRoomRoundel must specify an event roundel to add."))
Task<> AddZidorRoomRoundel::Execute(IContext& context) {
    context.Sim()->ZidorRoundels.Add(context.Event, _zidorRoundel);
    return CompletedTask();
}
EFFECT(RemoveZidorRoundelsEffect)
Task<> RemoveZidorRoundelsEffect::Execute(IContext& context) {
    context.Sim()->ZidorRoundels.Remove(context.Event);
    return CompletedTask();
}

EFFECT(SetEventResourceAmountEffect, QZ_KEY(_resource, "proto").Required(), QZ_KEY(_amount, "amount").Required(),
       b.Field("_whitelist", &SetEventResourceAmountEffect::_whitelist).Mark(Serialization::SerializedField()))

void SetEventResourceAmountEffect::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoScheduledEventEffect::InitFromJsonNode(services, json);
    _whitelist = services.MakeReference<ProtoEventResourceList>("event_resources");
}

void SetEventResourceAmountEffect::Validate(IValidationServices& services) {
    ProtoScheduledEventEffect::Validate(services);
    services.RequireReference(_whitelist);
    if (_whitelist && !_whitelist->IsEventResource(_resource))
        services.RecordError("SetEventResourceAmountEffect resource is not an event resource. Cannot set amount.");
}

Task<> SetEventResourceAmountEffect::Execute(IContext& context) {
    const Ref<MetaSimulation> sim = context.Sim();
    const Ref<Resource> resource = sim->Resources()->At(_resource.ProtoID());
    const int32_t previous = resource->StackCount();
    resource->SetStackCount(_amount->Evaluate(&context));
    sim->Publish(ResourceGrantedEvent{.Proto = _resource,
                                      .Amount = resource->StackCount() - previous,
                                      .Balance = resource->StackCount(),
                                      .IsSendAnalytic = false});
    return CompletedTask();
}

EFFECT(StartClubZidorWeekEventEffect)
Task<> StartClubZidorWeekEventEffect::Execute(IContext& context) {
    context.Sim()->ClubZidorScheduledResetTime = context.EndTime;
    return CompletedTask();
}
EFFECT(ClubZidorResetEventEffect)
Task<> ClubZidorResetEventEffect::Execute(IContext& context) {
    const Ref<MetaSimulation> sim = context.Sim();
    PublishGlobal(sim->EventDispatcher(), ClubZidorResetGameEvent());
    // If the calendar ends the week early, this effect also runs for every member who returns to the game. Only the
    // planned end may begin a new week, because the new week replaces the results of the previous one.
    if (!context.Event->IsPastEnd() || !sim->Guild()->PlayerIsMember()) return CompletedTask();
    const auto reset = New<Commands::ClubZidorUpdateSharedDataOpCmd>(sim->Player()->QzID());
    reset->IsReset = true;
    reset->ThisWeekEndTime = TextOf(context.EndTime);
    PublishGlobal(sim->EventDispatcher(), RequestSharedValueOp{reset});
    return CompletedTask();
}

} // namespace Brackwen::Sim::Proto
