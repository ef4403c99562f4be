#pragma once
// A type is versioned if later builds must be able to read its data. By default, all types are versioned except for
// those in unversioned namespaces. A type's markup overrides this default.
//
//     class ContentTypes : public UnversionedNamespace::RegisteredType { … };  // makes its namespace unversioned
//     type.Mark(SerializedType().Versioning(SerializedTypeVersioning::Versioned));    // makes this type versioned
//
//     std::vector<std::string> errors;
//     if (!SerializationUtil::ValidateSerialization(errors)) …       // a versioned type contains an unversioned one
//     std::string text = SerializationUtil::CreateMetaData(SerializationUtil::IsVersionedType);
#include "serialization/registration/IRegisteredType.h"
#include "serialization/versions/TypeRegistry.h"

namespace Qz::Serialization {

namespace SerializationUtil {

// Makes types unversioned by default if their namespace begins with `ns`. Must be called while types are being
// registered.
void RegisterUnversionedNamespace(std::string ns);
bool IsVersionedType(const Type& type);
// Returns false if a versioned type contains an unversioned one. Each error names the unversioned type and the path of
// members that leads to it.
bool ValidateSerialization(std::vector<std::string>& errors);

} // namespace SerializationUtil

struct UnversionedNamespace {
    class RegisteredType : public Object, public IRegisteredType {
    public:
        void OnRegistered() override;
    };
};

} // namespace Qz::Serialization
