#pragma once
// Components that let a slot machine's art send events without code.
//
//     {"type": "DA2EventPush", "eventToPush": "CHANGE_STATE", "eventData": "OnSpin"}     // on a BaseButton's object
//     {"type": "BehaviourSendsEvent", "_enableEventObject": {"Name": "LampsOn", "Data": "3"}}
//     {"type": "DispatchEventOnDestroy", "_eventName": "CoinGone"}
//
// The data of these events is always a string.
#include "slots/controls/BaseButton.h"
#include "slots/events/EventSystem.h"

namespace ZodaDerira2 {

// Returns the event system of the slot machine that the component belongs to, or null if there is no such machine.
EventSystem* FindEventSystemOf(const Component& component);

class DA2EventPush final : public Component {
public:
    static void Describe(DescriptionOf<DA2EventPush>& type);
    void Created() override;

private:
    void OnPressed(Ref<BaseButton>);

    std::string eventToPush, eventData; // if eventData is empty, the event has no data
};

// Sends events when the component is created, enabled, disabled and destroyed. Events without a name aren't sent.
class BehaviourSendsEvent final : public Component {
public:
    struct EventObject {
        static void Describe(DescriptionOf<EventObject>& type);
        std::string Name, Data;
    };
    static void Describe(DescriptionOf<BehaviourSendsEvent>& type);
    void Created() override { Send(_awakeEventObject); }
    void Enabled() override { Send(_enableEventObject); }
    void Disabled() override { Send(_disableEventObject); }
    void Destroyed() override { Send(_destroyEventObject); }

private:
    void Send(const EventObject& event) const;

    EventObject _awakeEventObject, _enableEventObject, _disableEventObject, _destroyEventObject;
};

class DispatchEventOnDestroy final : public Component {
public:
    static void Describe(DescriptionOf<DispatchEventOnDestroy>& type);
    void Destroyed() override;

private:
    std::string _eventName, _data;
};

} // namespace ZodaDerira2
