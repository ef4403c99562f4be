#pragma once
// Helpers for metadata documents. These are JSON objects whose keys are either in insertion order or sorted by name.
//
//     DataNode::FormatKey("typeVersion");          // "type_version"
//     JsonObject types = DataNode::Sort(found);    // sorted with CompareNames() (runtime/text/Collation.h)
#include "runtime/json/JsonValue.h"

#include <optional>

namespace Qz::Serialization::DataNode {

// Converts the name of a record's member to its key in snake case: "IOStream" becomes "io_stream".
std::string FormatKey(std::string_view name);
JsonObject Sort(const JsonObject& node);

// These convert a JSON value from a record, and throw if that isn't possible. Null becomes an empty string, an empty
// optional or false.
std::string ReadText(const JsonValue& data);
std::optional<int32_t> ReadNumber(const JsonValue& data);
bool ReadFlag(const JsonValue& data);

} // namespace Qz::Serialization::DataNode
