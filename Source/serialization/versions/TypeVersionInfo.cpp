#include "serialization/versions/TypeVersionInfo.h"

#include "serialization/versions/BuiltinTypes.h"
#include "serialization/versions/TypeRegistry.h"

#include <algorithm>

namespace Qz::Serialization {

const int32_t* EnumerationData::FindValue(std::string_view name) const {
    for (const auto& [known, value] : values)
        if (known == name) return &value;
    return nullptr;
}

const std::string* EnumerationData::FindName(int32_t value) const {
    for (auto entry = values.rbegin(); entry != values.rend(); ++entry)
        if (entry->second == value) return &entry->first;
    return nullptr;
}

bool EnumerationData::operator==(const EnumerationData& other) const {
    return underlying == other.underlying && values.size() == other.values.size() &&
           std::is_permutation(values.begin(), values.end(), other.values.begin());
}

bool TypeVersionInfo::IsCurrent() const { return isArray ? element->IsCurrent() : isCurrent; }

const Type* TypeVersionInfo::ProgramType() const {
    for (const TypeVersionInfo* each = this; each; each = each->next)
        if (each->type) return each->type;
    return nullptr;
}

// Returns whether the version, a newer one, or any of their base classes and interfaces has this type id.
static bool IsA(const TypeVersionInfo& version, int32_t typeID) {
    for (const TypeVersionInfo* newer = &version; newer; newer = newer->next)
        for (const TypeVersionInfo* level = newer; level; level = level->base) {
            if (level->typeID == typeID) return true;
            for (const TypeVersionInfo* interface : level->interfaces)
                if (interface->typeID == typeID) return true;
        }
    return false;
}

bool TypeVersionInfo::IsAssignableFrom(const TypeVersionInfo* other) const {
    if (!other) return false;
    if (ProgramType() == &TypeOf<Object>() || IsA(*other, typeID)) return true;
    // If another type has replaced this one, objects of that type are accepted, too. Otherwise, if a class was renamed
    // temporarily, its objects would be lost when the versions of their owner are converted.
    const TypeVersionInfo* last = this;
    while (last->next) last = last->next;
    return last->typeID != typeID && IsA(*other, last->typeID);
}

int32_t TypeVersionInfo::FindMember(std::string_view name) const {
    int32_t found = -1;
    for (size_t i = 0; i < members.size(); ++i)
        if (members[i].name == name && (found < 0 || members[i].depth <= members[static_cast<size_t>(found)].depth))
            found = static_cast<int32_t>(i);
    return found;
}

int32_t TypeVersionInfo::FindMember(std::string_view name, int32_t depth) const {
    for (size_t i = members.size(); i-- > 0;)
        if (members[i].depth == depth && members[i].name == name) return static_cast<int32_t>(i);
    return -1;
}

TypeVersionKey TypeVersionInfo::Key() const {
    if (isArray) return TypeVersionKey::ArrayOf(element->Key());
    TypeVersionKey key{typeID, version, {}};
    if (!isGenericDefinition)
        for (const TypeVersionInfo* parameter : parameters) key.parameters.push_back(parameter->Key());
    return key;
}

std::string_view SimpleName(std::string_view fullName) {
    const size_t dot = fullName.rfind('.');
    std::string_view name = dot == fullName.npos ? fullName : fullName.substr(dot + 1);
    return name.substr(0, name.find('`'));
}

namespace {

// Returns "name<first, second>". `nameOf` returns the name of each parameter.
template<class NameOf>
std::string WithParameters(std::string name, const std::vector<const TypeVersionInfo*>& parameters,
                           const NameOf& nameOf) {
    for (size_t i = 0; i < parameters.size(); ++i) name += (i ? ", " : "<") + nameOf(*parameters[i]);
    return name + '>';
}

} // namespace

std::string TypeVersionInfo::TypeName() const {
    if (isArray) return element->TypeName() + "[]";
    const BuiltinType* builtin = isBuiltin && type ? FindBuiltinType(*type) : nullptr;
    if (builtin && !builtin->name.empty()) return std::string(builtin->name);
    if (isGenericDefinition)
        return std::string(SimpleName(fullName)) + '<' + std::string(std::max<size_t>(parameters.size(), 1) - 1, ',') +
               '>';
    if (isGeneric)
        return WithParameters(std::string(SimpleName(definition->fullName)), parameters,
                              [](const TypeVersionInfo& parameter) { return parameter.TypeName(); });
    return std::string(SimpleName(fullName));
}

std::string TypeVersionInfo::VersionName() const {
    if (isArray) return element->VersionName() + "[]";
    std::string name = isGeneric && !isGenericDefinition && !isBuiltin
                           ? WithParameters(definition->fullName, parameters,
                                            [](const TypeVersionInfo& parameter) { return parameter.VersionName(); })
                           : fullName;
    return version == 1 ? name : name + ':' + std::to_string(version);
}

std::string TypeVersionInfo::FormatError(std::string_view message) const {
    return std::string(message) + " (type_name = " + fullName + ", type_version = " + std::to_string(version) + ")";
}

} // namespace Qz::Serialization
