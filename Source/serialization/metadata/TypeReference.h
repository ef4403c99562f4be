#pragma once
// How one metadata record names the version of another type.
//
//     TypeReference reference = TypeReference::Parse("Qz.Pair`2<Qz.Game.Sword:3, 0>:2[]");
//     reference.name;                        // "Qz.Pair`2": an instance has the name of its definition
//     reference.arguments[1].parameter;      // 0: the first parameter of the type that the record describes
//     reference.ToString();                  // the same text again
//
// VersionReferences.h finds the version that a reference stands for in this build.
//
// Arrays of characters and bytes, and vectors, count as plain names without parts: "System.Byte[]",
// "Qz.Core.Math.Vector2`1<System.Int32>".
#include "serialization/metadata/MetadataPlace.h"

#include "runtime/json/JsonValue.h"

#include <unordered_map>
#include <vector>

namespace Qz::Serialization {

using VersionsByName = std::unordered_map<std::string, int32_t>;

struct TypeReference {
    std::string name;
    std::optional<int32_t> typeID;
    std::optional<int32_t> version;   // empty: the current version
    std::optional<int32_t> parameter; // index of a type parameter, which replaces name, version and arguments
    int32_t arrayDimensions = 0;      // 0: the type itself, 1: an array of it, 2: an array of such arrays
    std::vector<TypeReference> arguments;

    bool operator==(const TypeReference&) const = default;

    // Empty if there is neither a name nor a parameter.
    std::string ToString() const;
    // Throws SerializationDataException.
    static TypeReference Parse(std::string_view text);
    // Reads a reference from a document, where it is a string as above or an object. Exceptions name the place.
    static TypeReference FromData(const JsonValue& data, const MetadataPlace& place);

    // These remove or set the version in this reference and in its arguments. SetVersion throws if `versions` lacks the
    // type of this reference, and skips arguments whose types it lacks.
    void RemoveVersion();
    void SetVersion(const VersionsByName& versions, const MetadataPlace& place);
};

} // namespace Qz::Serialization
