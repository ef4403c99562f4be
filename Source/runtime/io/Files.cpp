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

template<class Content> static Content Read(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    Content content(std::istreambuf_iterator<char>(file), {});
    if (!file) throw IOException("The file \"" + path + "\" can't be read.");
    return content;
}

std::vector<uint8_t> ReadBinaryFile(const std::string& path) { return Read<std::vector<uint8_t>>(path); }

std::string ReadTextFile(const std::string& path) {
    constexpr std::string_view cByteOrderMark = "\xEF\xBB\xBF";
    std::string text = Read<std::string>(path);
    if (text.starts_with(cByteOrderMark)) text.erase(0, cByteOrderMark.size());
    return text;
}

} // namespace Qz
