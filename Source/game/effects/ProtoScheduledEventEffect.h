#pragma once
// What a live event does to the player's simulation when it starts, changes or ends.
//
//     class GiveChipsEffect final : public ProtoScheduledEventEffect {
//     public:
//         static void Describe(DescriptionOf<GiveChipsEffect>& type);      // b.Base<ProtoScheduledEventEffect>()
//         Task<> Execute(IContext& context) override;
#include "content/ProtoObject.h"
#include "game/MetaSimContext.h"
#include "runtime/tasks/Task.h"
#include "runtime/time/DateTime.h"

namespace Brackwen::Sim::Proto {

// The live event, and the player whom it happens to.
class ScheduledEventContext final : public MetaSimContext {
public:
    explicit ScheduledEventContext(Ref<MetaSimulation> sim = {}, std::string eventID = {}, DateTime endTime = {})
        : MetaSimContext(std::move(sim)), EventId(std::move(eventID)), EndTime(endTime) {}
    static void Describe(DescriptionOf<ScheduledEventContext>& type);

    const std::string EventId;
    const DateTime EndTime;
};

class ProtoScheduledEventEffect : public ProtoComponent {
public:
    using IContext = ScheduledEventContext;

    static void Describe(DescriptionOf<ProtoScheduledEventEffect>& type);

    virtual Task<> Execute(IContext& context) = 0;
};

} // namespace Brackwen::Sim::Proto
