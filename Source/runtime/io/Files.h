#pragma once
// Reads whole files.
//
//     if (FileExists(path)) text = ReadTextFile(path);   // UTF-8; a byte order mark is removed
//     std::vector<uint8_t> bytes = ReadBinaryFile(path); // the unchanged content
#include <cstdint>
#include <string>
#include <vector>

namespace Qz {

bool FileExists(const std::string& path);
std::string ReadTextFile(const std::string& path);            // throws IOException if the file can't be read
std::vector<uint8_t> ReadBinaryFile(const std::string& path); // throws IOException if the file can't be read

} // namespace Qz
