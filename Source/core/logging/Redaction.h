#pragma once
// Removes sensitive data from JSON that is logged or reported, such as text written by players and purchase receipts.
//
//     QzLogger::LogDebug("Actions", "actions: {0}", WithoutSecrets(actions).ToJson());
#include "runtime/json/JsonValue.h"

namespace Qz::Core {

// Returns a copy without the members, at any depth, whose names suggest sensitive data.
JsonValue WithoutSecrets(const JsonValue& json);

} // namespace Qz::Core
