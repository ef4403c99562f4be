#include "serialization/versions/SerializedTypeRef.h"

#include "core/logging/QzLogger.h"
#include "runtime/types/Types.h"

namespace Qz::Serialization {

const SerializedTypeRef SerializedTypeRef::Empty;

SerializedTypeRef SerializedTypeRef::FromName(std::string name) {
    SerializedTypeRef result;
    if (name.empty()) return result;
    result._type = Types::Find(name);
    if (!result._type)
        Core::QzLogger::LogError("Serialization", "attempted to deserialize invalid type reference '{0}'", name);
    result._typeName = std::move(name);
    return result;
}

int32_t SerializedTypeRef::GetHashCode() const noexcept { return HashOf(_typeName); }

} // namespace Qz::Serialization
