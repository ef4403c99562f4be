#pragma once
// The type ids in serialized data. A type's id is the FNV hash of its full name, unless another id was registered.
//
//     int32_t id = TypeNames::IdOf("Qz.Game.Player");            // doesn't register the name
//     TypeNames::Register("Qz.Game.Player");                     // throws if another name has the same id
//     TypeNames::Register("Qz.Game.Town", 12345);                // registers an id other than the hash
//     if (const std::string* name = TypeNames::Find(id)) …
//
// Names are those of Type::FullName(): "Qz.Game.Player+Stats", "Qz.Pair`2<System.Int32, System.String>[]". Names and
// hashes are part of the serialized format. All functions are thread-safe.
#include <cstdint>
#include <string>
#include <string_view>

namespace Qz::Serialization::TypeNames {

inline constexpr int32_t cArray = -2122073757; // id of "[]", written in front of an array's element type
inline constexpr int32_t cNone = INT32_MIN;    // id of an empty name

// These throw an Exception if the id already belongs to another name.
int32_t IdOf(std::string_view fullName);
int32_t Register(std::string_view fullName);
void Register(std::string_view fullName, int32_t typeID); // replaces the previous id of the name
const std::string* Find(int32_t typeID);

} // namespace Qz::Serialization::TypeNames
