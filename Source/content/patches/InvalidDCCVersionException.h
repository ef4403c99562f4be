#pragma once
#include "content/patches/Names.h"
#include "runtime/Exception.h"

namespace DCC::Shared {

// Thrown if a player's version of the content isn't loaded.
QZ_EXCEPTION(InvalidDCCVersionException, Exception, "InvalidDCCVersionException");

} // namespace DCC::Shared
