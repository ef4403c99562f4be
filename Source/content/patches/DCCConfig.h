#pragma once
// One file of a content patch, as downloaded.
//
//     HashToConfigs configs;
//     configs.Add("a1b2", {"rooms", "a1b2", R"({"zidor_rooms": {…}})"});
//     Filter(configs, manifest);                          // removes the files that the manifest doesn't list
#include "content/patches/Names.h"
#include "runtime/collections/Dictionary.h"

namespace DCC::Shared {

struct Manifest;

struct DCCConfig {
    std::string name;    // the same for all versions of the file
    std::string hash;    // identifies this version of the file
    std::string content; // JSON in the format of the content's source files
};

using HashToConfigs = Dictionary<std::string, DCCConfig>; // the files of a patch, by hash

void Filter(HashToConfigs& configs, const Manifest& manifest);

} // namespace DCC::Shared
