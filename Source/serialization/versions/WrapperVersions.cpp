// Versions of serialized types that have no class in the program: optional numbers and records, weak references,
// dictionary entries, parameters of generic definitions, and arguments that aren't serializable.
#include "serialization/versions/TypeRegistry.h"

namespace Qz::Serialization::TypeRegistry {

namespace {

// Returns the instance of the generic type with these parameters. Creates both if they don't exist yet.
TypeVersionInfo& InstanceOf(std::string_view name, int32_t number, std::vector<const TypeVersionInfo*> parameters) {
    std::lock_guard lock(Lock());
    TypeRecord& record = FindOrAdd(InstanceName(name, parameters));
    if (record.current) return *record.current;

    TypeRecord& definition = FindOrAdd(name);
    if (!definition.current) {
        TypeVersionInfo& version = MakeCurrent(AddVersion(definition, number));
        version.isGeneric = version.isGenericDefinition = true;
        version.definition = &version;
        for (size_t i = 0; i < parameters.size(); ++i) version.parameters.push_back(&ParameterVersion(i));
    }
    record.definition = &definition;
    TypeVersionInfo& version = MakeCurrent(AddVersion(record, number));
    version.isGeneric = version.isValueType = true;
    version.definition = definition.current;
    version.parameters = std::move(parameters);
    return version;
}

void AddMember(TypeVersionInfo& version, std::string name, size_t parameter) {
    version.members.push_back(
        {.name = std::move(name), .depth = 0, .kind = MemberKind::Property, .version = version.parameters[parameter]});
}

const TypeVersionInfo& NullableVersion(const TypeVersionInfo& content) {
    TypeVersionInfo& version = InstanceOf("System.Nullable`1", 1, {&content});
    if (!version.members.empty()) return version;
    version.isAssignableFromNull = true;
    AddMember(version, "Value", 0);
    Complete(version);
    return version;
}

const TypeVersionInfo& WeakVersion(const TypeVersionInfo& target) {
    TypeVersionInfo& version = InstanceOf("Qz.Serialization.WeakSerializedRef`1", 0, {&target});
    if (version.isBuiltin) return version;
    version.isBuiltin = true;
    Complete(version);
    return version;
}

} // namespace

const TypeVersionInfo& PairVersion(const TypeVersionInfo& key, const TypeVersionInfo& value) {
    TypeVersionInfo& version = InstanceOf("System.Collections.Generic.KeyValuePair`2", 1, {&key, &value});
    if (!version.members.empty()) return version;
    AddMember(version, "Key", 0);
    AddMember(version, "Value", 1);
    Complete(version);
    return version;
}

static const TypeVersionInfo& HeldVersion(const TypeVersionInfo& version, Hold hold) {
    if (hold == Hold::Weakly) return WeakVersion(version);
    const bool canBeNullable = version.isValueType || version.isGenericParameter;
    return hold == Hold::Optional && canBeNullable ? NullableVersion(version) : version;
}

const TypeVersionInfo& DeclaredVersion(const Type& type, Hold hold) {
    static constexpr const Type* cParameters[] = {&TypeOf<Param<0>>(), &TypeOf<Param<1>>(), &TypeOf<Param<2>>(),
                                                  &TypeOf<Param<3>>(), &TypeOf<Param<4>>(), &TypeOf<Param<5>>(),
                                                  &TypeOf<Param<6>>(), &TypeOf<Param<7>>()};
    if (type.Kind() == TypeKind::GenericParameter)
        for (size_t i = 0; i < std::size(cParameters); ++i)
            if (cParameters[i] == &type) return HeldVersion(ParameterVersion(i), hold);
    return HeldVersion(CurrentVersion(type), hold);
}

const TypeVersionInfo& NamedVersion(std::string_view fullName) {
    std::lock_guard lock(Lock());
    TypeRecord& record = FindOrAdd(fullName);
    if (!record.current) Complete(MakeCurrent(AddVersion(record, 1)));
    return *record.current;
}

const TypeVersionInfo& ArgumentVersion(const Type& type, Hold hold) {
    if (type.Kind() == TypeKind::GenericParameter || Find(type)) return DeclaredVersion(type, hold);
    return HeldVersion(NamedVersion(type.FullName()), hold);
}

const TypeVersionInfo& DeclaredVersion(const Storage& storage) { return DeclaredVersion(*storage.type, storage.hold); }

const TypeVersionInfo& ObjectVersion() { return CurrentVersion(TypeOf<Object>()); }

const TypeVersionInfo& ParameterVersion(size_t position) {
    std::lock_guard lock(Lock());
    TypeRecord& record = FindOrAdd("T" + std::to_string(position));
    if (!record.current) MakeCurrent(AddVersion(record, 0)).isGenericParameter = true;
    return *record.current;
}

} // namespace Qz::Serialization::TypeRegistry
