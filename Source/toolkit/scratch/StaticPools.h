#pragma once
// Strings, and dictionaries of values of any type, that are built, used and dropped all the time.
//
//     PooledStringBuilder text;
//     text += "…";
//     StaticPooledDictionary details(defaults);        // a copy: dictionaries inside are copied with it
//     details["level"] = 5;
#include "core/scratch/Scratch.h"
#include "runtime/types/Value.h"

namespace Qz::Core {

using PooledStringBuilder = Collections::Scratch<std::string>;
using StaticPooledDictionary = Collections::ScratchDictionary<std::string, Value>;

} // namespace Qz::Core
