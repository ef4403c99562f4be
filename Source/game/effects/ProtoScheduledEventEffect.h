#pragma once
// An effect of a live event on the player's simulation, at the moment when the event starts, ends, or doesn't take
// place.
//
//     class GiveChipsEffect final : public ProtoScheduledEventEffect {
//     public:
//         static void Describe(DescriptionOf<GiveChipsEffect>& type);
//         Task<> Execute(IContext& context) override;
//
//     "on_activated_effects": [{"type": "GiveChips", "amount": "Event.Values.Numbers['chips'].ToInt()"}]
//
// To add an effect, add a row to ProtoScheduledEventEffect.cpp, with the "type" that content writes. There is no other
// list. Describe() has to name the base class, as in ABTestingEffects.cpp.
#include "content/ProtoObject.h"
#include "game/MetaSimContext.h"
#include "runtime/tasks/Task.h"
#include "runtime/time/DateTime.h"

namespace Brackwen::Sim::Meta {
class ScheduledEvent;
}

namespace Brackwen::Sim::Proto {

// The live event, and the player whom it affects.
class ScheduledEventContext final : public MetaSimContext {
public:
    explicit ScheduledEventContext(Ref<MetaSimulation> sim = {}, const Ref<ScheduledEvent>& event = {});
    ~ScheduledEventContext() override;
    static void Describe(DescriptionOf<ScheduledEventContext>& type);

    const Ref<ScheduledEvent> Event;
    const std::string EventId;
    const DateTime EndTime;
};

class ProtoScheduledEventEffect : public ProtoComponent {
public:
    using IContext = ScheduledEventContext;

    static void Describe(DescriptionOf<ProtoScheduledEventEffect>& type);

    virtual Task<> Execute(IContext& context) = 0;
};
void RegisterScheduledEventEffects(); // by name, because compiled content names them

} // namespace Brackwen::Sim::Proto
