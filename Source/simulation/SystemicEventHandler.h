#pragma once
// Event handlers that nobody has to name: classes with this mark are found, made once for each simulation's bindings,
// and register themselves.
//
//     void Greeter::Describe(DescriptionOf<Greeter>& type) {
//         type.Implements<ISelfRegisteringEventHandler>().Implements<IEventHandler<LevelUpEvent>>();
//         type.Mark(SystemicEventHandlerAttribute());
//     }
//     void Greeter::Register(EventHandlerSubscriber& subscriber) {
//         subscriber.RegisterHandler<LevelUpEvent>(RefTo(this));
//     }
//
// The class stands in its library's list of types (runtime/types/Types.h).
#include "core/events/EventHandlerSubscriber.h"
#include "core/reflection/ReflectionCache.h"

namespace Qz::DeferredSim {

class ISelfRegisteringEventHandler {
public:
    virtual ~ISelfRegisteringEventHandler() = default;
    virtual void Register(Core::EventHandlerSubscriber& subscriber) = 0;
};

struct SystemicEventHandlerAttribute {
    // In the order in which the types are listed. A class that handles no events, or can't register, isn't among them.
    static std::vector<Core::TypeCache::CacheableType> FindTaggedTypes();
    static Core::TypeCache::ReflectionCache<Core::TypeCache::CacheableType>& ReflectionCache();
};

} // namespace Qz::DeferredSim
