#include "slots/animation/EventSenders.h"

#include "engine/templates/IgnoredKeys.h"
#include "engine/ui/DescribeComponent.h"
#include "slots/game/GameApi.h"

namespace ZodaDerira2 {

QZ_COMPONENT(DA2EventPush, Component, eventToPush, eventData)
QZ_COMPONENT(BehaviourSendsEvent, Component, _awakeEventObject, _enableEventObject, _disableEventObject,
             _destroyEventObject)
QZ_COMPONENT_IGNORING(DispatchEventOnDestroy, Component, (_eventName, _data), "_globalEvent")

void BehaviourSendsEvent::EventObject::Describe(DescriptionOf<EventObject>& type) {
    using Self = EventObject;
    QZ_EACH(QZ_RECORD_FIELD, Name, Data)
    type.Mark(IgnoredKeys{{"UseGameEventSystem"}});
}

EventSystem* FindEventSystemOf(const Component& component) {
    const GameApi* api = component.Owner().GetAbove<GameApi>();
    return api && api->Game() ? api->Game()->Events.Get() : nullptr;
}

void DA2EventPush::Created() {
    if (auto* button = Owner().Get<BaseButton>()) button->ButtonPressedEvent.Add({this, &DA2EventPush::OnPressed});
}
void DA2EventPush::OnPressed(Ref<BaseButton>) {
    if (EventSystem* events = FindEventSystemOf(*this))
        events->DispatchEvent(eventToPush, eventData.empty() ? Value() : Value(eventData));
}

void BehaviourSendsEvent::Send(const EventObject& event) const {
    if (event.Name.empty()) return;
    if (EventSystem* events = FindEventSystemOf(*this)) events->DispatchEvent(event.Name, event.Data);
}

void DispatchEventOnDestroy::Destroyed() {
    if (_eventName.empty()) return;
    if (EventSystem* events = FindEventSystemOf(*this))
        events->DispatchEvent(_eventName, _data);
    else
        QzLogger::LogError("Slots", "EventSystem reference is missing.");
}

} // namespace ZodaDerira2
