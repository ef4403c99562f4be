#pragma once
// The named options with which a configuration document is loaded: they choose branches and fill in texts.
#include "runtime/collections/Dictionary.h"

namespace Qz::Core::Config {

using ConfigOptions = Dictionary<std::string, std::string>;

} // namespace Qz::Core::Config
