#pragma once
// Finds the members that expressions can use: properties and public fields of a type and its bases, and the properties
// of built-in types ("Count", "Length", "TotalHours").
//
//     FoundMember coins = FindMember(TypeOf<Player>(), "Coins");
//     if (coins) coins.GetStorage().type …
//     if (const Method* call = coins.GetInvokeMethod()) …       // invokes the member if it is a delegate
#include "runtime/types/Members.h"

namespace Qz::Express {

struct FoundMember {
    const Field* field = nullptr;
    const Property* property = nullptr;

    explicit operator bool() const noexcept { return field || property; }
    const Storage& GetStorage() const { return field ? *field->storage : *property->getter.result; }
    const Type& GetType() const { return *GetStorage().type; }
    const Type& DeclaringType() const { return *(field ? field->declaringType : property->declaringType); }
    bool IsStatic() const { return property && property->getter.isStatic; }
    const Method* GetInvokeMethod() const {
        return (field ? static_cast<const Member*>(field) : &property->getter)->invoke;
    }
};

// Properties take precedence over fields with the same name, and the properties of a derived type over those of its
// bases.
FoundMember FindMember(const Type& type, std::string_view name);

// Finds the indexer that accepts an index of this type, as in `stats["wins"]`.
const Property* FindIndexer(const Type& type, const Type& index);

// Finds a property of a built-in type. The descriptions of these types contain no properties.
const Property* FindPlatformProperty(const Type& type, std::string_view name);

} // namespace Qz::Express
