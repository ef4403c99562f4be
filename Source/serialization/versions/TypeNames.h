#pragma once
// The numbers that stand for types in stored data: the FNV hash of a type's full name, unless the type has another
// number.
//
//     int32_t id = TypeNames::IdOf("Qz.Game.Player");            // the name isn't remembered
//     TypeNames::Register("Qz.Game.Player");                     // now it is; throws if another name has its number
//     TypeNames::Register("Qz.Game.Town", 12345);                // this type has another number in stored data
//     if (const std::string* name = TypeNames::Find(id)) …
//
// Names are those of Type::FullName(): "Qz.Game.Player+Stats", "Qz.Pair`2<System.Int32, System.String>[]". They and the
// hash are part of the stored data. May be used from any thread.
#include <cstdint>
#include <string>
#include <string_view>

namespace Qz::Serialization::TypeNames {

inline constexpr int32_t cArray = -2122073757; // the id of "[]", with which data marks every array type
inline constexpr int32_t cNone = INT32_MIN;    // an empty name

// These throw an Exception if the number belongs to another name already.
int32_t IdOf(std::string_view fullName);
int32_t Register(std::string_view fullName);
void Register(std::string_view fullName, int32_t typeID); // even if the name already has another number
const std::string* Find(int32_t typeID);

} // namespace Qz::Serialization::TypeNames
