#pragma once
// Switches: parts of a document whose value depends on named options.
//
//     "speed": {"__platform__": {"ios": 1, "default": 2}}             // the only key: the branch replaces the object
//     "api": {"url": "…", "__platform__": {"ios": {"retries": 3}}}    // with other keys: the branch is merged in
//
// The value of the option, here "platform", selects the branch. If no branch matches, "default" is used.
#include "core/config/ConfigOptions.h"
#include "runtime/json/JsonValue.h"

namespace Qz::Core::Config {

// The key under which a switch stores the overrides of an inheriting document. They apply to whichever branch is
// chosen.
inline constexpr std::string_view cMergeKey = "__merge__";

// Returns the switch key if `value` is a switch whose branch replaces the whole object, otherwise null.
const std::string* FindSwitchKey(const JsonValue& value);

void ApplySwitches(JsonObject& document, const ConfigOptions& options);

} // namespace Qz::Core::Config
