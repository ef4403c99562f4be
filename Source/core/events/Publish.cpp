#include "core/events/Publish.h"

namespace Qz::Core {

void PublishGlobal(const EventChannel& channel, const EventPayload& payload) { Publish(channel, {}, payload); }

void Publish(const EventChannel& channel, const Ref<IEventPublisher>& sender, const EventPayload& payload) {
    if (channel.Active()) channel.Active()->Publish(Event::Create(payload, sender));
}

void Publish(const Ref<IEventPublisher>& sender, const EventPayload& payload) {
    if (sender) Publish(sender->EventDispatcher(), sender, payload);
}

EventGroupScope PublishGlobalEventGroup(const EventChannel& channel, const EventPayload& payload) {
    return PublishEventGroup(channel, {}, payload);
}

EventGroupScope PublishEventGroup(const EventChannel& channel, const Ref<IEventPublisher>& sender,
                                  const EventPayload& payload) {
    if (!channel.Active()) return {};
    Ref<Event> evt = Event::Create(payload, sender);
    channel.Active()->Publish(evt);
    return {channel.Active(), std::move(evt)};
}

EventGroupScope::EventGroupScope(Ref<DirectEventDispatcher> dispatcher, Ref<Event> evt)
    : _dispatcher(std::move(dispatcher)), _evt(std::move(evt)) {
    _dispatcher->BeginEventGroup(_evt);
}

EventGroupScope& EventGroupScope::operator=(EventGroupScope&& other) noexcept {
    if (this == &other) return *this;
    Dispose();
    _dispatcher = std::move(other._dispatcher);
    _evt = std::move(other._evt);
    return *this;
}

void EventGroupScope::Dispose() noexcept {
    if (const Ref<DirectEventDispatcher> dispatcher = std::exchange(_dispatcher, {})) dispatcher->EndEventGroup(_evt);
    _evt = {};
}

} // namespace Qz::Core
