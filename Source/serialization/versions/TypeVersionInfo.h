#pragma once
// One version of a serialized type: the members that the type has in this build or had in an earlier one, in
// serialization order.
//
//     const TypeVersionInfo& now = TypeRegistry::CurrentVersion(TypeOf<Player>());
//     for (const MemberVersionInfo& member : now.members) …
//     now.VersionName();                        // "Qz.Game.Player:3"
//     now.next                                  // the next newer version; null for the newest
//
// Values are written in the current version of their type, and read in the version in which they were written. Versions
// are created during type registration (TypeRegistry.h), never change after that, and can be compared by address.
#include "serialization/versions/MemberVersionInfo.h"
#include "serialization/versions/TypeVersionKey.h"

#include <atomic>
#include <memory>
#include <string>

namespace Qz::Serialization {

struct TypeRecord;
struct VersionTransform;

struct EnumerationData {
    const Type* underlying = nullptr;
    int32_t defaultValue = 0;
    bool isFlags = false;
    std::vector<std::pair<std::string, int32_t>> values; // in declaration order

    const int32_t* FindValue(std::string_view name) const;
    const std::string* FindName(int32_t value) const; // the last one if several names have this value
    bool operator==(const EnumerationData&) const;    // ignores the order of the values
};

struct TypeVersionInfo {
    const Type* type = nullptr; // the program's type, or null if there is none
    std::string fullName;
    int32_t typeID = 0;
    int32_t version = 1;
    TypeRecord* record = nullptr; // the type with all its versions; null for a generic parameter

    bool isBuiltin : 1 = false; // has custom serialization code and no version number
    bool isInterface : 1 = false;
    bool isEnum : 1 = false;
    bool isArray : 1 = false;
    bool isCollection : 1 = false; // stored with the number of elements; also true for arrays
    bool isValueType : 1 = false;  // never shared, and never null unless it is optional
    bool isAssignableFromNull : 1 = false;
    bool isGeneric : 1 = false; // an instance or the definition of a generic type
    bool isGenericDefinition : 1 = false;
    bool isGenericParameter : 1 = false; // placeholder for an argument in the members of a definition
    bool isCurrent : 1 = false;          // the version that this build writes

    std::vector<MemberVersionInfo> members;
    const TypeVersionInfo* next = nullptr;
    const TypeVersionInfo* base = nullptr; // nearest serializable base class
    std::vector<const TypeVersionInfo*> interfaces;
    const TypeVersionInfo* element = nullptr;       // for collections; a dictionary's elements are pairs
    const TypeVersionInfo* definition = nullptr;    // for generic types; a definition points to itself
    std::vector<const TypeVersionInfo*> parameters; // an instance's arguments, or a definition's parameters
    std::unique_ptr<EnumerationData> enumeration;   // for enumerations

    // How values are written and read. Only set for current versions of types that the program has.
    Step whole;                                  // for a whole value
    std::vector<Step> steps;                     // one per member; for a collection: element, or key and value
    std::vector<std::unique_ptr<Step>> contents; // the steps to which Step::content points
    const Constructor* constructor = nullptr;    // default constructor of a class
    std::string header;                          // the type as bytes, for members declared with another type

    // Converts values of this version to the current one. Set on first use (transforms/TypeDataConverter.h).
    mutable std::atomic<const VersionTransform*> toCurrent{nullptr};

    // Returns whether this is the current version. An array is current if its element type is.
    bool IsCurrent() const;
    // Returns the program's type for this version, or for the first newer version that has one. Returns null if there
    // is none.
    const Type* ProgramType() const;
    // Returns whether a place declared with this version can hold values of `other`.
    bool IsAssignableFrom(const TypeVersionInfo* other) const;

    // Returns the index of the member, or -1. If several classes have a member of that name, the most derived class
    // wins.
    int32_t FindMember(std::string_view name) const;
    int32_t FindMember(std::string_view name, int32_t depth) const;

    TypeVersionKey Key() const;
    std::string TypeName() const;    // "Sword", "Pair<Sword, Shield>", "Sword[]"
    std::string VersionName() const; // "Qz.Game.Sword:3"; the number is omitted for version 1
    std::string FormatError(std::string_view message) const;
};

// Returns a type's name without its namespace and its number of parameters: "Game.Pair`2" becomes "Pair".
std::string_view SimpleName(std::string_view fullName);

} // namespace Qz::Serialization
