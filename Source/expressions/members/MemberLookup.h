#pragma once
// The members that expressions can name: properties and public fields of a type and its bases, and the properties of
// built-in types ("Count", "Length", "TotalHours").
//
//     FoundMember coins = FindMember(TypeOf<Player>(), "Coins");
//     if (coins) coins.Held().type …
//     if (const Method* call = coins.Invoke()) …       // if the member is a delegate: the method that calls it
#include "runtime/types/Members.h"

namespace Qz::Express {

struct FoundMember {
    const Field* field = nullptr;
    const Property* property = nullptr;

    explicit operator bool() const noexcept { return field || property; }
    const Storage& Held() const { return field ? *field->storage : *property->getter.result; }
    const Type& GetType() const { return *Held().type; }
    const Type& DeclaringType() const { return *(field ? field->declaringType : property->declaringType); }
    bool IsStatic() const { return property && property->getter.isStatic; }
    const Method* Invoke() const { return (field ? static_cast<const Member*>(field) : &property->getter)->invoke; }
};

// Properties take precedence over fields with the same name, and those of a derived type or interface over its base's.
FoundMember FindMember(const Type& type, std::string_view name);

// The property that takes an index of this type, as in `stats["wins"]`.
const Property* FindIndexer(const Type& type, const Type& index);

// Finds the properties of built-in types, which describe none themselves.
const Property* FindPlatformProperty(const Type& type, std::string_view name);

} // namespace Qz::Express
