#pragma once
// Operations on whole folders.
//
//     FileIO::CopyFolder("Localization/en", "Build/Localization");
#include <string>

namespace Qz::Core::FileIO {

// Copies all files and folders within `sourceFolder`. Creates `destFolder` if it is missing, and throws IOException if
// a file exists there already.
void CopyFolder(const std::string& sourceFolder, const std::string& destFolder);

} // namespace Qz::Core::FileIO
