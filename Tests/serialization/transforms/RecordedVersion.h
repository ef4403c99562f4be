#pragma once
// Creates recorded versions, even of types that the program doesn't have.
#include "serialization/versions/TypeRegistry.h"

namespace Qz::Serialization {

using RecordedMembers = std::initializer_list<std::pair<const char*, const TypeVersionInfo*>>;

// Adds a version to the type, and sets it as the `next` version of the previous one.
inline TypeVersionInfo& AddRecordedVersion(std::string_view fullName, RecordedMembers members) {
    TypeRecord& record = TypeRegistry::FindOrAdd(fullName);
    TypeVersionInfo& version = TypeRegistry::AddVersion(record, static_cast<int32_t>(record.versions.size()) + 1);
    for (const auto& [name, type] : members) version.members.push_back({.name = name, .depth = 0, .version = type});
    version.isAssignableFromNull = true;
    if (!record.versions.empty()) record.versions.back()->next = &version;
    record.versions.push_back(&version);
    return version;
}

template<class T> const TypeVersionInfo& VersionOf() { return TypeRegistry::CurrentVersion(TypeOf<T>()); }

} // namespace Qz::Serialization
