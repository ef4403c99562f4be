#pragma once
// A reference from a metadata record to a version of another type.
//
//     TypeReference reference = TypeReference::Parse("Qz.Pair`2<Qz.Game.Sword:3, 0>:2[]");
//     reference.name;                        // "Qz.Pair`2": instances have the name of their definition
//     reference.arguments[1].parameter;      // 0: the first parameter of the type that the record describes
//     reference.ToString();                  // returns the original text
//
// FindVersion() in VersionReferences.h resolves references to the versions of this build.
//
// Character arrays, byte arrays and vectors are treated as plain names without element types or arguments:
// "System.Byte[]", "Qz.Core.Math.Vector2`1<System.Int32>".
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
    std::optional<int32_t> parameter; // index of a type parameter; replaces name, version and arguments
    int32_t arrayDimensions = 0;      // 0 for the type itself, 1 for an array of it, 2 for an array of arrays
    std::vector<TypeReference> arguments;

    bool operator==(const TypeReference&) const = default;

    // Returns an empty string if there is neither a name nor a parameter.
    std::string ToString() const;
    // Throws SerializationDataException, or OverflowException if a number is too large.
    static TypeReference Parse(std::string_view text);
    // Reads a reference from a document: either a string as above or a JSON object. Exceptions contain the place.
    static TypeReference FromData(const JsonValue& data, const MetadataPlace& place);

    // RemoveVersion() and SetVersion() also change the arguments. SetVersion() throws if `versions` lacks the type of
    // this reference, but skips arguments whose types are missing.
    void RemoveVersion();
    void SetVersion(const VersionsByName& versions, const MetadataPlace& place);
};

} // namespace Qz::Serialization
