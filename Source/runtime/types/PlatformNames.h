#pragma once
// The names that stored data and content give to the types that come with the language or the runtime.
#include <string_view>

namespace Qz {

struct PlatformName {
    std::string_view signature; // as the compiler spells it, without template arguments
    std::string_view nameSpace;
    std::string_view name; // without the number of type parameters
};

const PlatformName* FindPlatformName(std::string_view signature);

} // namespace Qz
