#include "content/patches/DCCMetaData.h"

#include "content/compiler/ProtoIDGen.h"
#include "content/compiler/ProtoTypeRegistry.h"
#include "content/patches/Logger.h"
#include "runtime/json/JsonValue.h"
#include "runtime/text/Format.h"
#include "runtime/text/Strings.h"

namespace DCC::Shared {

static std::optional<JsonObject> TryParse(const std::string& json) {
    try {
        return JsonValue::Parse(json).As<JsonObject>();
    } catch (const Exception&) {
        return {};
    }
}

std::optional<DCCMetaData> DCCMetaData::From(const DCCConfig& config, const ProtoTypeRegistry& types) {
    const std::optional<JsonObject> entries = TryParse(config.content);
    if (!entries) {
        Logger::LogError("Failed to deserialize json file: " + config.hash);
        return {};
    }
    DCCMetaData metaData{.name = config.name, .hash = config.hash};
    for (const auto& [key, value] : *entries) {
        if (types.IsValidCategory(key)) {
            if (const auto* category = value.TryAs<JsonObject>())
                for (const auto& [name, entry] : *category) metaData.Add(key + '.' + name);
        } else if (types.IsValidInstanceID({{}, key})) {
            metaData.Add(key);
        }
    }
    return metaData;
}

void DCCMetaData::Add(std::string protoPath) {
    protoIds.Add(ProtoIDGen::FromPath(protoPath));
    protoPaths.Add(std::move(protoPath));
}

std::string DCCMetaData::ToString() const {
    return Format("DCCMetaData '{0}' ({1}) has {2} records:\n\tProto IDs: {3}\n\tProto Paths: {4}\n", name, hash,
                  protoIds.Count(), Join(protoIds, ","), Join(protoPaths, ","));
}

HashSet<int32_t> NameToMetaData::GatherProtoIds() const {
    HashSet<int32_t> ids;
    for (const auto& [name, metaData] : *this)
        for (int32_t id : metaData.protoIds) ids.Add(id);
    return ids;
}

std::vector<std::string> NameToMetaData::GatherConfigHashes() const {
    std::vector<std::string> hashes;
    for (const auto& [name, metaData] : *this) hashes.push_back(metaData.hash);
    return hashes;
}

int32_t NameToMetaData::CountProtoIds() const {
    int32_t count = 0;
    for (const auto& [name, metaData] : *this) count += metaData.protoIds.Count();
    return count;
}

void NameToMetaData::UnionWith(const NameToMetaData& that) {
    for (const auto& [name, other] : that) {
        DCCMetaData* own = Find(name);
        if (!own) {
            Add(name, other);
            continue;
        }
        for (int32_t id : other.protoIds) own->protoIds.Add(id);
        own->hash = other.hash;
    }
}

void NameToMetaData::ExceptWith(const std::vector<int32_t>& protoIds) {
    for (auto& [name, metaData] : *this)
        for (int32_t id : protoIds) metaData.protoIds.Remove(id);
}

} // namespace DCC::Shared
