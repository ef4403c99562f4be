#pragma once
// How metadata documents are put together: JSON objects whose keys stand in the order of their making or of their
// names.
//
//     DataNode::FormatKey("typeVersion");          // "type_version"
//     JsonObject types = DataNode::Sort(found);    // by name, as people sort (runtime/text/Collation.h)
#include "runtime/json/JsonValue.h"

#include <optional>

namespace Qz::Serialization::DataNode {

// The key for a member of a record: small letters, with underscores between words. "IOStream" becomes "io_stream".
std::string FormatKey(std::string_view name);
JsonObject Sort(const JsonObject& node);

// What a record finds under a key. Null is nothing; what can't be made a number or is no text raises.
std::string ReadText(const JsonValue& data);
std::optional<int32_t> ReadNumber(const JsonValue& data);
bool ReadFlag(const JsonValue& data);

} // namespace Qz::Serialization::DataNode
