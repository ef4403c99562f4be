#include "toolkit/events/SystemicEventHandler.h"

#include "runtime/types/Types.h"

#include <algorithm>

namespace Qz::DeferredSim {

using Core::TypeCache::CacheableType;

static bool HandlesEvents(const Type& type) {
    if (type.GenericDefinition() == &TypeOf<Core::IEventHandler<Param<0>>>()) return true;
    return std::ranges::any_of(type.Interfaces(), [](const Type* each) { return HandlesEvents(*each); }) ||
           (type.Base() && HandlesEvents(*type.Base()));
}

std::vector<CacheableType> SystemicEventHandlerAttribute::FindTaggedTypes() {
    std::vector<CacheableType> found;
    for (const Type* type : Types::All())
        if (type->FindMarkup<SystemicEventHandlerAttribute>() && type->IsA(TypeOf<ISelfRegisteringEventHandler>()) &&
            HandlesEvents(*type))
            found.push_back({type});
    return found;
}

Core::TypeCache::ReflectionCache<CacheableType>& SystemicEventHandlerAttribute::ReflectionCache() {
    static Core::TypeCache::ReflectionCache<CacheableType> sCache("systemic_event_handlers", &FindTaggedTypes);
    return sCache;
}

} // namespace Qz::DeferredSim
