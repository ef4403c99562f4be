#pragma once
// The members that expressions can name: properties and public fields of a type and its bases, and the properties of
// built-in types ("Count", "Length", "TotalHours").
//
//     FoundMember coins = FindMember(TypeOf<Player>(), "Coins");
//     if (coins) coins.Held().type …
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
    const Method* Invoke() const {
        return (field ? static_cast<const Member*>(field) : &property->getter)->invoke;
    } // the method that calls the member's delegate; null without one
};

// A property comes before a field of its name, and one of a derived type or interface before that of its base.
FoundMember FindMember(const Type& type, std::string_view name);

// The property that takes an index of this type, as in `stats["wins"]`.
const Property* FindIndexer(const Type& type, const Type& index);

// Finds the properties of built-in types, which describe none themselves.
const Property* FindPlatformProperty(const Type& type, std::string_view name);

} // namespace Qz::Express
