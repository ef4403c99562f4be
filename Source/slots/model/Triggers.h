#pragma once
// Finds things in the host's replies.
//
//     const JsonObject* spin = FindObject(response, {"Primary", "Spin"});      // null if there is none
//     IsTriggeredBy(response, {"Primary", "FS"}, "1-9");                       // whether that number is one of these
//
// On the way through a list a number leads to that element, and a name to the first one that has it.
#include "runtime/json/JsonValue.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

// The whole response for an empty path; the first element where there is a list of objects.
const JsonObject* FindObject(const JsonObject& response, const std::vector<std::string>& path);

// Without a wanted value, whether something is there. "any" wants any text or a list that isn't empty, "isnull" an
// empty list, "3-5" a whole number from 3 to 5.
bool IsTriggeredBy(const JsonObject& response, const std::vector<std::string>& path,
                   const std::optional<std::string>& wanted);

} // namespace ZodaDerira2
