#include "server/versions/DCCSegmentedConfigLabeler.h"

#include "content/compiler/ProtoIDGen.h"
#include "content/patches/Logger.h"
#include "runtime/text/Strings.h"

#include <algorithm>

namespace DCC::Shared {

bool DCCSegmentedConfigLabeler::Remove(int32_t protoId, const std::string& configHash) {
    ConfigHashes* hashes = _protoIdToConfigHashes.Find(protoId);
    return hashes && hashes->Remove(configHash);
}

void DCCSegmentedConfigLabeler::RemoveAll(const std::string& configHash) {
    for (auto& [protoId, hashes] : _protoIdToConfigHashes) hashes.Remove(configHash);
}

void DCCSegmentedConfigLabeler::Execute(ProtoRawData& added) {
    for (const auto& [instance, file] : added.InstanceRawData())
        Add(ProtoIDGen::FromPath(instance.ToString()), file->FileName);
    for (const auto& [name, category] : added.CategoryRawData())
        for (const auto& [entry, file] : category.Entries)
            Add(ProtoIDGen::FromPath(name + '.' + entry), file->FileName);
}

void DCCSegmentedConfigLabeler::MarkStaticProtos(const ProtoDataRoot& root) {
    if (_staticProtoIds) return;
    _staticProtoIds.emplace();
    for (int32_t protoId : root.GetAllProtoIds()) _staticProtoIds->Add(protoId);
}

bool DCCSegmentedConfigLabeler::DoesTarget(int32_t protoId, const ConfigHashes& playerConfigs) const {
    const ConfigHashes* hashes = _protoIdToConfigHashes.Find(protoId);
    return hashes && std::ranges::any_of(*hashes, [&](const auto& hash) { return playerConfigs.Contains(hash); });
}

void DCCSegmentedConfigLabeler::Reset() {
    _protoIdToConfigHashes.Clear();
    _staticProtoIds.reset();
}

std::string DCCSegmentedConfigLabeler::ToString() const {
    const std::string count = _staticProtoIds ? std::to_string(_staticProtoIds->Count()) : "";
    std::string text = count + " static protos.\nDynamic proto-data labels:\n";
    for (const auto& [protoId, hashes] : _protoIdToConfigHashes)
        text += Format("\t{0}: [{1}]\n", protoId, Join(hashes, ","));
    return text;
}

void DCCSegmentedConfigLabeler::Debug() const {
    Logger::Log("Static proto-ids: " + (_staticProtoIds ? Join(*_staticProtoIds, ",") : ""));
}

} // namespace DCC::Shared
