#pragma once
// One version of one serialized type: the members that it has, or had in some earlier build, in their stored order.
//
//     const TypeVersionInfo& now = TypeRegistry::CurrentVersion(TypeOf<Player>());
//     for (const MemberVersionInfo& member : now.members) …
//     now.VersionName();                        // "Qz.Game.Player:3"
//     now.next                                  // the newer version that its data is converted to; null for the newest
//
// A value is written in the current version of its type, and read in the version in which it was written. Versions are
// made while types are registered (TypeRegistry.h). After that they never change; all code shares them and compares
// them by address.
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
    std::vector<std::pair<std::string, int32_t>> values; // in the order of declaration

    const int32_t* FindValue(std::string_view name) const;
    const std::string* FindName(int32_t value) const; // if several names have this value, the last one
    bool operator==(const EnumerationData&) const;    // the same names for the same values, in whatever order
};

struct TypeVersionInfo {
    const Type* type = nullptr; // the program's type; null if the program has no such type
    std::string fullName;
    int32_t typeID = 0;
    int32_t version = 1;
    TypeRecord* record = nullptr; // the type with all its versions; null for a generic parameter

    bool isBuiltin : 1 = false; // stored by code of its own, and without a version number
    bool isInterface : 1 = false;
    bool isEnum : 1 = false;
    bool isArray : 1 = false;
    bool isCollection : 1 = false; // the number of elements comes first; arrays are collections too
    bool isValueType : 1 = false;  // not shared, and never null unless it is optional
    bool isAssignableFromNull : 1 = false;
    bool isGeneric : 1 = false; // an instance or a definition
    bool isGenericDefinition : 1 = false;
    bool isGenericParameter : 1 = false; // stands for an argument in a definition's members
    bool isCurrent : 1 = false;          // what this build writes

    std::vector<MemberVersionInfo> members;
    const TypeVersionInfo* next = nullptr;
    const TypeVersionInfo* base = nullptr; // the nearest base class that is serialized
    std::vector<const TypeVersionInfo*> interfaces;
    const TypeVersionInfo* element = nullptr;       // for collections; a dictionary's elements are pairs
    const TypeVersionInfo* definition = nullptr;    // for generic types; a definition points to itself
    std::vector<const TypeVersionInfo*> parameters; // an instance's arguments, or a definition's parameters
    std::unique_ptr<EnumerationData> enumeration;   // for enumerations

    // How values are written and read, for a current version whose type the program has.
    Step whole;                                  // for a whole value
    std::vector<Step> steps;                     // one per member; for a collection its element, or its key and value
    std::vector<std::unique_ptr<Step>> contents; // what the steps' `content` points to
    const Constructor* constructor = nullptr;    // for classes: the one without parameters
    std::string header;                          // the type as bytes, for members that are declared with another type

    // How values of this version are brought up to date; set when that is first needed
    // (transforms/TypeDataConverter.h).
    mutable std::atomic<const VersionTransform*> toCurrent{nullptr};

    // An array is current when its element is.
    bool IsCurrent() const;
    // The program's type of this version or of the next newer one that has one.
    const Type* ProgramType() const;
    // Whether a value of `other` can be stored in a place that is declared with this version.
    bool IsAssignableFrom(const TypeVersionInfo* other) const;

    // The index of the member; with several of that name, of the most derived one. -1 if there is none.
    int32_t FindMember(std::string_view name) const;
    int32_t FindMember(std::string_view name, int32_t depth) const;

    TypeVersionKey Key() const;
    std::string TypeName() const;    // "Sword", "Pair<Sword, Shield>", "Sword[]"
    std::string VersionName() const; // "Qz.Game.Sword:3": version 1 isn't mentioned
    std::string FormatError(std::string_view message) const;
};

// A type's name without its namespace and the number of its parameters: "Game.Pair`2" becomes "Pair".
std::string_view SimpleName(std::string_view fullName);

} // namespace Qz::Serialization
