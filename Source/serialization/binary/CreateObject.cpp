#include "serialization/binary/CreateObject.h"

#include "serialization/SerializationException.h"

namespace Qz::Serialization {

Ref<Object> CreateObject(const TypeVersionInfo& version, const TypeHooks* hooks) {
    Ref<Object> object;
    if (hooks && hooks->create) {
        object = hooks->create(*version.type);
        if (object && !object->GetType().IsA(*version.type)) RaiseWrongType(object->GetType(), *version.type);
    } else if (version.constructor) {
        object = version.constructor->call(version.constructor->function, nullptr, nullptr).As<Ref<Object>>();
    }
    if (!object) throw SerializationException("no valid constructor for type " + version.fullName);
    return object;
}

} // namespace Qz::Serialization
