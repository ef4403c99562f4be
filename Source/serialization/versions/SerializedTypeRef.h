#pragma once
// A serializable reference to a type. If the program doesn't have the type, only its name is kept.
#include "runtime/types/Type.h"

#include <string>

namespace Qz::Serialization {

class SerializedTypeRef {
public:
    static const SerializedTypeRef Empty;

    SerializedTypeRef() = default;
    SerializedTypeRef(const Type* type) : _type(type), _typeName(type ? type->FullName() : std::string()) {}
    static SerializedTypeRef FromName(std::string name); // looks up the type by name

    const Type* GetType() const noexcept { return _type; }
    const std::string& TypeName() const noexcept { return _typeName; }

    bool operator==(const SerializedTypeRef& other) const noexcept { return _typeName == other._typeName; }
    int32_t GetHashCode() const noexcept;
    std::string ToString() const { return _typeName; }

private:
    const Type* _type = nullptr;
    std::string _typeName;
};

} // namespace Qz::Serialization
