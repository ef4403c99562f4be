#include "serialization/registration/RecordedVersions.h"

#include "core/logging/QzLogger.h"
#include "runtime/types/Describe.h"
#include "runtime/types/Types.h"
#include "serialization/SerializationException.h"
#include "serialization/transforms/VersionTypeData.h"
#include "serialization/versions/BuiltinTypes.h"
#include "serialization/versions/GenericVersions.h"
#include "serialization/versions/TypeNames.h"

#include <algorithm>
#include <deque>
#include <unordered_set>

namespace Qz::Serialization {

namespace {

void CheckAndRegisterID(const VersionRecord& record) {
    auto raise = [](std::string message) { throw SerializationDataException(std::move(message)); };
    auto raiseNamed = [&](const std::string& message) {
        raise(message + " (type_name = " + record.typeName + ", type_version = " + std::to_string(*record.typeVersion) +
              ")");
    };
    if (record.typeName.empty()) {
        if (!record.typeID) raise("no 'type_name' or 'type_id'");
        const std::string id = "type_id = " + std::to_string(*record.typeID);
        if (!record.typeVersion) raise("no 'type_name' or 'type_version' defined in data (" + id + ")");
        raise("no 'type_name' defined in data (" + id + ", type_version = " + std::to_string(*record.typeVersion) +
              ")");
    }
    if (!record.typeVersion) raise("no 'type_version' defined in data (type_name = " + record.typeName + ")");
    if (!record.typeID) raiseNamed("no 'type_id' defined in data");
    // A type's id can differ from the hash of its name. If the program no longer has the type, only its records contain
    // the id.
    const int32_t idOfName = TypeNames::IdOf(record.typeName);
    if (idOfName != *record.typeID && !TypeNames::Find(idOfName)) TypeNames::Register(record.typeName, *record.typeID);
    if (const int32_t id = TypeNames::Register(record.typeName); id != *record.typeID)
        raiseNamed("type_id " + std::to_string(*record.typeID) + " does not match required id " + std::to_string(id));
}

// Types::Find() may not know builtin types, such as numbers.
const Type* FindType(const std::string& fullName) {
    for (const BuiltinType& builtin : BuiltinTypes())
        if (builtin.type->FullName() == fullName) return builtin.type;
    return Types::Find(fullName);
}

class VersionFiller {
public:
    VersionFiller(TypeVersionInfo& version, const VersionRecord& record) : _version(version), _record(record) {}

    void FillFlags() {
        _version.fullName = _record.typeName;
        _version.typeID = *_record.typeID;
        _version.type = FindProgramType();
        _version.isInterface = _record.isInterface;
        _version.isCollection = _record.isCollectionType;
        _version.isValueType = _record.isValueType;
        _version.isAssignableFromNull = _record.isAssignableFromNull;
        _version.isGeneric = _version.isGenericDefinition = _record.isGenericTypeDefinition;
        if (_record.isGenericTypeDefinition) _version.definition = &_version;
        for (int32_t i = 0; i < _record.genericParameterCount; ++i)
            _version.parameters.push_back(&TypeRegistry::ParameterVersion(static_cast<size_t>(i)));
        if (!_record.enum_) return;
        _version.isEnum = _version.isValueType = true;
        _version.enumeration = std::make_unique<EnumerationData>();
        _version.enumeration->underlying = FindType(_record.enum_->underlyingType);
        _version.enumeration->defaultValue = _record.enum_->defaultValue;
        _version.enumeration->isFlags = _record.enum_->flags;
        _version.enumeration->values = _record.enum_->values;
    }

    void FillReferences() {
        if (_record.enum_ && !_record.members.empty())
            throw SerializationException(_version.FormatError("enums cannot have member data"));
        for (size_t i = 0; i < _record.members.size(); ++i) AddMember(_record.members[i], i);
        if (_record.nextTypeVersion) _version.next = &Find(*_record.nextTypeVersion);
        if (_record.baseTypeVersion) _version.base = &Find(*_record.baseTypeVersion);
        if (_record.elementTypeVersion) _version.element = &Find(*_record.elementTypeVersion);
        for (const TypeReference& interface : _record.interfaceTypeVersions)
            _version.interfaces.push_back(&Find(interface));
        if (!_record.versionTypeData.IsNull()) SetTypeDataLoader(_version, _record.versionTypeData);
    }

private:
    const Type* FindProgramType() const {
        if (_record.assemblyQualifiedName.empty()) return nullptr;
        if (const Type* type = FindType(_record.assemblyQualifiedName)) return type;
        if (_version.record->type)
            Core::QzLogger::LogWarning("Serialization",
                                       "unable to find a type for \"{0}\" but did resolve a type through its type "
                                       "handler",
                                       _record.assemblyQualifiedName);
        return _version.record->type;
    }

