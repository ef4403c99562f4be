#pragma once
// The base class for effects that a live event has on the player's simulation when the event starts, ends, or doesn't
// take place.
//
//     class GiveChipsEffect final : public ProtoScheduledEventEffect {
//     public:
//         static void Describe(DescriptionOf<GiveChipsEffect>& type);
//         Task<> Execute(IContext& context) override;
//
//     "on_activated_effects": [{"type": "GiveChips", "amount": "Event.Values.Numbers['chips'].ToInt()"}]
//
// To add an effect, add its "type" and class to the list in ProtoScheduledEventEffect.cpp. The class's Describe() must
// name the base class, as in ABTestingEffects.cpp.
#include "content/ProtoObject.h"
#include "game/MetaSimContext.h"
#include "runtime/tasks/Task.h"
#include "runtime/time/DateTime.h"

namespace Brackwen::Sim::Meta {
class ScheduledEvent;
}

namespace Brackwen::Sim::Proto {

// The context of effects: the live event, and the simulation of the player whom it affects.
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
void RegisterScheduledEventEffects(); // needed because compiled content refers to the classes by name

} // namespace Brackwen::Sim::Proto
