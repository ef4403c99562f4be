#pragma once
// Removes from JSON what mustn't appear in logs or reports: texts that players write, and proofs of their purchases.
//
//     QzLogger::LogDebug("Actions", "actions: {0}", WithoutSecrets(actions).ToJson());
#include "runtime/json/JsonValue.h"

namespace Qz::Core {

// Leaves out all members, at any depth, whose names suggest such contents.
JsonValue WithoutSecrets(const JsonValue& json);

} // namespace Qz::Core
