#pragma once
// The names of built-in and runtime types in stored data and content.
#include <string_view>

namespace Qz {

struct PlatformName {
    std::string_view signature; // the compiler's spelling, without template arguments
    std::string_view nameSpace;
    std::string_view name; // without the number of type parameters
};

const PlatformName* FindPlatformName(std::string_view signature);

} // namespace Qz
