#include "serialization/registration/CurrentNumbers.h"

#include "runtime/types/Types.h"

#include <algorithm>

namespace Qz::Serialization {

namespace {

std::string BareName(std::optional<TypeReference> reference) {
    if (!reference) return {};
    reference->RemoveVersion();
    return reference->ToString();
}

bool HasSameMembers(const VersionRecord& now, const VersionRecord& before) {
    return std::equal(now.members.begin(), now.members.end(), before.members.begin(), before.members.end(),
                      [](const MemberRecord& a, const MemberRecord& b) {
                          return a.name == b.name && a.declaringTypeDepth == b.declaringTypeDepth &&
                                 BareName(a.typeVersion) == BareName(b.typeVersion);
                      });
}

// Returns whether the type still has all its earlier interfaces, except for those that the program no longer has.
bool HasSameInterfaces(const VersionRecord& now, const VersionRecord& before) {
    return std::all_of(
        before.interfaceTypeVersions.begin(), before.interfaceTypeVersions.end(), [&](const TypeReference& interface) {
            return !Types::Find(interface.name) ||
                   std::any_of(now.interfaceTypeVersions.begin(), now.interfaceTypeVersions.end(),
                               [&](const TypeReference& other) { return other.ToString() == interface.ToString(); });
        });
}

// Returns whether the records have the same layout. Ignores the versions of other types.
bool HasSameShape(const VersionRecord& now, const VersionRecord& before) {
    if (now.enum_ || before.enum_)
        return now.enum_ && before.enum_ && now.enum_->underlyingType == before.enum_->underlyingType &&
               now.enum_->values == before.enum_->values;
    return now.isAssignableFromNull == before.isAssignableFromNull && now.isCollectionType == before.isCollectionType &&
           now.isValueType == before.isValueType && now.isGenericTypeDefinition == before.isGenericTypeDefinition &&
           BareName(now.baseTypeVersion) == BareName(before.baseTypeVersion) &&
           BareName(now.elementTypeVersion) == BareName(before.elementTypeVersion) && HasSameMembers(now, before) &&
           HasSameInterfaces(now, before);
}

struct Candidate {
    TypeVersionInfo* version;
    const VersionRecord* latest;
    bool isChanged;
    std::vector<const Candidate*> consistsOf{}; // types that this type contains; it has changed if any of them has
};

using Candidates = std::unordered_map<int32_t, Candidate>;

// Collects the types that the latest record refers to. The candidate has changed if one of them now has another
// version.
void FollowReferences(Candidate& candidate, const Candidates& candidates) {
    auto follow = [&](auto& self, const TypeReference& reference) -> void {
        for (const TypeReference& argument : reference.arguments) self(self, argument);
        if (!reference.typeID || !reference.version) return;
        const TypeRecord* record = TypeRegistry::Find(*reference.typeID);
        auto other = candidates.find(*reference.typeID);
        const bool isKnown = other != candidates.end();
        if (isKnown) candidate.consistsOf.push_back(&other->second);
        const int32_t number = isKnown                     ? *other->second.latest->typeVersion
                               : record && record->current ? record->current->version
                                                           : -1;
        if (number != *reference.version) candidate.isChanged = true;
    };
    if (candidate.latest->baseTypeVersion) follow(follow, *candidate.latest->baseTypeVersion);
    if (candidate.latest->elementTypeVersion) follow(follow, *candidate.latest->elementTypeVersion);
    for (const MemberRecord& member : candidate.latest->members)
        if (member.typeVersion) follow(follow, *member.typeVersion);
}

} // namespace

void AssignVersionNumbers(const LatestRecords& latest, const VersionOverrides& overrides) {
    // An override can only raise the number, because lower numbers may already be used for other data.
    auto numberFor = [&](const TypeVersionInfo& version, int32_t next) {
        auto other = overrides.find(version.typeID);
        return other == overrides.end() ? next : std::max(next, other->second);
    };
    Candidates candidates;
    for (TypeRecord* record : TypeRegistry::All()) {
        TypeVersionInfo* current = record->current;
        if (!current || current->isInterface || !IsRecorded(*record)) continue;
        if (auto known = latest.find(record->typeID); known != latest.end())
            candidates.emplace(record->typeID, Candidate{current, known->second,
                                                         !HasSameShape(DescribeLayout(*current), *known->second)});
        else
            current->version = numberFor(*current, current->version);
    }

    for (auto& [typeID, candidate] : candidates) FollowReferences(candidate, candidates);
    for (bool isSettled = false; !isSettled;) {
        isSettled = true;
        for (auto& [typeID, candidate] : candidates) {
            if (candidate.isChanged || std::none_of(candidate.consistsOf.begin(), candidate.consistsOf.end(),
                                                    [](const Candidate* other) { return other->isChanged; }))
                continue;
            candidate.isChanged = true;
            isSettled = false;
        }
    }
    for (auto& [typeID, candidate] : candidates) {
        const int32_t number = *candidate.latest->typeVersion;
        candidate.version->version = candidate.isChanged ? numberFor(*candidate.version, number + 1) : number;
    }
    // An instance of a generic type has the version number of its definition.
    for (TypeRecord* record : TypeRegistry::All())
        if (record->definition && record->current) record->current->version = record->definition->current->version;
}

} // namespace Qz::Serialization
