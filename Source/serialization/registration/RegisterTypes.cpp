#include "serialization/registration/RegisterTypes.h"

#include "core/containers/SortedList.h"
#include "core/logging/QzLogger.h"
#include "core/stats/AccumulatedValue.h"
#include "core/stats/PrioritizedValue.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/collections/HashSet.h"
#include "runtime/types/Types.h"
#include "serialization/Markup.h"
#include "serialization/SerializationException.h"
#include "serialization/Versioning.h"
#include "serialization/metadata/MetadataFiles.h"
#include "serialization/registration/CurrentNumbers.h"
#include "serialization/registration/IRegisteredType.h"
#include "serialization/registration/RecordedVersions.h"
#include "serialization/versions/Layouts.h"
#include "serialization/versions/TypeNames.h"

#include <algorithm>

namespace Qz::Serialization::TypeRegistry {

namespace {

struct Registration {
    ReadShippedFile readFile;
    VersionOverrides overrides;
    bool isDone = false;
};
Registration& TheRegistration() { // needs the registry's lock
    static Registration registration;
    return registration;
}

std::optional<std::string> ReadFile(std::string_view name) {
    const ReadShippedFile& read = TheRegistration().readFile;
    return read ? read(name) : std::nullopt;
}

VersionOverrides ReadOverrides() {
    const std::string bytes = ReadFile("versionData").value_or("");
    int32_t entry[2];
    if (bytes.size() % sizeof entry) throw EndOfStreamException("versionData ends within an entry");
    VersionOverrides overrides;
    for (size_t at = 0; at < bytes.size(); at += sizeof entry) {
        std::memcpy(entry, bytes.data() + at, sizeof entry);
        overrides[entry[0]] = entry[1];
    }
    return overrides;
}

// Lists the types that lower layers describe, so that stored data can name them.
void ListLowerTypes() {
    using namespace Core::Collections;
    using namespace Core::Math;
    Types::Register({&TypeOf<std::vector<Param<0>>>(), &TypeOf<HashSet<Param<0>>>(),
                     &TypeOf<Dictionary<Param<0>, Param<1>>>(), &TypeOf<SortedList<Param<0>, Param<1>>>()});
    for (const TypeLayout& layout : Layouts()) Types::Register({layout.type});
    // Listed here, because no member is declared with them: stats hold them by their base classes.
    Types::Register({&TypeOf<AccumulatedQuantityOf<FixedPointNumber>>(), &TypeOf<AccumulatedQuantityOf<int32_t>>(),
                     &TypeOf<PrioritizedQuantityOf<FixedPointNumber>>(), &TypeOf<PrioritizedQuantityOf<int32_t>>()});
}

void AnnounceTypes() {
    for (const Type* type : Types::All()) {
        if (type->Kind() == TypeKind::Interface || type->IsAbstract() || !type->IsA(TypeOf<IRegisteredType>()))
            continue;
        const auto constructors = type->Constructors();
        if (std::none_of(constructors.begin(), constructors.end(),
                         [](const Constructor& each) { return each.parameters.empty(); }))
            throw Exception("no default constructor for registered type " + type->FullName());
        type->New().As<Ref<IRegisteredType>>()->OnRegistered();
    }
}

// Instances of generic types are added with the types that hold them.
void AddProgramTypes() {
    const std::vector<const Type*> all(Types::All().begin(), Types::All().end());
    for (const Type* type : all)
        if ((!type->IsGeneric() || type->IsGenericDefinition()) &&
            (type->FindMarkup<SerializedType>() || FindLayout(*type)))
            Find(*type);
    for (const Type* type : Announced()) Find(*type);
    // Recorded versions may need optional values, weak references and pairs even if no current type has them.
    DeclaredVersion(TypeOf<int32_t>(), Hold::Optional);
    DeclaredVersion(TypeOf<Object>(), Hold::Weakly);
    PairVersion(ObjectVersion(), ObjectVersion());
}

void Register(const JsonObject* metadata) {
    Clear();
    ListLowerTypes();
    AnnounceTypes();
    AddProgramTypes();
    VersionData data = metadata ? CreateVersionData(*metadata) : VersionData();
    CheckRecords(data);
    LatestRecords latest;
    for (const auto& [typeName, records] : data) {
        const int32_t typeID = TypeNames::Register(typeName);
        Find(typeID); // registers the program's type of that name, if there is one
        latest.emplace(typeID, &records.back());
    }
    DecideCurrentNumbers(latest, TheRegistration().overrides);
    AddRecordedVersions(data);
    UpdateHeaders();
}

// If the registration fails, nothing can be read or written: the types might have wrong versions.
void Attempt(const std::function<void()>& registration) {
    std::lock_guard lock(Lock());
    TheRegistration().isDone = false;
    try {
        registration();
        TheRegistration().isDone = true;
    } catch (...) {
        Clear();
        SetFailure("the serialized types couldn't be registered: " + MessageOf(std::current_exception()));
        throw;
    }
}

} // namespace

void SetShippedFiles(ReadShippedFile read) {
    std::lock_guard lock(Lock());
    TheRegistration().readFile = std::move(read);
}

void RegisterSerializedTypes(const JsonObject* metadata) {
    Attempt([&] { Register(metadata); });
}

void RegisterSerializedTypes() {
    Attempt([] {
        TheRegistration().overrides = ReadOverrides();
        const char* const file = "serialization.json";
        const std::optional<std::string> text = ReadFile(file);
        if (!text) return Register(nullptr);
        const auto metadata = SerializationUtil::LoadMetaData(*text, file);
        if (!metadata) throw SerializationDataException(std::string(file) + " isn't metadata");
        Register(&*metadata);
    });
}

void RunOnceInitialization() {
    std::lock_guard lock(Lock());
    if (TheRegistration().isDone) return;
    try {
        RegisterSerializedTypes();
    } catch (const std::exception&) {
        Core::QzLogger::LogError("Serialization", "Unable to register serialized types. Ex:\n{0}",
                                 MessageOf(std::current_exception()));
    }
}

std::vector<std::string> ListNewVersions() {
    std::lock_guard lock(Lock());
    std::vector<std::string> names;
    for (const TypeRecord* record : All()) {
        const TypeVersionInfo* current = record->current;
        if (!current || !IsRecorded(*record) || !SerializationUtil::IsVersionedType(*record->type)) continue;
        if (std::find(record->versions.begin(), record->versions.end(), current) == record->versions.end())
            names.push_back(current->fullName + ':' + std::to_string(current->version));
    }
    return names;
}

} // namespace Qz::Serialization::TypeRegistry
