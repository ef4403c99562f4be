#pragma once
// Helpers for metadata documents: JSON objects whose keys are in the order of their creation, or sorted by name.
//
//     DataNode::FormatKey("typeVersion");          // "type_version"
//     JsonObject types = DataNode::Sort(found);    // by name, as people sort (runtime/text/Collation.h)
#include "runtime/json/JsonValue.h"

#include <optional>

namespace Qz::Serialization::DataNode {

// The key for a member of a record: small letters, with underscores between words. "IOStream" becomes "io_stream".
std::string FormatKey(std::string_view name);
JsonObject Sort(const JsonObject& node);

// These read the value of a record's key. Null becomes an empty string, an empty optional or false. They throw if the
// value isn't a string or can't be converted.
std::string ReadText(const JsonValue& data);
std::optional<int32_t> ReadNumber(const JsonValue& data);
bool ReadFlag(const JsonValue& data);

} // namespace Qz::Serialization::DataNode
