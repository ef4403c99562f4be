#pragma once
// Texts that players write, and proofs of their purchases, mustn't appear in logs or reports.
//
//     QzLogger::LogDebug("Actions", "actions: {0}", WithoutSecrets(actions).ToJson());
#include "runtime/json/JsonValue.h"

namespace Qz::Core {

// Leaves out the members, however deep, whose names say that they hold such things.
JsonValue WithoutSecrets(const JsonValue& json);

} // namespace Qz::Core
