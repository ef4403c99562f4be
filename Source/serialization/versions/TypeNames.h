#pragma once
// The numbers by which stored data knows types: the FNV hash of a type's full name, unless the type has another one.
//
//     int32_t id = TypeNames::IdOf("Qz.Game.Player");            // the name isn't remembered
//     TypeNames::Register("Qz.Game.Player");                     // now it is, and raises if another has its number
//     TypeNames::Register("Qz.Game.Town", 12345);                // stored data knows this type by a number of its own
//     if (const std::string* name = TypeNames::Find(id)) …
//
// Names are those of Type::FullName(): "Qz.Game.Player+Stats", "Qz.Pair`2<System.Int32, System.String>[]". They and the
// hash are part of the stored data. May be used from any thread.
#include <cstdint>
#include <string>
#include <string_view>

namespace Qz::Serialization::TypeNames {

inline constexpr int32_t cArray = -2122073757; // of "[]", which stands for every array where data names its type
inline constexpr int32_t cNone = INT32_MIN;    // of an empty name

// These raise an Exception if the number belongs to another name already.
int32_t IdOf(std::string_view fullName);
int32_t Register(std::string_view fullName);
void Register(std::string_view fullName, int32_t typeID); // also if the name is known by another number
const std::string* Find(int32_t typeID);

} // namespace Qz::Serialization::TypeNames
