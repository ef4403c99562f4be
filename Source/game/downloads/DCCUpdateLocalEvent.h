#pragma once
#include "content/patches/Names.h"

namespace DCC::Shared {

// The simulation uses another patch now.
struct DCCUpdateLocalEvent {
    std::string VersionHash;

    static void Describe(DescriptionOf<DCCUpdateLocalEvent>& type);
};

} // namespace DCC::Shared
