#pragma once
// The metadata of a patch says which content its files define. The content isn't compiled for that.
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
    // Returns an empty optional, and logs an error, if the file has no JSON object. Names without a content class are
    // ignored.
    static std::optional<DCCMetaData> From(const DCCConfig& config, const ProtoTypeRegistry& types);
    void Add(std::string protoPath);
    std::string ToString() const;

    std::string name, hash; // the file's name and hash
    HashSet<int32_t> protoIds;
    HashSet<std::string> protoPaths;
};

// The metadata of each file, by the file's name.
class NameToMetaData : public Dictionary<std::string, DCCMetaData> {
public:
    HashSet<int32_t> GatherProtoIds() const;
    std::vector<std::string> GatherConfigHashes() const;
    int32_t CountProtoIds() const; // an id counts once for each file that defines it

    // UnionWith adds the other's files. If a file is in both, it gets the other's hash, and the ids of both. ExceptWith
    // removes the ids from all files. Neither changes the `protoPaths` of files that are there already.
    void UnionWith(const NameToMetaData& that);
    void ExceptWith(const std::vector<int32_t>& protoIds);
};

} // namespace DCC::Shared
