#include "toolkit/localization/FileIO.h"

#include "runtime/Exception.h"

#include <filesystem>
#include <vector>

namespace Qz::Core::FileIO {

namespace fs = std::filesystem;

void CopyFolder(const std::string& sourceFolder, const std::string& destFolder) {
    try {
        // All entries are listed before the first one is copied, because the destination may be inside the source.
        const std::vector<fs::directory_entry> entries{fs::recursive_directory_iterator(sourceFolder),
                                                       fs::recursive_directory_iterator()};
        fs::create_directories(destFolder);
        for (const fs::directory_entry& entry : entries) { // folders are listed before their contents
            const fs::path copy = destFolder / entry.path().lexically_relative(sourceFolder);
            if (entry.is_directory())
                fs::create_directories(copy);
            else
                fs::copy_file(entry, copy);
        }
    } catch (const fs::filesystem_error& failure) {
        throw IOException(failure.what(), std::current_exception());
    }
}

} // namespace Qz::Core::FileIO
