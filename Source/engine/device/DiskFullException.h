#pragma once
// There is no room for a file. Thrown by WriteFileWhole and the downloads of HttpClient, because the player can do
// something about it.
#include "engine/device/Files.h"

namespace Qz::Engine {

QZ_EXCEPTION(DiskFullException, UnwritableFileException, "Disk full");

} // namespace Qz::Engine
