#pragma once
// The named options with which a configuration document is loaded. They choose branches and replace references.
#include "runtime/collections/Dictionary.h"

namespace Qz::Core::Config {

using ConfigOptions = Dictionary<std::string, std::string>;

} // namespace Qz::Core::Config
