#pragma once
// Lists the content that a patch file defines, without compiling the file.
//
//     NameToMetaData patched;
//     if (auto metaData = DCCMetaData::From(config, types)) patched.Add(config.name, *metaData);
//     patched.GatherProtoIds()
#include "content/patches/DCCConfig.h"
#include "runtime/collections/HashSet.h"

namespace Brackwen::Sim::Proto {
class ProtoTypeRegistry;
}

namespace DCC::Shared {

struct DCCMetaData {
    // Returns nullopt and logs an error if the file doesn't contain a JSON object. Names without a content class are
    // ignored.
    static std::optional<DCCMetaData> From(const DCCConfig& config, const ProtoTypeRegistry& types);
    void Add(std::string protoPath);
    std::string ToString() const;

    std::string name, hash; // the file's name and hash
    HashSet<int32_t> protoIds;
    HashSet<std::string> protoPaths;
};

// The metadata of patch files, by file name.
class NameToMetaData : public Dictionary<std::string, DCCMetaData> {
public:
    HashSet<int32_t> GatherProtoIds() const;
    std::vector<std::string> GatherConfigHashes() const;
    int32_t CountProtoIds() const; // counts an id once for each file that defines it

    // UnionWith() adds the files of `that`. A file that is in both gets the hash from `that` and the ids of both.
    // ExceptWith() removes the ids from all files. Neither function changes the `protoPaths` of existing files.
    void UnionWith(const NameToMetaData& that);
    void ExceptWith(const std::vector<int32_t>& protoIds);
};

} // namespace DCC::Shared
