#pragma once
// Strings and dictionaries whose memory is reused, for code that creates many short-lived ones.
//
//     PooledStringBuilder text;
//     text += "…";
//     StaticPooledDictionary details(defaults);        // copies `defaults`, including nested dictionaries
//     details["level"] = 5;
#include "core/scratch/Scratch.h"
#include "runtime/types/Value.h"

namespace Qz::Core {

using PooledStringBuilder = Collections::Scratch<std::string>;
using StaticPooledDictionary = Collections::ScratchDictionary<std::string, Value>;

} // namespace Qz::Core
