#pragma once
// One serialized member of a type version. Members are serialized in the order in which the version lists them.
//
// For types with markup (Markup.h), members are sorted by class (base classes first), then by size (small members
// first), then by name (runtime/text/Collation.h). Only numbers, characters, booleans and enumerations have different
// sizes. All other members count as equally large. An instance of a generic type has the order of its definition, in
// which type parameters count as large, too. For types without markup, Layouts.cpp defines the order.
#include "serialization/versions/Step.h"

namespace Qz::Serialization {

enum class MemberKind : uint8_t { Custom, Field, Property }; // Custom: the program's type has no such member

struct MemberVersionInfo {
    std::string name;
    int32_t depth = -1; // 0: declared in the type itself, 1: in its base class, and so on; -1: unknown
    MemberKind kind = MemberKind::Custom;
    const TypeVersionInfo* version = nullptr; // version of the member's declared type
    const Qz::Field* field = nullptr;
    const Qz::Property* property = nullptr;

    const Storage* GetStorage() const; // null for a custom member

    // Both throw for a custom member.
    Value Read(const Place& instance) const;
    void Write(const Place& instance, const Value& value) const;
};

// Returns all members with markup, in the order described above. The caller must fill in their versions.
std::vector<MemberVersionInfo> ListMembers(const Type& type);
// Returns the fields and properties with these names, in the given order.
std::vector<MemberVersionInfo> ListMembers(const Type& type, std::span<const std::string_view> names);

} // namespace Qz::Serialization
