#pragma once
// A type is versioned if later builds must be able to read its data. All types are, except for those that say otherwise
// and those in unversioned namespaces.
//
//     class ContentTypes : public UnversionedNamespace::RegisteredType { … };  // no type in its namespace is versioned
//     type.Mark(SerializedType().Versioning(SerializedTypeVersioning::Versioned));    // except for this one
//
//     std::vector<std::string> errors;
//     if (!SerializationUtil::ValidateSerialization(errors)) …       // a versioned type contains an unversioned one
//     std::string text = SerializationUtil::CreateMetaData(SerializationUtil::IsVersionedType);
#include "serialization/registration/IRegisteredType.h"
#include "serialization/versions/TypeRegistry.h"

namespace Qz::Serialization {

namespace SerializationUtil {

// Types whose namespaces begin with `ns` aren't versioned, unless they say otherwise. To be called while types are
// registered.
void RegisterUnversionedNamespace(std::string ns);
bool IsVersionedType(const Type& type);
// Each error names a type that isn't versioned, and the members through which a versioned type contains it.
bool ValidateSerialization(std::vector<std::string>& errors);

} // namespace SerializationUtil

struct UnversionedNamespace {
    class RegisteredType : public Object, public IRegisteredType {
    public:
        void OnRegistered() override;
    };
};

} // namespace Qz::Serialization
