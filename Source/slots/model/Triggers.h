#pragma once
// Finds values in the host's replies.
//
//     const JsonObject* spin = FindObject(response, {"Primary", "Spin"});      // null if there is none
//     IsTriggeredBy(response, {"Primary", "FS"}, "1-9");                       // whether the value is from 1 to 9
//
// If a path leads through an array, a number selects the element at that index. A name selects the member of the first
// element that has a member with that name.
#include "runtime/json/JsonValue.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

// Returns the object at `path`, or null if there is none. An empty path returns the entire response. If the path leads
// to an array, the function returns its first element.
const JsonObject* FindObject(const JsonObject& response, const std::vector<std::string>& path);

// Returns whether the value at the path matches `wanted`. "any" matches any string and any non-empty array, "isnull" an
// empty array, and "3-5" an integer from 3 to 5. Without `wanted`, returns true unless the value is missing, null, or
// an empty array or object.
bool IsTriggeredBy(const JsonObject& response, const std::vector<std::string>& path,
                   const std::optional<std::string>& wanted);

} // namespace ZodaDerira2
