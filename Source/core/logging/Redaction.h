#pragma once
// What players write, and what proves their purchases, belongs in no log and in no report.
//
//     QzLogger::LogDebug("Actions", "actions: {0}", WithoutSecrets(actions).ToJson());
#include "runtime/json/JsonValue.h"

namespace Qz::Core {

// Leaves out the members, however deep, whose names say that they hold such things.
JsonValue WithoutSecrets(const JsonValue& json);

} // namespace Qz::Core
