#include "core/localization/FileIO.h"

#include "runtime/Exception.h"

#include <filesystem>
#include <vector>

namespace Qz::Core::FileIO {

namespace {

namespace fs = std::filesystem;

void Copy(const fs::path& source, const fs::path& destination) {
    // Read first: the destination may lie within the source.
    const std::vector<fs::directory_entry> entries{fs::directory_iterator(source), fs::directory_iterator()};
    fs::create_directories(destination);
    for (const fs::directory_entry& entry : entries)
        if (!entry.is_directory()) fs::copy_file(entry, destination / entry.path().filename());
    for (const fs::directory_entry& entry : entries)
        if (entry.is_directory()) Copy(entry, destination / entry.path().filename());
}

} // namespace

void CopyFolder(const std::string& sourceFolder, const std::string& destFolder) {
    try {
        Copy(sourceFolder, destFolder);
    } catch (const fs::filesystem_error& failure) {
        throw IOException(failure.what(), std::current_exception());
    }
}

} // namespace Qz::Core::FileIO
