#include "serialization/registration/RecoverMetaSimulation.h"

#include "runtime/time/DateTime.h"
#include "serialization/versions/TypeNames.h"

namespace Qz::Serialization {

namespace {

constexpr std::string_view cMetaSimulation = "Brackwen.Sim.Meta.MetaSimulation";
constexpr int32_t cStored = 7;
constexpr int32_t cRecovered = -cStored; // the same with the members where they were written

struct Moved {
    std::string_view name, before;
    const Type* type;
};
constexpr Moved cMoved[] = {
    {"TotalLPIntervalsGranted", "_version", &TypeOf<int32_t>()},
    {"LastLPIntervalGranted", "_lastStickerRequestTime", &TypeOf<DateTime>()},
};

TypeVersionInfo* FindNumber(const TypeRecord& record, int32_t number) {
    for (TypeVersionInfo* version : record.versions)
        if (version->version == number) return version;
    return nullptr;
}

} // namespace

void AddRecoveredVersion() {
    TypeRecord* record = TypeRegistry::Find(TypeNames::IdOf(cMetaSimulation));
    const TypeVersionInfo* stored = record ? FindNumber(*record, cStored) : nullptr;
    if (!stored) return;
    for (const Moved& moved : cMoved)
        if (stored->FindMember(moved.name) < 0 || stored->FindMember(moved.before) < 0) return;

    TypeVersionInfo& recovered = TypeRegistry::AddVersion(*record, cRecovered);
    recovered.isAssignableFromNull = stored->isAssignableFromNull;
    recovered.next = stored->next;
    recovered.base = stored->base;
    recovered.interfaces = stored->interfaces;
    for (const MemberVersionInfo& member : stored->members) {
        bool isMoved = false;
        for (const Moved& moved : cMoved) {
            isMoved = isMoved || member.name == moved.name;
            if (member.name != moved.before) continue;
            recovered.members.push_back({.name = std::string(moved.name),
                                         .depth = 0,
                                         .kind = MemberKind::Property,
                                         .version = &TypeRegistry::CurrentVersion(*moved.type)});
        }
        if (!isMoved) recovered.members.push_back(member);
    }
    record->versions.insert(record->versions.begin(), &recovered);
}

bool TryRecoverMetaSimulation(Reader& reader, Value& result) {
    struct Header {
        int32_t length, typeID, version;
    };
    if (reader.Remaining() < sizeof(Header)) return false;
    const size_t position = static_cast<size_t>(reader.Position());
    uint8_t* const bytes = reader.Stream().bytes.data() + position;
    Header header;
    std::memcpy(&header, bytes, sizeof header);
    const TypeRecord* record = TypeRegistry::Find(TypeNames::IdOf(cMetaSimulation));
    if (header.length < 0 || header.version != cStored || !record || record->typeID != header.typeID ||
        !FindNumber(*record, cRecovered))
        return false;

    std::memcpy(bytes + offsetof(Header, version), &cRecovered, sizeof cRecovered);
    result = reader.Deserialize<Value>();
    return true;
}

} // namespace Qz::Serialization
