#pragma once
// Thrown if the disk is too full for a file. It has a type of its own, because the player can free some space.
#include "engine/device/Files.h"

namespace Qz::Engine {

QZ_EXCEPTION(DiskFullException, UnwritableFileException, "Disk full");

} // namespace Qz::Engine
