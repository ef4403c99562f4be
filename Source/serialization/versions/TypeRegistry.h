#pragma once
// All serialized types of the process, with their versions.
//
//     const TypeVersionInfo& players = TypeRegistry::CurrentVersion(TypeOf<Player>());
//     if (TypeRecord* record = TypeRegistry::Find(typeID)) …                     // what stored data names
//     const TypeVersionInfo& declared = TypeRegistry::DeclaredVersion(*field.storage);
//
// A type becomes known when it is first needed: when code looks up the type itself or one with such a member, or when
// stored data contains its number. The last only works for types in their library's list (runtime/types/Types.h).
// Versions of older builds are added when the program starts (registration/RegisterTypes.h). From then on the registry
// only grows, and may be used from any thread.
#include "serialization/handlers/TypeHooks.h"
#include "serialization/versions/TypeVersionInfo.h"

#include <mutex>

namespace Qz::Serialization {

struct TypeRecord {
    std::string fullName;
    int32_t typeID = 0;
    uint32_t index = 0;               // from 0 on, without gaps: for tables with an entry for each type
    const Type* type = nullptr;       // null for a type that is only known by name
    TypeRecord* definition = nullptr; // for an instance of a generic type
    TypeVersionInfo* current = nullptr;
    std::vector<TypeVersionInfo*> versions; // the recorded ones, ascending; may contain `current`
    TypeHooks hooks;                        // from its own markup and that of its base classes
    bool hasHooks = false;

    // 0 stands for the current version, or for the newest if there is none. Throws SerializedVersionNotFoundException.
    const TypeVersionInfo& GetVersion(int32_t version) const;
    const TypeVersionInfo& GetCurrentVersion() const; // throws SerializationException if there is none
};

namespace TypeRegistry {

// Hold this lock while you add something in several steps.
std::recursive_mutex& Lock();

int32_t IdOf(const Type& type);     // its number in stored data; types that can't be stored have one, too
TypeRecord* Find(const Type& type); // null if the type can't be stored
TypeRecord* Find(int32_t typeID);
// Makes a type known that isn't in any library's list, so that stored data can name it from now on. It stays known when
// types are registered again.
TypeRecord* Announce(const Type& type);
const std::vector<const Type*>& Announced(); // needs the lock
TypeRecord& Get(const Type& type);           // throws SerializationException if the type can't be stored
const TypeVersionInfo& CurrentVersion(const Type& type);

// The version that describes a member or an element with this storage. Optional numbers and weak references have
// versions of their own.
const TypeVersionInfo& DeclaredVersion(const Storage& storage);
const TypeVersionInfo& DeclaredVersion(const Type& type, Hold hold);
// The same for an argument of a generic type. Such an argument may be a type that can't be stored.
const TypeVersionInfo& ArgumentVersion(const Type& type, Hold hold);
const TypeVersionInfo& NamedVersion(std::string_view fullName); // for a type that is only known as an argument
const TypeVersionInfo& ObjectVersion();                         // for a member that may hold any value
const TypeVersionInfo& ParameterVersion(size_t position);       // for a parameter of a generic definition
// For an entry of a dictionary, with the members "Key" and "Value".
const TypeVersionInfo& PairVersion(const TypeVersionInfo& key, const TypeVersionInfo& value);

// Arrays and instances of generic types. Stored values name them by their parts.
std::string InstanceName(std::string_view definition, const std::vector<const TypeVersionInfo*>& parameters);
const TypeVersionInfo& ArrayVersion(const TypeVersionInfo& element);
const TypeVersionInfo& InstanceVersion(const TypeVersionInfo& definition,
                                       const std::vector<const TypeVersionInfo*>& parameters);

// Makes a type known by its name alone; the program may have no such type any more.
TypeRecord& FindOrAdd(std::string_view fullName);
// Makes a version that is still empty, and isn't in `record.versions` yet.
TypeVersionInfo& AddVersion(TypeRecord& record, int32_t version);
TypeVersionInfo& MakeCurrent(TypeVersionInfo& version);
// Fills a current version from the program's type, if there is one, and makes its header. If others are being filled,
// this one waits for its turn.
void Complete(TypeVersionInfo& version);

const std::vector<TypeRecord*>& All(); // in the order in which they became known; needs the lock
// To be called when version numbers were changed, since headers contain them.
void UpdateHeaders();
// Forgets all types and versions. Pointers to them stay valid. No reader or writer may be at work.
void Clear();
// From now on until Clear(), every attempt to read or write throws a SerializationException with this message.
void SetFailure(std::string message);
void RaiseFailure(); // throws that exception, if a failure was set

} // namespace TypeRegistry

} // namespace Qz::Serialization
