#include "runtime/io/Files.h"

#include "runtime/Exception.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

namespace Qz {

// Rejects paths with null characters. Paths may contain other players' names, and the operating system ignores
// everything after a null character, so such a name could refer to any file.
bool FileExists(const std::string& path) {
    std::error_code error;
    return path.find('\0') == path.npos && std::filesystem::is_regular_file(path, error);
}

// Reads until the end of the file. The reported size isn't reliable: it is 0 for the files in /proc, for example.
template<class Content> static Content Read(const std::string& path) {
    std::error_code unknown;
    const size_t length = std::filesystem::file_size(path, unknown);
    std::ifstream file(path, std::ios::binary);
    Content content;
    size_t size = 0;
    while (file) {
        content.resize(std::max(2 * size, unknown ? 0 : length) + 1);
        file.read(reinterpret_cast<char*>(content.data()) + size, static_cast<std::streamsize>(content.size() - size));
        size += static_cast<size_t>(file.gcount());
    }
    if (!file.is_open() || file.bad()) throw IOException("The file \"" + path + "\" can't be read.");
    content.resize(size);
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
