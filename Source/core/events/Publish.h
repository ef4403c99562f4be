#pragma once
// Functions that publish events.
//
//     PublishGlobal(dispatcher, LevelUpEvent{5});                      // also accepts a domain: see EventChannel.h
//     Publish(RefTo(this), LevelUpEvent{5});                           // uses the sender's dispatcher
//     Publish(dispatcher, RefTo(this), LevelUpEvent{5});
//     {
//         auto group = PublishGlobalEventGroup(dispatcher, CelebrationEvent{});
//         …                                                            // events published here belong to the group
//     }
//
// These functions do nothing if there is no dispatcher.
#include "core/events/EventChannel.h"

namespace Qz::Core {

void PublishGlobal(const EventChannel& channel, const EventPayload& payload);
void Publish(const EventChannel& channel, const Ref<IEventPublisher>& sender, const EventPayload& payload);
void Publish(const Ref<IEventPublisher>& sender, const EventPayload& payload); // does nothing if `sender` is null

// While an EventGroupScope exists, events that are published on its dispatcher become children of its event.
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

// Publishes the event, and opens its group after all handlers have been called.
EventGroupScope PublishGlobalEventGroup(const EventChannel& channel, const EventPayload& payload);
EventGroupScope PublishEventGroup(const EventChannel& channel, const Ref<IEventPublisher>& sender,
                                  const EventPayload& payload);

} // namespace Qz::Core
