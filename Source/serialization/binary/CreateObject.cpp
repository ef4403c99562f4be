#include "serialization/binary/CreateObject.h"

#include "runtime/types/MethodForm.h"
#include "serialization/SerializationException.h"

namespace Qz::Serialization {

// Creates an object. Constructors that were described with Constructor<>() are called directly, to avoid wrapping the
// new object in a Value.
static Ref<Object> Call(const Constructor& constructor) {
    using Make = Ref<Object> (*)();
    if (constructor.call == Detail::FormOf<Make>::cForm.call) return Detail::Unpack<Make>(constructor.function)();
    return constructor.call(constructor.function, nullptr, nullptr).As<Ref<Object>>();
}

Ref<Object> CreateObject(const TypeVersionInfo& version, const TypeHooks* hooks) {
    Ref<Object> object;
    if (hooks && hooks->create) {
        object = hooks->create(*version.type);
        if (object && !object->GetType().IsA(*version.type)) RaiseWrongType(object->GetType(), *version.type);
    } else if (version.constructor) {
        object = Call(*version.constructor);
    }
    if (!object) throw SerializationException("no valid constructor for type " + version.fullName);
    return object;
}

} // namespace Qz::Serialization
