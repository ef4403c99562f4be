#include "expressions/EnumRegistry.h"

#include "runtime/types/Describe.h"
#include "runtime/types/Types.h"

namespace Qz::Express {

QZ_RECORD(EnumRegistryName, Name)
QZ_RECORD(EnumRegistryIgnore)
void EnumRegistry::Describe(DescriptionOf<EnumRegistry>&) {}

static std::string NameOf(const Type& type) {
    if (const EnumRegistryName* given = type.FindMarkup<EnumRegistryName>()) return given->Name;
    const Type* outer = type.DeclaringType();
    const std::string prefix = outer && outer->IsHeldByRef() ? std::string(outer->Name()) + "." : "";
    return prefix + std::string(type.Name());
}

void EnumRegistry::Initialize(std::span<const std::string> libraries, Duplicates* duplicates) {
    _enumTypes.Clear();
    for (const std::string& library : libraries)
        for (const Type* type : Types::In(library)) {
            if (type->Kind() != TypeKind::Enumeration || type->FindMarkup<EnumRegistryIgnore>()) continue;
            const std::string name = NameOf(*type);
            if (!_enumTypes.TryAdd(name, type) && duplicates)
                duplicates->emplace_back(type->FullName(), _enumTypes.At(name)->FullName());
        }
}

Value EnumRegistry::GetEnumValue(std::string_view name, std::string_view valueName, const Type*& underlyingType) const {
    const Type* const* type = _enumTypes.Find(name);
    underlyingType = type ? (*type)->UnderlyingType() : nullptr;
    if (!type) return {};
    for (const Enumerator& enumerator : (*type)->Enumerators())
        if (enumerator.name == valueName) return Value(ValueView(**type, &enumerator.value)); // uses only the low bytes
    return {};
}

} // namespace Qz::Express
