#pragma once
// Where to publish and subscribe: a dispatcher, or a domain, which stands for the calling thread's dispatchers. A
// function that takes an EventChannel takes either.
#include "core/events/EventDomain.h"

namespace Qz::Core {

class EventChannel {
public:
    EventChannel(Ref<DirectEventDispatcher> dispatcher) noexcept : _active(std::move(dispatcher)) {}
    EventChannel(const Ref<EventDomain>& domain) : _active(domain->Dispatcher()), _domain(domain) {}

    // The dispatcher to publish and subscribe on; may be empty.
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
