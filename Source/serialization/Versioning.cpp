#include "serialization/Versioning.h"

#include "serialization/Markup.h"
#include "serialization/versions/BuildVersion.h"

#include <algorithm>
#include <unordered_set>

namespace Qz::Serialization {

namespace SerializationUtil {

static std::vector<std::string> sUnversionedNamespaces;

void RegisterUnversionedNamespace(std::string ns) {
    std::lock_guard lock(TypeRegistry::Lock());
    sUnversionedNamespaces.push_back(std::move(ns));
}

bool IsVersionedType(const Type& type) {
    switch (type.Kind()) {
    case TypeKind::Array: return IsVersionedType(*type.ElementType());
    case TypeKind::Interface:
    case TypeKind::Enumeration:
    case TypeKind::GenericParameter: return true;
    default: break;
    }
    const auto* markup = type.FindMarkup<SerializedType>();
    if (markup && markup->versioning != SerializedTypeVersioning::Default)
        return markup->versioning == SerializedTypeVersioning::Versioned;
    std::lock_guard lock(TypeRegistry::Lock());
    auto begins = [&](const std::string& ns) { return type.Namespace().starts_with(ns); };
    return std::none_of(sUnversionedNamespaces.begin(), sUnversionedNamespaces.end(), begins) && CanBeStored(type);
}

namespace {

class Validation {
public:
    // Returns an error that names an unversioned type and the path to it, or an empty string. Each type is checked only
    // once.
    std::string FindError(const TypeVersionInfo& version) {
        if (version.type) {
            if (!_checked.insert(version.type).second) return {};
            if (!IsVersionedType(*version.type)) return version.fullName + " is not a versioned type\n";
        }
        if (version.element)
            if (std::string error = FindError(*version.element); !error.empty())
                return error + "  in " + version.fullName + " ElementType\n";
        for (const MemberVersionInfo& member : version.members) {
            std::string error;
            if (member.version)
                error = FindError(*member.version);
            else if (const Storage* storage = member.GetStorage())
                error = storage->type->FullName() + " is not a versioned type\n";
            if (!error.empty()) return error + "  in " + version.fullName + " Member " + member.name + '\n';
        }
        return {};
    }

private:
    std::unordered_set<const Type*> _checked;
};

} // namespace

bool ValidateSerialization(std::vector<std::string>& errors) {
    std::lock_guard lock(TypeRegistry::Lock());
    errors.clear();
    Validation validation;
    const std::vector<TypeRecord*> records = TypeRegistry::All();
    for (const TypeRecord* record : records) {
        if (!record->type || !record->current || record->current->isBuiltin) continue;
        if (record->type->IsGeneric() && !record->type->IsGenericDefinition()) continue;
        if (!IsVersionedType(*record->type)) continue;
        if (std::string error = validation.FindError(*record->current); !error.empty())
            errors.push_back(std::move(error));
    }
    return errors.empty();
}

} // namespace SerializationUtil

void UnversionedNamespace::RegisteredType::OnRegistered() {
    SerializationUtil::RegisterUnversionedNamespace(std::string(GetType().Namespace()));
}

} // namespace Qz::Serialization
