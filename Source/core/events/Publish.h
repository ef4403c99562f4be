#pragma once
// Publishes payloads.
//
//     PublishGlobal(dispatcher, LevelUpEvent{5});                      // or on a domain: see EventChannel.h
//     Publish(RefTo(this), LevelUpEvent{5});                           // with a sender, on its dispatcher
//     Publish(dispatcher, RefTo(this), LevelUpEvent{5});
//     {
//         auto group = PublishGlobalEventGroup(dispatcher, CelebrationEvent{});
//         …                                                            // events published here belong to it
//     }
//
// These functions do nothing if there is no dispatcher.
#include "core/events/EventChannel.h"

namespace Qz::Core {

void PublishGlobal(const EventChannel& where, const EventPayload& payload);
void Publish(const EventChannel& where, const Ref<IEventPublisher>& sender, const EventPayload& payload);
void Publish(const Ref<IEventPublisher>& sender, const EventPayload& payload); // does nothing without a sender

// While it exists, events that are published on its dispatcher become children of its event.
class [[nodiscard]] EventGroupScope {
public:
    EventGroupScope() = default;
    EventGroupScope(Ref<DirectEventDispatcher> dispatcher, Ref<Event> evt);
    EventGroupScope(EventGroupScope&&) noexcept = default;
    EventGroupScope& operator=(EventGroupScope&& other) noexcept;
    ~EventGroupScope() { Dispose(); }
    void Dispose() noexcept;

private:
    Ref<DirectEventDispatcher> _dispatcher;
    Ref<Event> _evt;
};

// The group opens after the event was delivered.
EventGroupScope PublishGlobalEventGroup(const EventChannel& where, const EventPayload& payload);
EventGroupScope PublishEventGroup(const EventChannel& where, const Ref<IEventPublisher>& sender,
                                  const EventPayload& payload);

} // namespace Qz::Core
