#pragma once
// One stored member of one version of a type. Members are stored in the order in which the version lists them.
//
// Types that mark their stored members (Markup.h) have them in this order: members of base classes come first, then
// smaller ones before larger ones, then by name (runtime/text/Collation.h). Only plain numbers, characters, booleans
// and enumerations count as small. An instance of a generic type has the order of its definition, where a type
// parameter isn't small. The order for types without markup is in Layouts.cpp.
#include "serialization/versions/Step.h"

namespace Qz::Serialization {

enum class MemberKind : uint8_t { Custom, Field, Property }; // Custom: the program's type has no such member

struct MemberVersionInfo {
    std::string name;
    int32_t depth = -1; // 0: declared in the type itself, 1: in its base class, and so on; -1: unknown
    MemberKind kind = MemberKind::Custom;
    const TypeVersionInfo* version = nullptr; // the version of its values
    const Qz::Field* field = nullptr;
    const Qz::Property* property = nullptr;

    const Storage* HeldIn() const; // null for a custom one

    // Both throw for a custom member.
    Value Read(const Place& instance) const;
    void Write(const Place& instance, const Value& value) const;
};

// The members that a type has marked, in the order above. Their versions are still to be filled in.
std::vector<MemberVersionInfo> ListMembers(const Type& type);
// The fields and properties with these names, in the given order.
std::vector<MemberVersionInfo> ListMembers(const Type& type, std::span<const std::string_view> names);

} // namespace Qz::Serialization
