#pragma once
#include "content/patches/Names.h"

namespace DCC::Shared {

// Published after the simulation has switched to another content patch.
struct DCCUpdateLocalEvent {
    std::string VersionHash;

    static void Describe(DescriptionOf<DCCUpdateLocalEvent>& type);
};

} // namespace DCC::Shared
