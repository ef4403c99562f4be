#pragma once
// Reads whole files.
//
//     if (FileExists(path)) text = ReadTextFile(path);   // UTF-8, without the byte order mark that some editors add
//     std::vector<uint8_t> bytes = ReadBinaryFile(path); // as it is
#include <cstdint>
#include <string>
#include <vector>

namespace Qz {

bool FileExists(const std::string& path);
std::string ReadTextFile(const std::string& path);            // IOException if it can't be read
std::vector<uint8_t> ReadBinaryFile(const std::string& path); // IOException if it can't be read

} // namespace Qz
