#pragma once
// A key names one version of one serialized type, together with the versions of its type arguments. Types with equal
// keys have equal layouts.
//
//     TypeVersionKey key = version->Key();
//     TypeVersionKey::Parse("Qz.Pair`2<System.Int32, Qz.Game.Sword:3>:2") == key
//     TypeVersionKey::Parse("Qz.Game.Sword:2[]")                            // an array of them
//
// In text, a version of 1 may be left out; the version of an array's element comes before the brackets.
#include <cstdint>
#include <string_view>
#include <vector>

namespace Qz::Serialization {

struct TypeVersionKey {
    int32_t typeID = 0;
    int32_t version = 1;
    std::vector<TypeVersionKey> parameters; // for an array: its element

    static TypeVersionKey ArrayOf(TypeVersionKey element);
    // Throws ArgumentException for an empty string, and FormatException for one that isn't a key.
    static TypeVersionKey Parse(std::string_view text);

    bool operator==(const TypeVersionKey&) const = default;
    int32_t GetHashCode() const;
};

} // namespace Qz::Serialization
