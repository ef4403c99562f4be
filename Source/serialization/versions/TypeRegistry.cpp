#include "serialization/versions/TypeRegistry.h"

#include "runtime/types/Types.h"
#include "serialization/Markup.h"
#include "serialization/SerializationException.h"
#include "serialization/versions/BuildVersion.h"
#include "serialization/versions/BuiltinTypes.h"
#include "serialization/versions/TypeNames.h"

#include <algorithm>
#include <deque>
#include <unordered_map>

namespace Qz::Serialization {

namespace {

struct Known {
    std::deque<TypeRecord> records;
    std::deque<TypeVersionInfo> versions;
    std::vector<TypeRecord*> inOrder;
    std::unordered_map<const Type*, TypeRecord*> byType; // null: it can't be stored
    std::unordered_map<int32_t, TypeRecord*> byID;
    std::unordered_map<int32_t, const Type*> programTypes; // builtin ones, and those of Types::All()
    size_t listedTypes = 0;                                // how many of Types::All() are in `programTypes`
    std::deque<TypeVersionInfo*> incomplete;
    std::vector<TypeVersionInfo*> withoutHeader;
    bool isCompleting = false;
    std::string failure;

    bool IsComplete() const { return !isCompleting && incomplete.empty() && withoutHeader.empty(); }
};

struct Registry {
    std::recursive_mutex lock;
    std::vector<const Type*> announced;
    std::deque<Known> generations{1}; // those before the last one are kept for code that still has pointers to them
};

Registry& TheRegistry() {
    static Registry registry;
    return registry;
}
Known& Now() { return TheRegistry().generations.back(); }

// What one thread has found. The registry only grows, so the thread may look here first. Otherwise the threads of a
// server would wait for each other at the lock.
struct Found {
    const Known* generation = nullptr;
    std::unordered_map<const Type*, TypeRecord*> byType;
    std::unordered_map<int32_t, TypeRecord*> byID;
};
Found& FoundHere() {
    // Deleted when the thread ends. Calls that come even later, while the process ends, begin anew.
    static thread_local Found* sFound = nullptr;
    static thread_local struct End {
        ~End() { delete std::exchange(sFound, nullptr); }
    } sEnd;
    if (!sFound) sFound = new Found;
    if (sFound->generation != &Now()) *sFound = {.generation = &Now()};
    return *sFound;
}

// Members lead to further types, which wait for their turn: cycles and long chains need no recursion.
void CompleteWaiting() {
    Known& known = Now();
    if (known.isCompleting) return;
    known.isCompleting = true;
    struct Done {
        bool& flag;
        ~Done() { flag = false; }
    } done{known.isCompleting};
    while (!known.incomplete.empty()) {
        TypeVersionInfo* version = known.incomplete.front();
        CompleteVersion(*version);
        known.incomplete.pop_front();
        known.withoutHeader.push_back(version);
    }
    for (TypeVersionInfo* version : known.withoutHeader) version->header = MakeHeader(*version);
    known.withoutHeader.clear();
}

const Type* FindProgramType(int32_t typeID) {
    Known& known = Now();
    if (known.programTypes.empty()) { // builtin and announced types, which aren't in Types::All()
        for (const BuiltinType& builtin : BuiltinTypes())
            known.programTypes.emplace(TypeRegistry::IdOf(*builtin.type), builtin.type);
        for (const Type* type : TheRegistry().announced) known.programTypes.emplace(TypeRegistry::IdOf(*type), type);
    }
    for (auto all = Types::All(); known.listedTypes < all.size(); ++known.listedTypes) {
        const Type* type = all[known.listedTypes];
        known.programTypes.emplace(TypeRegistry::IdOf(*type), type);
    }
    auto found = known.programTypes.find(typeID);
    return found == known.programTypes.end() ? nullptr : found->second;
}

} // namespace

const TypeVersionInfo& TypeRecord::GetVersion(int32_t version) const {
    if (version == 0 && current) return *current;
    if (version == 0 && !versions.empty()) return *versions.back();
    if (current && current->version == version) return *current;
    for (const TypeVersionInfo* known : versions)
        if (known->version == version) return *known;
    throw SerializedVersionNotFoundException("type " + fullName + " does not have a version " +
                                             std::to_string(version));
}

const TypeVersionInfo& TypeRecord::GetCurrentVersion() const {
    if (current) return *current;
    throw SerializationException("handler for type " + fullName + " does not have a valid current version");
}

namespace TypeRegistry {

std::recursive_mutex& Lock() { return TheRegistry().lock; }

int32_t IdOf(const Type& type) {
    const auto* markup = type.FindMarkup<SerializedType>();
    if (markup && markup->typeID) TypeNames::Register(type.FullName(), markup->typeID);
    return TypeNames::IdOf(type.FullName());
}

// Needs the lock.
static TypeRecord* FindOrDescribe(const Type& type) {
    Known& known = Now();
    if (auto found = known.byType.find(&type); found != known.byType.end()) {
        CompleteWaiting(); // a failure may have left incomplete versions
        return found->second;
    }
    if (!CanBeStored(type)) return known.byType[&type] = nullptr;

    IdOf(type); // registers the type's own id, if it has one
    TypeRecord& record = FindOrAdd(type.FullName());
    if (record.type) throw SerializationException("two types are called " + type.FullName());
    record.type = &type;
    known.byType[&type] = &record;
    BeginVersion(MakeCurrent(AddVersion(record, record.versions.empty() ? 1 : record.versions.back()->version)));
    Complete(*record.current);
    return &record;
}

TypeRecord* Find(const Type& type) {
    auto& found = FoundHere().byType;
    if (const auto known = found.find(&type); known != found.end()) return known->second;
    std::lock_guard lock(Lock());
    TypeRecord* const record = FindOrDescribe(type);
    if (Now().IsComplete()) found.emplace(&type, record);
    return record;
}

// Needs the lock.
static TypeRecord* FindNamed(int32_t typeID) {
    Known& known = Now();
    const auto found = known.byID.find(typeID);
    TypeRecord* const named = found == known.byID.end() ? nullptr : found->second;
    if (named && named->type) return named;
    // A type that is only known by name so far, because recorded versions mention it, may still be one of the
    // program's.
    const Type* type = FindProgramType(typeID);
    TypeRecord* const own = type ? Find(*type) : nullptr;
    return own ? own : named;
}

TypeRecord* Find(int32_t typeID) {
    auto& found = FoundHere().byID;
    if (const auto known = found.find(typeID); known != found.end()) return known->second;
    std::lock_guard lock(Lock());
    TypeRecord* const record = FindNamed(typeID);
    if (record && record->type && Now().IsComplete()) found.emplace(typeID, record);
    return record;
}

TypeRecord* Announce(const Type& type) {
    std::lock_guard lock(Lock());
    std::vector<const Type*>& announced = TheRegistry().announced;
    if (std::find(announced.begin(), announced.end(), &type) == announced.end()) announced.push_back(&type);
    return Find(type);
}

const std::vector<const Type*>& Announced() { return TheRegistry().announced; }

TypeRecord& Get(const Type& type) {
    if (TypeRecord* record = Find(type)) return *record;
    throw SerializationException("unable to find type handler for type " + type.FullName());
}

const TypeVersionInfo& CurrentVersion(const Type& type) { return Get(type).GetCurrentVersion(); }

TypeRecord& FindOrAdd(std::string_view fullName) {
    std::lock_guard lock(Lock());
    Known& known = Now();
    const int32_t typeID = TypeNames::Register(fullName);
    if (auto found = known.byID.find(typeID); found != known.byID.end()) return *found->second;
    TypeRecord& record = known.records.emplace_back();
    record.fullName = fullName;
    record.typeID = typeID;
    record.index = static_cast<uint32_t>(known.inOrder.size());
    known.inOrder.push_back(&record);
    known.byID.emplace(typeID, &record);
    return record;
}

TypeVersionInfo& AddVersion(TypeRecord& record, int32_t version) {
    std::lock_guard lock(Lock());
    TypeVersionInfo& added = Now().versions.emplace_back();
    added.record = &record;
    added.type = record.type;
    added.fullName = record.fullName;
    added.typeID = record.typeID;
    added.version = version;
    return added;
}

TypeVersionInfo& MakeCurrent(TypeVersionInfo& version) {
    if (version.record->current) version.record->current->isCurrent = false;
    version.isCurrent = true;
    version.record->current = &version;
    return version;
}

void Complete(TypeVersionInfo& version) {
    std::lock_guard lock(Lock());
    Now().incomplete.push_back(&version);
    CompleteWaiting();
}

const std::vector<TypeRecord*>& All() { return Now().inOrder; }

void UpdateHeaders() {
    std::lock_guard lock(Lock());
    for (TypeRecord* record : All())
        if (record->current) record->current->header = MakeHeader(*record->current);
}

void Clear() {
    std::lock_guard lock(Lock());
    TheRegistry().generations.emplace_back();
}

void SetFailure(std::string message) {
    std::lock_guard lock(Lock());
    Now().failure = std::move(message);
}

void RaiseFailure() {
    std::lock_guard lock(Lock());
    if (!Now().failure.empty()) throw SerializationException(Now().failure);
}

} // namespace TypeRegistry

} // namespace Qz::Serialization
