#include "runtime/io/Files.h"

#include "runtime/Exception.h"

#include <filesystem>
#include <fstream>
#include <iterator>

namespace Qz {

bool FileExists(const std::string& path) {
    std::error_code error;
    return std::filesystem::is_regular_file(path, error);
}

std::string ReadTextFile(const std::string& path) {
    constexpr std::string_view cByteOrderMark = "\xEF\xBB\xBF";
    std::ifstream file(path, std::ios::binary);
    std::string text(std::istreambuf_iterator<char>(file), {});
    if (!file) throw IOException("The file \"" + path + "\" can't be read.");
    if (text.starts_with(cByteOrderMark)) text.erase(0, cByteOrderMark.size());
    return text;
}

} // namespace Qz
