#pragma once
// An EventChannel specifies where to publish and subscribe. It is created from a dispatcher or from a domain. For a
// domain, it uses the calling thread's dispatchers.
#include "core/events/EventDomain.h"

namespace Qz::Core {

class EventChannel {
public:
    EventChannel(Ref<DirectEventDispatcher> dispatcher) noexcept : _active(std::move(dispatcher)) {}
    EventChannel(const Ref<EventDomain>& domain) : _active(domain->Dispatcher()), _domain(domain) {}

    // The dispatcher to publish and subscribe on; may be null.
    const Ref<DirectEventDispatcher>& Active() const noexcept { return _active; }
    // The dispatchers to unsubscribe from.
    std::vector<Ref<DirectEventDispatcher>> All() const {
        return _domain ? _domain->Dispatchers() : std::vector<Ref<DirectEventDispatcher>>{_active};
    }

private:
    Ref<DirectEventDispatcher> _active;
    Ref<EventDomain> _domain;
};

} // namespace Qz::Core
