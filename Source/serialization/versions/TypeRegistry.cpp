#include "serialization/versions/TypeRegistry.h"

#include "core/logging/QzLogger.h"
#include "runtime/types/Types.h"
#include "serialization/Markup.h"
#include "serialization/SerializationException.h"
#include "serialization/Versioning.h"
#include "serialization/versions/BuildVersion.h"
#include "serialization/versions/BuiltinTypes.h"
#include "serialization/versions/TypeNames.h"

#include <algorithm>
#include <deque>
#include <unordered_map>

namespace Qz::Serialization {

namespace {

// All types and versions that were added between two calls of Clear().
struct Generation {
    std::deque<TypeRecord> records;
    std::deque<TypeVersionInfo> versions;
    std::vector<TypeRecord*> inOrder;
    std::unordered_map<const Type*, TypeRecord*> byType; // null if the type isn't serializable
    std::unordered_map<int32_t, TypeRecord*> byID;
    std::unordered_map<int32_t, const Type*> programTypes; // builtin and announced types, and Types::All()
    size_t listedTypes = 0;                                // number of Types::All() entries in `programTypes`
    std::deque<TypeVersionInfo*> incomplete;
    std::vector<TypeVersionInfo*> withoutHeader;
    bool isCompleting = false;
    std::string failure;

    bool IsComplete() const { return !isCompleting && incomplete.empty() && withoutHeader.empty(); }
};

struct Registry {
    std::recursive_mutex lock;
    std::vector<const Type*> announced;
    std::deque<Generation> generations{1}; // old ones are kept, because code may still have pointers to them
};

Registry& TheRegistry() {
    static Registry registry;
    return registry;
}
Generation& CurrentGeneration() { return TheRegistry().generations.back(); }

// Caches the types that one thread has looked up. Without this cache, the threads of a server would contend for the
// lock. Entries never become outdated, because the registry only grows.
struct ThreadCache {
    const Generation* generation = nullptr;
    std::unordered_map<const Type*, TypeRecord*> byType;
    std::unordered_map<int32_t, TypeRecord*> byID;
};
ThreadCache& GetThreadCache() {
    // Deleted when the thread ends. Calls after that, during process shutdown, create a new cache.
    static thread_local ThreadCache* sCache = nullptr;
    static thread_local struct End {
        ~End() { delete std::exchange(sCache, nullptr); }
    } sEnd;
    if (!sCache) sCache = new ThreadCache;
    if (sCache->generation != &CurrentGeneration()) *sCache = {.generation = &CurrentGeneration()};
    return *sCache;
}

// Completes all queued versions. The types of their members are added to the queue, so cycles and long chains need no
// recursion.
void CompleteWaitingVersions() {
    Generation& generation = CurrentGeneration();
    if (generation.isCompleting) return;
    generation.isCompleting = true;
    struct Done {
        bool& flag;
        ~Done() { flag = false; }
    } done{generation.isCompleting};
    while (!generation.incomplete.empty()) {
        TypeVersionInfo* version = generation.incomplete.front();
        CompleteVersion(*version);
        generation.incomplete.pop_front();
        generation.withoutHeader.push_back(version);
    }
    for (TypeVersionInfo* version : generation.withoutHeader) version->header = MakeHeader(*version);
    generation.withoutHeader.clear();
}

const Type* FindProgramType(int32_t typeID) {
    Generation& generation = CurrentGeneration();
    if (generation.programTypes.empty()) { // builtin and announced types aren't in Types::All()
        for (const BuiltinType& builtin : BuiltinTypes())
            generation.programTypes.emplace(TypeRegistry::IdOf(*builtin.type), builtin.type);
        for (const Type* type : TheRegistry().announced)
            generation.programTypes.emplace(TypeRegistry::IdOf(*type), type);
    }
    for (auto all = Types::All(); generation.listedTypes < all.size(); ++generation.listedTypes) {
        const Type* type = all[generation.listedTypes];
        generation.programTypes.emplace(TypeRegistry::IdOf(*type), type);
    }
    auto found = generation.programTypes.find(typeID);
    return found == generation.programTypes.end() ? nullptr : found->second;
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

// The caller must hold the lock.
static TypeRecord* FindOrDescribe(const Type& type) {
    Generation& generation = CurrentGeneration();
    if (auto found = generation.byType.find(&type); found != generation.byType.end()) {
        CompleteWaitingVersions(); // an earlier failure may have left incomplete versions
        return found->second;
    }
    if (!CanBeStored(type)) return generation.byType[&type] = nullptr;

    IdOf(type); // registers the type's own id, if it has one
    TypeRecord& record = FindOrAdd(type.FullName());
    if (record.type) throw SerializationException("two types are called " + type.FullName());
    if (!type.IsGeneric() && SerializationUtil::IsVersionedType(type) && !FindProgramType(record.typeID))
        Core::QzLogger::LogError("Serialization",
                                 "{0} isn't in its library's list of types (Types.h): players who have such an object "
                                 "can't be loaded after a restart.",
                                 type.FullName());
    record.type = &type;
    generation.byType[&type] = &record;
    BeginVersion(MakeCurrent(AddVersion(record, record.versions.empty() ? 1 : record.versions.back()->version)));
    Complete(*record.current);
    return &record;
}

TypeRecord* Find(const Type& type) {
    auto& cache = GetThreadCache().byType;
    if (const auto known = cache.find(&type); known != cache.end()) return known->second;
    std::lock_guard lock(Lock());
    TypeRecord* const record = FindOrDescribe(type);
    if (CurrentGeneration().IsComplete()) cache.emplace(&type, record);
    return record;
}

// The caller must hold the lock.
static TypeRecord* FindByID(int32_t typeID) {
    Generation& generation = CurrentGeneration();
    const auto found = generation.byID.find(typeID);
    TypeRecord* const named = found == generation.byID.end() ? nullptr : found->second;
    if (named && named->type) return named;
    // A type that recorded versions have added by name may still exist in the program.
    const Type* type = FindProgramType(typeID);
    TypeRecord* const own = type ? Find(*type) : nullptr;
    return own ? own : named;
}

TypeRecord* Find(int32_t typeID) {
    auto& cache = GetThreadCache().byID;
    if (const auto known = cache.find(typeID); known != cache.end()) return known->second;
    std::lock_guard lock(Lock());
    TypeRecord* const record = FindByID(typeID);
    if (record && record->type && CurrentGeneration().IsComplete()) cache.emplace(typeID, record);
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
    Generation& generation = CurrentGeneration();
    const int32_t typeID = TypeNames::Register(fullName);
    if (auto found = generation.byID.find(typeID); found != generation.byID.end()) return *found->second;
    TypeRecord& record = generation.records.emplace_back();
    record.fullName = fullName;
    record.typeID = typeID;
    record.index = static_cast<uint32_t>(generation.inOrder.size());
    generation.inOrder.push_back(&record);
    generation.byID.emplace(typeID, &record);
    return record;
}

TypeVersionInfo& AddVersion(TypeRecord& record, int32_t version) {
    std::lock_guard lock(Lock());
    TypeVersionInfo& added = CurrentGeneration().versions.emplace_back();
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
    CurrentGeneration().incomplete.push_back(&version);
    CompleteWaitingVersions();
}

const std::vector<TypeRecord*>& All() { return CurrentGeneration().inOrder; }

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
    CurrentGeneration().failure = std::move(message);
}

void RaiseIfFailed() {
    std::lock_guard lock(Lock());
    if (!CurrentGeneration().failure.empty()) throw SerializationException(CurrentGeneration().failure);
}

} // namespace TypeRegistry

} // namespace Qz::Serialization
