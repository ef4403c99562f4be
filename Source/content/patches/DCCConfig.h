#pragma once
// The files of a content patch, as they were downloaded.
//
//     HashToConfigs configs;
//     configs.Add("a1b2", {"rooms", "a1b2", R"({"zidor_rooms": {…}})"});
//     Filter(configs, manifest);                          // without what the manifest doesn't list
//
// A fetch that finds nothing to apply gives none.
#include "content/patches/Names.h"
#include "runtime/collections/Dictionary.h"

namespace DCC::Shared {

struct Manifest;

struct DCCConfig {
    std::string name;    // under which all versions of the file are known
    std::string hash;    // of this version
    std::string content; // JSON, written like the source files of the content
};

using HashToConfigs = Dictionary<std::string, DCCConfig>;

void Filter(HashToConfigs& configs, const Manifest& manifest);

} // namespace DCC::Shared
