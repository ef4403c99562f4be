#pragma once
// Finds the classes of event handlers that have a certain mark, so that they needn't be listed separately. The caller
// creates each handler and calls Register, in which the handler registers itself.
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
    // Returns the marked classes in the order in which their types are listed, except for classes that handle no events
    // or don't implement ISelfRegisteringEventHandler.
    static std::vector<Core::TypeCache::CacheableType> FindTaggedTypes();
    static Core::TypeCache::ReflectionCache<Core::TypeCache::CacheableType>& ReflectionCache();
};

} // namespace Qz::DeferredSim
