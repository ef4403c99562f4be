#pragma once
// Finds all event handler classes that are marked with SystemicEventHandlerAttribute, so that they needn't be listed in
// one place. The caller creates the handlers, and calls Register on each of them to subscribe it to its events.
//
//     void Greeter::Describe(DescriptionOf<Greeter>& type) {
//         type.Implements<ISelfRegisteringEventHandler>().Implements<IEventHandler<LevelUpEvent>>();
//         type.Mark(SystemicEventHandlerAttribute());
//     }
//     void Greeter::Register(EventHandlerSubscriber& subscriber) {
//         subscriber.RegisterHandler<LevelUpEvent>(RefTo(this));
//     }
//
// The class must also be in its library's list of types (runtime/types/Types.h).
#include "core/events/EventHandlerSubscriber.h"
#include "toolkit/reflection/ReflectionCache.h"

namespace Qz::DeferredSim {

class ISelfRegisteringEventHandler {
public:
    virtual ~ISelfRegisteringEventHandler() = default;
    virtual void Register(Core::EventHandlerSubscriber& subscriber) = 0;
};

struct SystemicEventHandlerAttribute {
    // Returns the classes with this markup, in the order of the list of types. Skips classes that handle no events or
    // don't implement ISelfRegisteringEventHandler.
    static std::vector<Core::TypeCache::CacheableType> FindTaggedTypes();
    static Core::TypeCache::ReflectionCache<Core::TypeCache::CacheableType>& ReflectionCache();
};

} // namespace Qz::DeferredSim
