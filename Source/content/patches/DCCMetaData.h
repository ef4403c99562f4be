#pragma once
// Which content the files of a patch define, without compiling it.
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
    // None, and an error in the log, for a file that isn't a JSON object. Names that no content class has don't count.
    static std::optional<DCCMetaData> From(const DCCConfig& config, const ProtoTypeRegistry& types);
    void Add(std::string protoPath);
    std::string ToString() const;

    std::string name, hash; // of the file
    HashSet<int32_t> protoIds;
    HashSet<std::string> protoPaths;
};

// By the name of the file.
class NameToMetaData : public Dictionary<std::string, DCCMetaData> {
public:
    HashSet<int32_t> GatherProtoIds() const;
    std::vector<std::string> GatherConfigHashes() const;
    int32_t CountProtoIds() const; // those that several files define count for each

    // A file that is here already takes the other's hash, and its ids besides its own.
    void UnionWith(const NameToMetaData& that);
    void ExceptWith(const std::vector<int32_t>& protoIds);
};

} // namespace DCC::Shared
