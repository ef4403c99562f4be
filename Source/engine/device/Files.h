#pragma once
// Writes files that survive a crash, and builds paths that can't lead out of their folder.
//
//     WriteFileWhole(JoinBelow(_folder, entry.path), bytes);    // the old content or the new, never a part of one
//     Assets assets(InProject("Data"));
#include "runtime/Exception.h"

#include <string>
#include <string_view>

namespace Qz::Engine {

QZ_EXCEPTION(UnwritableFileException, IOException, "A file can't be written.");

enum class FileAccess : uint16_t { Everyone = 0644, OwnerOnly = 0600 };

// Creates missing folders. Throws UnwritableFileException if it fails; the old file is still there then.
void WriteFileWhole(const std::string& path, std::string_view content, FileAccess access = FileAccess::Everyone);

// For paths from untrusted sources. Throws ArgumentException if the path names nothing, or could lead out of the root.
std::string JoinBelow(const std::string& root, std::string_view path);

// Returns the path of a file in the project. An installed program has the game's Data next to it, and a program in a
// build folder has it in a folder above. If the build folder is elsewhere, run the program in the project's folder.
std::string InProject(const std::string& path);

} // namespace Qz::Engine
