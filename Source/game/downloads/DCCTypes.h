#pragma once

namespace DCC::Shared {

// Registers types of this folder, player/ and settings/ with the library "BrackwenSim". Called by RegisterMetaTypes().
void RegisterDCCTypes();

} // namespace DCC::Shared