    void AddMember(const MemberRecord& from, size_t index) {
        auto raise = [&](const char* message) {
            throw SerializationDataException(_version.FormatError("members[" + std::to_string(index) + "]" + message));
        };
        if (from.name.empty()) raise(".name cannot be null or empty");
        if (!from.type.empty() && from.type != "Field" && from.type != "Property")
            raise(".type must be either 'Field' or 'Property'");
        if (!from.typeVersion) raise(".type_version not defined");

        MemberVersionInfo member{.name = from.name, .depth = from.declaringTypeDepth.value_or(-1)};
        const Type* level = _version.type;
        for (int32_t i = 0; level && i < member.depth; ++i) level = level->Base();
        if (level && from.type == "Field") member.field = level->FindField(from.name);
        if (level && from.type == "Property") member.property = level->FindProperty(from.name);
        if (member.field || member.property) member.kind = member.field ? MemberKind::Field : MemberKind::Property;
        member.version = &Find(*from.typeVersion);
        _version.members.push_back(std::move(member));
    }

    static void SetTypeDataLoader(const TypeVersionInfo& version, const JsonValue& data) {
        auto readType = [&version](const JsonValue& type, const std::string& path) -> const TypeVersionInfo& {
            const MetadataPlace record(version.fullName, version.version);
            return FindVersion(TypeReference::FromData(type, record.Key(path)), version.parameters);
        };
        VersionTypeData::SetLoader(version, [&version, data, readType] {
            return VersionTypeData::FromJson(data, version, "version_type_data", readType);
        });
    }

    const TypeVersionInfo& Find(const TypeReference& reference) const {
        return FindVersion(reference, _version.parameters);
    }

    TypeVersionInfo& _version;
    const VersionRecord& _record;
};

const TypeVersionInfo* LastOf(const TypeVersionInfo& version) {
    std::unordered_set<const TypeVersionInfo*> seen;
    const TypeVersionInfo* last = &version;
    while (last->next && seen.insert(last).second) last = last->next;
    return last;
}

// Links each version to the next one of its type, unless its record names another type as the replacement. If this
// build has the replaced type but not the replacement, the replacement is ignored, because it comes from an earlier or
// later build.
void LinkVersions(const VersionData& data) {
    struct Replaced {
        TypeVersionInfo* version;
        const TypeVersionInfo *newer, *current;
    };
    std::vector<Replaced> replaced;
    for (const auto& [typeName, records] : data) {
        const TypeRecord& type = TypeRegistry::FindOrAdd(typeName);
        for (size_t i = 0; i < type.versions.size(); ++i) {
            TypeVersionInfo& version = *type.versions[i];
            const TypeVersionInfo* newer = i + 1 < type.versions.size() ? type.versions[i + 1] : type.current;
            if (&version == newer) continue;
            if (!version.next)
                version.next = newer;
            else if (type.current)
                replaced.push_back({&version, newer, type.current});
        }
    }
    for (const auto& [version, newer, current] : replaced)
        if (const TypeVersionInfo* last = LastOf(*version); !last->isCurrent || last == current) version->next = newer;
    // Breaks cycles. If a release was rolled back, two types that this build lacks may name each other as the
    // replacement.
    for (const auto& [typeName, records] : data)
        for (TypeVersionInfo* version : TypeRegistry::FindOrAdd(typeName).versions)
            if (LastOf(*version) == version) version->next = nullptr;
}

} // namespace

void CheckAndSortRecords(VersionData& data) {
    for (auto& [typeName, records] : data) {
        for (const VersionRecord& record : records) CheckAndRegisterID(record);
        std::sort(records.begin(), records.end(),
                  [](const VersionRecord& a, const VersionRecord& b) { return a.typeVersion < b.typeVersion; });
        for (size_t i = 1; i < records.size(); ++i)
            if (records[i].typeVersion == records[i - 1].typeVersion)
                throw SerializationException("duplicate type version: " + typeName);
    }
}

void AddRecordedVersions(const VersionData& data) {
    std::deque<VersionFiller> added;
    for (const auto& [typeName, records] : data) {
        TypeRecord& type = TypeRegistry::FindOrAdd(typeName);
        if (type.current && type.current->isInterface) { // interfaces have only one version
            type.versions = {type.current};
            continue;
        }
        for (const VersionRecord& record : records) {
            if (type.current && type.current->version == *record.typeVersion) {
                type.versions.push_back(type.current);
                continue;
            }
            TypeVersionInfo& version = TypeRegistry::AddVersion(type, *record.typeVersion);
            type.versions.push_back(&version);
            added.emplace_back(version, record).FillFlags();
        }
    }
    TypeRegistry::AddTogether([&] {
        for (VersionFiller& each : added) each.FillReferences();
        LinkVersions(data);
    });
}

} // namespace Qz::Serialization
