#pragma once
// Writes files atomically, and builds safe paths from untrusted names.
//
//     WriteFileWhole(JoinBelow(_folder, entry.path), bytes);    // leaves the old content or the new, never a mixture
//     Assets assets(InProject("Data"));
#include "runtime/Exception.h"

#include <string>
#include <string_view>

namespace Qz::Engine {

QZ_EXCEPTION(UnwritableFileException, IOException, "A file can't be written.");

enum class FileAccess : uint16_t { Everyone = 0644, OwnerOnly = 0600 };

// Replaces a file atomically, and creates missing folders. If this fails, throws an UnwritableFileException and leaves
// the old file unchanged.
void WriteFileWhole(const std::string& path, std::string_view content, FileAccess access = FileAccess::Everyone);

// Joins a folder and a path from an untrusted source. Throws an ArgumentException if `path` has no file name, or could
// lead out of `root`.
std::string JoinBelow(const std::string& root, std::string_view path);

// Returns the path of a file in the project. The project's folder is the one that contains Data. It is searched for
// from the program's folder upwards, then from the current folder upwards.
std::string InProject(const std::string& path);

} // namespace Qz::Engine
