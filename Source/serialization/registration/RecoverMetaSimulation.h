#pragma once
// Players' states that can't be read as they are: some builds wrote version 7 with two members in other places than its
// metadata says.
//
//     catch (const Exception&) {
//         Reader again(freshContext, bytes);
//         Value state;
//         if (!TryRecoverMetaSimulation(again, state)) throw;
//     }
#include "serialization/binary/Reader.h"

namespace Qz::Serialization {

// False if what comes next isn't such a state; then nothing was read.
bool TryRecoverMetaSimulation(Reader& reader, Value& result);

// For RegisterTypes.cpp, once the recorded versions are known.
void AddRecoveredVersion();

} // namespace Qz::Serialization
