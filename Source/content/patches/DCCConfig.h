#pragma once
// A DCCConfig is one file of a content patch, as it was downloaded.
//
//     HashToConfigs configs;
//     configs.Add("a1b2", {"rooms", "a1b2", R"({"zidor_rooms": {…}})"});
//     Filter(configs, manifest);                          // removes the files that the manifest doesn't list
//
// A fetch that finds nothing to apply returns no files.
#include "content/patches/Names.h"
#include "runtime/collections/Dictionary.h"

namespace DCC::Shared {

struct Manifest;

struct DCCConfig {
    std::string name;    // all versions of the file have the same name
    std::string hash;    // the hash of this version of the file
    std::string content; // JSON, written like the source files of the content
};

using HashToConfigs = Dictionary<std::string, DCCConfig>;

void Filter(HashToConfigs& configs, const Manifest& manifest);

} // namespace DCC::Shared
