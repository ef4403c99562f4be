#pragma once
// Which types are versioned: their data outlives the build that wrote it.
//
//     class ContentTypes : public UnversionedNamespace::RegisteredType { … };  // none in this class's namespace is
//     type.Mark(SerializedType().Versioning(SerializedTypeVersioning::Versioned));    // but for this one
//
//     std::vector<std::string> errors;
//     if (!SerializationUtil::ValidateSerialization(errors)) …       // a versioned type that consists of others
//     std::string text = SerializationUtil::CreateMetaData(SerializationUtil::IsVersionedType);
#include "serialization/registration/IRegisteredType.h"
#include "serialization/versions/TypeRegistry.h"

namespace Qz::Serialization {

namespace SerializationUtil {

// Types whose namespaces begin with it aren't versioned, unless they say otherwise. While types are registered.
void RegisterUnversionedNamespace(std::string ns);
bool IsVersionedType(const Type& type);
// Each error names a type that isn't versioned, and what leads to it.
bool ValidateSerialization(std::vector<std::string>& errors);

} // namespace SerializationUtil

struct UnversionedNamespace {
    class RegisteredType : public Object, public IRegisteredType {
    public:
        void OnRegistered() override;
    };
};

} // namespace Qz::Serialization
