#pragma once
// Systemic event handlers are found by the mark on their class, so they needn't be listed separately. Each is created
// once for a simulation's bindings, and registers itself.
//
//     void Greeter::Describe(DescriptionOf<Greeter>& type) {
//         type.Implements<ISelfRegisteringEventHandler>().Implements<IEventHandler<LevelUpEvent>>();
//         type.Mark(SystemicEventHandlerAttribute());
//     }
//     void Greeter::Register(EventHandlerSubscriber& subscriber) {
//         subscriber.RegisterHandler<LevelUpEvent>(RefTo(this));
//     }
//
// The class must be in its library's list of types (runtime/types/Types.h).
#include "core/events/EventHandlerSubscriber.h"
#include "toolkit/reflection/ReflectionCache.h"

namespace Qz::DeferredSim {

class ISelfRegisteringEventHandler {
public:
    virtual ~ISelfRegisteringEventHandler() = default;
    virtual void Register(Core::EventHandlerSubscriber& subscriber) = 0;
};

struct SystemicEventHandlerAttribute {
    // The handlers come in the order in which their types are listed. A class that handles no events, or can't
    // register, is left out.
    static std::vector<Core::TypeCache::CacheableType> FindTaggedTypes();
    static Core::TypeCache::ReflectionCache<Core::TypeCache::CacheableType>& ReflectionCache();
};

} // namespace Qz::DeferredSim
