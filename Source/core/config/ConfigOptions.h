#pragma once
// Named options for loading a configuration document. They select the branches of switches and replace references.
#include "runtime/collections/Dictionary.h"

namespace Qz::Core::Config {

using ConfigOptions = Dictionary<std::string, std::string>;

} // namespace Qz::Core::Config
