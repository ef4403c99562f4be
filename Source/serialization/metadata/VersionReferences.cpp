#include "serialization/metadata/VersionReferences.h"

#include "serialization/SerializationException.h"
#include "serialization/transforms/VersionTypeData.h"
#include "serialization/versions/TypeNames.h"

namespace Qz::Serialization {

namespace {

TypeReference Refer(const TypeVersionInfo& version, const std::vector<const TypeVersionInfo*>& parameters,
                    const IsVersioned& isVersioned, bool omitVersion) {
    omitVersion = omitVersion || (isVersioned && version.type && !isVersioned(*version.type));
    TypeReference reference;
    const TypeVersionInfo* innermost = &version;
    for (; innermost->isArray; innermost = innermost->element) ++reference.arrayDimensions;

    if (innermost->isGenericParameter) {
        const auto position = std::find(parameters.begin(), parameters.end(), innermost);
        if (position == parameters.end()) throw Exception("generic parameter " + innermost->fullName + " not defined");
        reference.parameter = static_cast<int32_t>(position - parameters.begin());
        return reference;
    }
    const TypeVersionInfo& named = innermost->parameters.empty() ? *innermost : *innermost->definition;
    reference.name = named.fullName;
    reference.typeID = named.typeID;
    if (!omitVersion) reference.version = named.version;
    for (const TypeVersionInfo* argument : innermost->parameters)
        reference.arguments.push_back(Refer(*argument, parameters, isVersioned, omitVersion));
    return reference;
}

} // namespace

TypeReference ReferTo(const TypeVersionInfo& version, const std::vector<const TypeVersionInfo*>& parameters,
                      const IsVersioned& isVersioned) {
    return Refer(version, parameters, isVersioned, false);
}

VersionRecord DescribeLayout(const TypeVersionInfo& version, const IsVersioned& isVersioned) {
    auto refer = [&](const TypeVersionInfo* to, bool omitVersion = false) {
        return to ? std::optional(Refer(*to, version.parameters, isVersioned, omitVersion)) : std::nullopt;
    };
    VersionRecord record{
        .typeName = version.fullName,
        .typeID = version.typeID,
        .typeVersion = version.version,
        .assemblyQualifiedName = version.type ? version.type->FullName() : std::string(),
        .nextTypeVersion = refer(version.next),
        .baseTypeVersion = refer(version.base),
        .elementTypeVersion = refer(version.element),
        .isInterface = version.isInterface,
        .isAssignableFromNull = version.isAssignableFromNull,
        .isCollectionType = version.isCollection,
        .isValueType = version.isValueType,
        .isGenericTypeDefinition = version.isGenericDefinition,
        .genericParameterCount = static_cast<int32_t>(version.parameters.size()),
    };
    if (const EnumerationData* enumeration = version.enumeration.get()) {
        record.enum_ = {enumeration->underlying ? enumeration->underlying->FullName() : std::string(),
                        enumeration->defaultValue, enumeration->isFlags, enumeration->values};
        record.enum_->SortValues();
    }
    static constexpr const char* cKinds[] = {"", "Field", "Property"}; // indexed by MemberKind
    for (const MemberVersionInfo& member : version.members)
        record.members.push_back(
            {member.name, cKinds[static_cast<size_t>(member.kind)], member.depth, refer(member.version)});
    for (const TypeVersionInfo* interface : version.interfaces)
        record.interfaceTypeVersions.push_back(*refer(interface, true));
    return record;
}

VersionRecord DescribeVersion(const TypeVersionInfo& version, const IsVersioned& isVersioned) {
    VersionRecord record = DescribeLayout(version, isVersioned);
    if (const VersionTypeData* blank = VersionTypeData::Of(version))
        record.versionTypeData = blank->ToJson([&](const TypeVersionInfo& type) -> JsonValue {
            return ReferTo(type, version.parameters, isVersioned).ToString();
        });
    return record;
}

// Returns the id of the referenced type. The name takes precedence over `typeID`, because a record that was read later
// may have registered another id for the name.
static std::optional<int32_t> IdOf(const TypeReference& reference) {
    return reference.typeID && !reference.name.empty() ? TypeNames::IdOf(reference.name) : reference.typeID;
}

const TypeVersionInfo& FindVersion(const TypeReference& reference,
                                   const std::vector<const TypeVersionInfo*>& parameters) {
    const TypeVersionInfo* version = nullptr;
    if (reference.parameter) {
        const auto position = static_cast<size_t>(*reference.parameter);
        if (position >= parameters.size())
            throw SerializationDataException("type parameter " + std::to_string(position) + " not defined");
        version = parameters[position];
    } else {
        const std::optional<int32_t> typeID = IdOf(reference);
        if (!typeID) throw SerializationDataException("type.type_id not defined");
        const TypeRecord* record = TypeRegistry::Find(*typeID);
        if (!record)
            throw SerializationException("unable to find handler for type id " + std::to_string(*typeID) +
                                         (reference.name.empty() ? "" : " (" + reference.name + ")"));
        version = &record->GetVersion(reference.version.value_or(0));
        std::vector<const TypeVersionInfo*> arguments;
        for (const TypeReference& argument : reference.arguments) {
            // A type that only occurs as an argument has no record, so it is registered by name.
            const std::optional<int32_t> argumentID = IdOf(argument);
            if (argumentID && !argument.name.empty() && !TypeRegistry::Find(*argumentID))
                TypeRegistry::NamedVersion(argument.name);
            arguments.push_back(&FindVersion(argument, parameters));
        }
        // A generic type without a record that this program doesn't have is only known by its name.
        const bool isOnlyNamed = !version->isGenericDefinition && version->fullName.find('`') != std::string::npos;
        if (!arguments.empty())
            version = isOnlyNamed
                          ? &TypeRegistry::NamedVersion(TypeRegistry::InstanceName(version->fullName, arguments))
                          : &TypeRegistry::InstanceVersion(*version, arguments);
    }
    for (int32_t i = 0; i < reference.arrayDimensions; ++i) version = &TypeRegistry::ArrayVersion(*version);
    return *version;
}

} // namespace Qz::Serialization
