#pragma once
// Switches: parts of a document whose value depends on named options.
//
//     "speed": {"__platform__": {"ios": 1, "default": 2}}             // the only key: the branch replaces the object
//     "api": {"url": "…", "__platform__": {"ios": {"retries": 3}}}    // with other keys: the branch is merged in
//
// The branch is the one that the option's value names, or else "default".
#include "core/config/ConfigOptions.h"
#include "runtime/json/JsonValue.h"

namespace Qz::Core::Config {

// The key under which a descendant document overrides a switched value. It wins over whichever branch is chosen.
inline constexpr std::string_view cMergeKey = "__merge__";

// The key of the switch if `value` is an object that is replaced by its branch, else null.
const std::string* FindSwitchKey(const JsonValue& value);

void ApplySwitches(JsonObject& document, const ConfigOptions& options);

} // namespace Qz::Core::Config
