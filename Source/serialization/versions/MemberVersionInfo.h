#pragma once
// One stored member of one version of a type. Its place in the version's list is its place in the bytes.
//
// The order for types that say by markup what is stored (Markup.h): members of base classes first, then the smaller
// ones, then by name (runtime/text/Collation.h). Only plain numbers, characters, booleans and enumerations count as
// small. An instance of a generic type has the order of its definition, where a type parameter isn't small. Types
// without markup are listed in Layouts.cpp.
#include "serialization/versions/Step.h"

namespace Qz::Serialization {

enum class MemberKind : uint8_t { Custom, Field, Property }; // Custom: the program's type has no such member

struct MemberVersionInfo {
    std::string name;
    int32_t depth = -1; // how many steps up the base classes it is declared; -1 if nobody knows
    MemberKind kind = MemberKind::Custom;
    const TypeVersionInfo* version = nullptr; // of its values
    const Qz::Field* field = nullptr;
    const Qz::Property* property = nullptr;

    const Storage* HeldIn() const; // none for a custom one

    // Through values; both raise for a custom member.
    Value Read(const Place& instance) const;
    void Write(const Place& instance, const Value& value) const;
};

// What a type's markup says, in the order above. The members know no versions yet.
std::vector<MemberVersionInfo> ListMembers(const Type& type);
// Finds fields and properties by name, in the order given.
std::vector<MemberVersionInfo> ListMembers(const Type& type, std::span<const std::string_view> names);

} // namespace Qz::Serialization
