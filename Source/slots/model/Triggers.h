#pragma once
// Finds things in the host's replies.
//
//     const JsonObject* spin = FindObject(response, {"Primary", "Spin"});      // null if there is none
//     IsTriggeredBy(response, {"Primary", "FS"}, "1-9");                       // whether that number is from 1 to 9
//
// In a list, a number in the path stands for the element at that index, and a name for that member of the first element
// that has it.
#include "runtime/json/JsonValue.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

// Returns the whole response for an empty path, and the first element if the path leads to a list of objects.
const JsonObject* FindObject(const JsonObject& response, const std::vector<std::string>& path);

// Without `wanted`, returns whether there is something at the path. "any" matches any string and any list that isn't
// empty, "isnull" an empty list, "3-5" a whole number from 3 to 5.
bool IsTriggeredBy(const JsonObject& response, const std::vector<std::string>& path,
                   const std::optional<std::string>& wanted);

} // namespace ZodaDerira2
