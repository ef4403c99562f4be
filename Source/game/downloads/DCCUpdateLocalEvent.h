#pragma once
#include "content/patches/Names.h"
#include "runtime/Exception.h"

namespace DCC::Shared {

// The simulation uses another patch now.
struct DCCUpdateLocalEvent {
    std::string VersionHash;

    static void Describe(DescriptionOf<DCCUpdateLocalEvent>& type);
};

// A player's version of the content isn't loaded.
QZ_EXCEPTION(InvalidDCCVersionException, Exception, "InvalidDCCVersionException");

} // namespace DCC::Shared
