#pragma once
// A position in a metadata document, for error messages. The path is only formatted when a message is needed.
//
//     const MetadataPlace record("Qz.Game.Player", 2);
//     ReadMember(data, record.Key("members").Index(3));
//     …
//     throw SerializationDataException(place.FormatError("bad data"));
//         // "members[3] bad data (type_name = Qz.Game.Player, type_version = 2)"
//
// A MetadataPlace doesn't own its key or the enclosing place. Pass it to functions, but never store it.
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Qz::Serialization {

class MetadataPlace {
public:
    MetadataPlace() = default;
    explicit MetadataPlace(std::string_view typeName, std::optional<int32_t> version = {})
        : _text(typeName), _version(version) {}

    MetadataPlace Key(std::string_view key) const { return {this, key, -1}; }
    MetadataPlace Index(size_t index) const { return {this, {}, static_cast<int64_t>(index)}; }

    std::string Path() const;
    std::string FormatError(std::string_view message) const;

private:
    MetadataPlace(const MetadataPlace* around, std::string_view key, int64_t index)
        : _around(around), _text(key), _index(index) {}

    const MetadataPlace* _around = nullptr;
    std::string_view _text; // the key; for the outermost place, the name of the type
    std::optional<int32_t> _version;
    int64_t _index = -1;
};

} // namespace Qz::Serialization
