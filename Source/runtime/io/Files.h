#pragma once
// Whole text files.
//
//     if (FileExists(path)) text = ReadTextFile(path);   // UTF-8, without the mark that some editors put in front
#include <string>

namespace Qz {

bool FileExists(const std::string& path);
std::string ReadTextFile(const std::string& path); // IOException if it can't be read

} // namespace Qz
