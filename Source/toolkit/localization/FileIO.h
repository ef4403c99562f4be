#pragma once
// Operations on whole folders.
//
//     FileIO::CopyFolder("Localization/en", "Build/Localization");
#include <string>

namespace Qz::Core::FileIO {

// Copies the contents of `sourceFolder`, including all subfolders. Creates `destFolder` if necessary, and throws
// IOException if a file already exists there.
void CopyFolder(const std::string& sourceFolder, const std::string& destFolder);

} // namespace Qz::Core::FileIO
