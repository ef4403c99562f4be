#pragma once

namespace DCC::Shared {

// Registers the types of this folder by name, and its content classes with the library "BrackwenSim".
// RegisterMetaTypes() calls it.
void RegisterDCCTypes();

} // namespace DCC::Shared
