#pragma once
// Identifies one version of a serialized type, including the versions of its type arguments. Versions with equal keys
// have equal layouts.
//
//     TypeVersionKey key = version->Key();
//     TypeVersionKey::Parse("Qz.Pair`2<System.Int32, Qz.Game.Sword:3>:2") == key
//     TypeVersionKey::Parse("Qz.Game.Sword:2[]")                            // the key of an array type
//
// In text, version 1 may be omitted. For arrays, the version of the element type comes before the brackets.
#include <cstdint>
#include <string_view>
#include <vector>

namespace Qz::Serialization {

struct TypeVersionKey {
    int32_t typeID = 0;
    int32_t version = 1;
    std::vector<TypeVersionKey> parameters; // for an array: the element type

    static TypeVersionKey ArrayOf(TypeVersionKey element);
    // Throws ArgumentException for an empty string, and FormatException for an invalid key.
    static TypeVersionKey Parse(std::string_view text);

    bool operator==(const TypeVersionKey&) const = default;
    int32_t GetHashCode() const;
};

} // namespace Qz::Serialization
