#pragma once
// Folders as a whole.
//
//     FileIO::CopyFolder("Localization/en", "Build/Localization");
#include <string>

namespace Qz::Core::FileIO {

// All files and folders within `sourceFolder`. Makes `destFolder` where it is missing; a file that it has already
// raises IOException.
void CopyFolder(const std::string& sourceFolder, const std::string& destFolder);

} // namespace Qz::Core::FileIO
