#pragma once
// What players write, and what proves their purchases, belongs in no log and in no report.
//
//     QzLogger::LogDebug("Actions", "actions: {0}", WithoutSecrets(actions).ToJson());
#include "runtime/json/JsonValue.h"

namespace Brackwen::Server {

// Leaves out the members, however deep, whose names say that they hold such things.
Qz::JsonValue WithoutSecrets(const Qz::JsonValue& json);

} // namespace Brackwen::Server
