#pragma once

namespace DCC::Shared {

// Makes the types of this folder known by name, and its content classes to the library "BrackwenSim".
// RegisterMetaTypes() calls it.
void RegisterDCCTypes();

} // namespace DCC::Shared
