#pragma once
// Thrown if there isn't enough disk space for a file. It has its own type, because the player can free some space.
#include "engine/device/Files.h"

namespace Qz::Engine {

QZ_EXCEPTION(DiskFullException, UnwritableFileException, "Disk full");

} // namespace Qz::Engine
