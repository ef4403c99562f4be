#pragma once
// Merges a configuration document into the one that it inherits from.
//
//     Merge(document, overrides);    // objects merge key by key; otherwise the override wins unless it's null
//
// "$(inherited)" in an overriding string or list stands for the overridden value: ["x", "$(inherited)"].
#include "runtime/json/JsonValue.h"

namespace Qz::Core::Config {

inline constexpr std::string_view cInherited = "$(inherited)";

void Merge(JsonObject& document, JsonObject overrides);
JsonValue MergeValue(const JsonValue& value, const JsonValue& override);

} // namespace Qz::Core::Config
