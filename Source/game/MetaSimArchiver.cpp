#include "game/MetaSimArchiver.h"

#include "content/IProtoResolver.h"

#include <unordered_map>

namespace Brackwen::Sim::Meta {

using Serialization::MemberVersionInfo;
using Serialization::TypeVersionInfo;
namespace TypeRegistry = Serialization::TypeRegistry;

Ref<Serialization::TypeHandler::Cache> MetaSimArchiver::CreateNewCache() const {
    auto cache = DefaultArchiver::CreateNewCache();
    TryRegisterLoad(*cache, _protoResolver);
    cache->GetHandler(TypeOf<MetaSimulation>()).hooks.create = [make = _make](const Type&) -> Ref<Object> {
        return make();
    };
    return cache;
}

namespace {

// Some builds wrote data of this version with two members at different positions than the metadata says.
constexpr int32_t cDamagedVersion = 7;
struct MovedMember {
    std::string_view name, nextMember;
    const Type* type;
};
constexpr MovedMember cMovedMembers[] = {
    {"TotalLPIntervalsGranted", "_version", &TypeOf<int32_t>()},
    {"LastLPIntervalGranted", "_lastStickerRequestTime", &TypeOf<DateTime>()},
};

// Returns the members in the order in which those builds wrote them.
std::vector<MemberVersionInfo> MembersAsWritten(const TypeVersionInfo& stored) {
    std::vector<MemberVersionInfo> members;
    for (const MemberVersionInfo& member : stored.members) {
        for (const MovedMember& moved : cMovedMembers)
            if (member.name == moved.nextMember)
                members.push_back({.name = std::string(moved.name),
                                   .depth = 0,
                                   .kind = Serialization::MemberKind::Property,
                                   .version = &TypeRegistry::CurrentVersion(*moved.type)});
        if (std::ranges::none_of(cMovedMembers, [&](const MovedMember& moved) { return member.name == moved.name; }))
            members.push_back(member);
    }
    return members;
}

const TypeVersionInfo& VersionAsWritten(const TypeVersionInfo& stored) {
    std::lock_guard lock(TypeRegistry::Lock());
    static std::unordered_map<const TypeVersionInfo*, const TypeVersionInfo*> sKnown;
    const TypeVersionInfo*& known = sKnown[&stored];
    if (known) return *known;
    TypeVersionInfo& version = TypeRegistry::AddVersion(*stored.record, stored.version);
    version.isAssignableFromNull = stored.isAssignableFromNull;
    version.members = MembersAsWritten(stored);
    version.next = stored.isCurrent ? &stored : stored.next;
    version.base = stored.base;
    version.interfaces = stored.interfaces;
    return *(known = &version);
}

} // namespace

bool MetaSimArchiver::TryRecover(Serialization::Reader& reader, Value& value) const {
    const TypeVersionInfo* stored = reader.PeekVersion();
    if (!stored || stored->version != cDamagedVersion || stored->record != TypeRegistry::Find(TypeOf<MetaSimulation>()))
        return false;
    for (const MovedMember& moved : cMovedMembers)
        if (stored->FindMember(moved.name) < 0 || stored->FindMember(moved.nextMember) < 0) return false;
    value = reader.DeserializeAs(VersionAsWritten(*stored));
    return true;
}

} // namespace Brackwen::Sim::Meta
