#pragma once
// Files that survive a crash, below folders that nobody leaves.
//
//     WriteFileWhole(JoinBelow(_folder, entry.path), bytes);    // the old content or the new, never a part of one
//     Assets assets(InProject("Data"));
#include "runtime/Exception.h"

#include <string>
#include <string_view>

namespace Qz::Engine {

QZ_EXCEPTION(UnwritableFileException, IOException, "A file can't be written.");

enum class FileAccess : uint16_t { Everyone = 0644, OwnerOnly = 0600 };

// Makes the folders on the way. UnwritableFileException if it fails; the old file is still there then.
void WriteFileWhole(const std::string& path, std::string_view content, FileAccess access = FileAccess::Everyone);

// ArgumentException if the path names nothing, or could lead out of the root. For names that come from elsewhere.
std::string JoinBelow(const std::string& root, std::string_view path);

// Where a file of the project lies. An installed program has the game's Data beside it, one that was built has it in a
// folder above it; one that was built elsewhere runs in the project.
std::string InProject(const std::string& path);

} // namespace Qz::Engine
