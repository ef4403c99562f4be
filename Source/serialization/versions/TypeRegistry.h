#pragma once
// All serialized types of the process, with their versions.
//
//     const TypeVersionInfo& players = TypeRegistry::CurrentVersion(TypeOf<Player>());
//     if (TypeRecord* record = TypeRegistry::Find(typeID)) …                     // what stored data names
//     const TypeVersionInfo& declared = TypeRegistry::DeclaredVersion(*field.storage);
//
// A type is made known when it is first asked for: by itself, by a member, or by its number in stored data, which needs
// it in its library's list of types (runtime/types/Types.h). What older builds knew of it is added when the program
// starts. From then on nothing changes but by addition, and everything may be asked for from any thread.
#include "serialization/handlers/TypeHooks.h"
#include "serialization/versions/TypeVersionInfo.h"

#include <mutex>

namespace Qz::Serialization {

struct TypeRecord {
    std::string fullName;
    int32_t typeID = 0;
    uint32_t number = 0;              // from 0 on, without gaps: for tables that keep something a type
    const Type* type = nullptr;       // none for a type known by name alone
    TypeRecord* definition = nullptr; // of an instance of a generic type
    TypeVersionInfo* current = nullptr;
    std::vector<TypeVersionInfo*> versions; // those recorded by earlier builds, and `current` if it is one, ascending
    TypeHooks hooks;                        // of its own markup and that of its base classes
    bool hasHooks = false;                  // whether there are any

    // 0 is the current one, or the newest there is. Raises SerializedVersionNotFoundException.
    const TypeVersionInfo& GetVersion(int32_t version) const;
    const TypeVersionInfo& GetCurrentVersion() const; // raises SerializationException if there is none
};

namespace TypeRegistry {

// Held while anything is added, and by everybody who adds in several steps.
std::recursive_mutex& Lock();

TypeRecord* Find(const Type& type); // null if the type can't be stored
TypeRecord* Find(int32_t typeID);
TypeRecord& Get(const Type& type); // raises SerializationException if the type can't be stored
const TypeVersionInfo& CurrentVersion(const Type& type);

// What a place of that storage is declared as: an optional number is a type of its own, and so is a weak reference.
const TypeVersionInfo& DeclaredVersion(const Storage& storage);
const TypeVersionInfo& DeclaredVersion(const Type& type, Hold hold);
// The same for an argument of a generic type, which may be one that can't be stored.
const TypeVersionInfo& ArgumentVersion(const Type& type, Hold hold);
const TypeVersionInfo& NamedVersion(std::string_view fullName); // of a type that is an argument and nothing else
const TypeVersionInfo& ObjectVersion();                         // where anything may stand
const TypeVersionInfo& ParameterVersion(size_t position);       // of a generic definition
// What dictionaries consist of: members "Key" and "Value".
const TypeVersionInfo& PairVersion(const TypeVersionInfo& key, const TypeVersionInfo& value);

// Those that the header of a stored value names by their parts.
std::string InstanceName(std::string_view definition, const std::vector<const TypeVersionInfo*>& parameters);
const TypeVersionInfo& ArrayVersion(const TypeVersionInfo& element);
const TypeVersionInfo& InstanceVersion(const TypeVersionInfo& definition,
                                       const std::vector<const TypeVersionInfo*>& parameters);

// For types that the program has no type for: makes them known by name.
TypeRecord& FindOrAdd(std::string_view fullName);
// A version without any content yet, which isn't in the record's list.
TypeVersionInfo& AddVersion(TypeRecord& record, int32_t version);
TypeVersionInfo& MakeCurrent(TypeVersionInfo& version);
// Fills a current version from the program's type, if it has one, and makes its header; at once, or as soon as those
// before it are done.
void Complete(TypeVersionInfo& version);

const std::vector<TypeRecord*>& All(); // in the order in which they became known; with the lock
// Headers name versions: to be called when version numbers were changed.
void UpdateHeaders();
// Forgets everything but what others still hold on to. No reader or writer may be at work.
void Clear();
// From now on, until Clear(), nothing can be read or written: that raises a SerializationException with the message.
void SetFailure(std::string message);
void RaiseFailure(); // if there was one

} // namespace TypeRegistry

} // namespace Qz::Serialization
