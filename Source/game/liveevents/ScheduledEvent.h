#pragma once
// A live event that the player takes part in. While it runs, he has the quests of its content; when it ends, those that
// he has done can still be claimed.
//
//     const auto party = sim->AddToSim(New<ScheduledEvent>(proto));         // whoever adds it also holds it
//     party->Activate();
//     "scheduled_events": {"party": {"quests": "quest_lists.party"}}
#include "game/MetaSimObject.h"

namespace Brackwen::Sim::Proto {
class ProtoScheduledEvent;
}

namespace Brackwen::Sim::Meta {

class ScheduledEvent final : public MetaSimObject {
public:
    explicit ScheduledEvent(const Ref<Proto::ProtoScheduledEvent>& proto = {});
    static void Describe(DescriptionOf<ScheduledEvent>& type);

    Ref<Proto::ProtoScheduledEvent> Proto() const; // empty after a patch took it away
    bool IsActive() const noexcept { return _isActive; }

    void Activate();
    void Deactivate();
    void StartQuests(); // also anew, where the slot has lost them

private:
    ProtoRef<Proto::ProtoScheduledEvent> _protoRef;
    bool _isActive = false;
};

// The event is the sender.
struct ScheduledEventStartedEvent {
    Ref<ScheduledEvent> Event;
    static void Describe(DescriptionOf<ScheduledEventStartedEvent>& type);
};
struct ScheduledEventEndedEvent {
    Ref<ScheduledEvent> Event;
    static void Describe(DescriptionOf<ScheduledEventEndedEvent>& type);
};

} // namespace Brackwen::Sim::Meta
