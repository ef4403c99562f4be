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
Registration& TheRegistration() { // the caller must hold TypeRegistry::Lock()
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

// Registers the types described in lower layers, so that serialized data can refer to them.
void RegisterLowerLayerTypes() {
    using namespace Core::Collections;
    using namespace Core::Math;
    Types::Register({&TypeOf<std::vector<Param<0>>>(), &TypeOf<HashSet<Param<0>>>(),
                     &TypeOf<Dictionary<Param<0>, Param<1>>>(), &TypeOf<SortedList<Param<0>, Param<1>>>()});
    for (const TypeLayout& layout : Layouts()) Types::Register({layout.type});
    // Stats refer to these types only through their base classes, so no member is declared with them.
    Types::Register({&TypeOf<AccumulatedQuantityOf<FixedPointNumber>>(), &TypeOf<AccumulatedQuantityOf<int32_t>>(),
                     &TypeOf<PrioritizedQuantityOf<FixedPointNumber>>(), &TypeOf<PrioritizedQuantityOf<int32_t>>()});
}

void CallOnRegistered() {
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

// Adds all serializable types of the program. Instances of generic types are added with the types that contain them.
void AddProgramTypes() {
    const std::vector<const Type*> all(Types::All().begin(), Types::All().end());
    for (const Type* type : all)
        if ((!type->IsGeneric() || type->IsGenericDefinition()) &&
            (type->FindMarkup<SerializedType>() || FindLayout(*type)))
            Find(*type);
    for (const Type* type : Announced()) Find(*type);
    // Recorded versions may need optional values, weak references and pairs even if no current type uses them.
    DeclaredVersion(TypeOf<int32_t>(), Hold::Optional);
    DeclaredVersion(TypeOf<Object>(), Hold::Weakly);
    PairVersion(ObjectVersion(), ObjectVersion());
}

void Register(const JsonObject* metadata) {
    Clear();
    RegisterLowerLayerTypes();
    CallOnRegistered();
    AddProgramTypes();
    VersionData data = metadata ? CreateVersionData(*metadata) : VersionData();
    CheckAndSortRecords(data);
    LatestRecords latest;
    for (const auto& [typeName, records] : data) {
        const int32_t typeID = TypeNames::Register(typeName);
        Find(typeID); // registers the program's type of that name, if there is one
        latest.emplace(typeID, &records.back());
    }
    AssignVersionNumbers(latest, TheRegistration().overrides);
    AddRecordedVersions(data);
    UpdateHeaders();
}

// Runs `registration`. If it fails, all reading and writing is disabled, because types might have wrong versions.
void RunRegistration(const std::function<void()>& registration) {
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
    RunRegistration([&] { Register(metadata); });
}

void RegisterSerializedTypes() {
    RunRegistration([] {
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
