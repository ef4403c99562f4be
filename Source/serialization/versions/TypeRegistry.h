#pragma once
// The registry of all serializable types and their versions.
//
//     const TypeVersionInfo& players = TypeRegistry::CurrentVersion(TypeOf<Player>());
//     if (TypeRecord* record = TypeRegistry::Find(typeID)) …                     // a type id from serialized data
//     const TypeVersionInfo& declared = TypeRegistry::DeclaredVersion(*field.storage);
//
// Types are registered on first use: when the type itself or a type that contains it is looked up, or when serialized
// data contains its id. An id can only be resolved if a library has listed the type (runtime/types/Types.h). Versions
// from older builds are added during startup (registration/RegisterTypes.h). After that, the registry only grows, and
// is thread-safe.
#include "serialization/handlers/TypeHooks.h"
#include "serialization/versions/TypeVersionInfo.h"

#include <mutex>

namespace Qz::Serialization {

struct TypeRecord {
    std::string fullName;
    int32_t typeID = 0;
    uint32_t index = 0;               // consecutive index, for tables with an entry for each type
    const Type* type = nullptr;       // null if only the name of the type is known
    TypeRecord* definition = nullptr; // generic definition of an instance, otherwise null
    TypeVersionInfo* current = nullptr;
    std::vector<TypeVersionInfo*> versions; // recorded versions in ascending order; may contain `current`
    TypeHooks hooks;                        // from the markup of the type and its base classes
    bool hasHooks = false;

    // Returns the version with this number. 0 stands for the current version, or for the newest one if there is no
    // current version. Throws SerializedVersionNotFoundException.
    const TypeVersionInfo& GetVersion(int32_t version) const;
    const TypeVersionInfo& GetCurrentVersion() const; // throws SerializationException if there is none
};

namespace TypeRegistry {

// Guards the registry. Hold this lock while you add something in several steps.
std::recursive_mutex& Lock();

int32_t IdOf(const Type& type);     // id in serialized data; even types that aren't serializable have one
TypeRecord* Find(const Type& type); // null if the type isn't serializable
TypeRecord* Find(int32_t typeID);
// Registers a type that no library has listed, so that serialized data can refer to it from now on. The type stays
// known when types are registered again.
TypeRecord* Announce(const Type& type);
const std::vector<const Type*>& Announced(); // the caller must hold the lock
TypeRecord& Get(const Type& type);           // throws SerializationException if the type isn't serializable
const TypeVersionInfo& CurrentVersion(const Type& type);

// Returns the version for a member or element with this storage. Optional numbers and weak references have versions of
// their own.
const TypeVersionInfo& DeclaredVersion(const Storage& storage);
const TypeVersionInfo& DeclaredVersion(const Type& type, Hold hold);
// Like DeclaredVersion(), but for an argument of a generic type. The argument may be a type that isn't serializable.
const TypeVersionInfo& ArgumentVersion(const Type& type, Hold hold);
const TypeVersionInfo& NamedVersion(std::string_view fullName); // for a type that only occurs as an argument
const TypeVersionInfo& ObjectVersion();                         // for a member that may hold any value
const TypeVersionInfo& ParameterVersion(size_t position);       // for a parameter of a generic definition
// Returns the version for an entry of a dictionary, with the members "Key" and "Value".
const TypeVersionInfo& PairVersion(const TypeVersionInfo& key, const TypeVersionInfo& value);

// Arrays and instances of generic types. Serialized data identifies them by their parts.
std::string InstanceName(std::string_view definition, const std::vector<const TypeVersionInfo*>& parameters);
const TypeVersionInfo& ArrayVersion(const TypeVersionInfo& element);
const TypeVersionInfo& InstanceVersion(const TypeVersionInfo& definition,
                                       const std::vector<const TypeVersionInfo*>& parameters);

// Finds the type with this name, or adds it. The program needn't have such a type.
TypeRecord& FindOrAdd(std::string_view fullName);
// Creates an empty version, without adding it to `record.versions`.
TypeVersionInfo& AddVersion(TypeRecord& record, int32_t version);
TypeVersionInfo& MakeCurrent(TypeVersionInfo& version);
// Completes a current version from the program's type, if there is one, and creates its header. If other versions are
// being completed, this one is queued.
void Complete(TypeVersionInfo& version);

const std::vector<TypeRecord*>& All(); // in registration order; the caller must hold the lock
// Must be called after version numbers have changed, because headers contain them.
void UpdateHeaders();
// Removes all types and versions. Pointers to them stay valid. No reader or writer may be active.
void Clear();
// Disables all reading and writing until Clear(): every attempt throws a SerializationException with this message.
void SetFailure(std::string message);
void RaiseIfFailed(); // throws if SetFailure() was called

} // namespace TypeRegistry

} // namespace Qz::Serialization
