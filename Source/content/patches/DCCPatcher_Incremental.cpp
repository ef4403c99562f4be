#include "content/patches/DCCPatcher_Incremental.h"

namespace DCC::Shared {

void DCCPatcher_Incremental::Initialize(Ref<DCCParser> parser, Ref<ProtoDataRoot> dataRoot) {
    if (_dataRoot != dataRoot) _patchedMetaData.Clear();
    DCCPatcher::Initialize(std::move(parser), std::move(dataRoot));
}

void DCCPatcher_Incremental::Apply(const std::string& versionHash, const HashToConfigs& newConfigs,
                                   const NameToMetaData& newMetaData) {
    if (CurrentStage() == Stage::COMPLETE_PATCHING) Revert({}); // reverts nothing, but allows the next Apply()
    DCCPatcher::Apply(versionHash, newConfigs);
    _patchedMetaData.UnionWith(newMetaData);
}

void DCCPatcher_Incremental::Revert(const std::vector<int32_t>& protoIds) {
    HashSet<std::string> paths;
    for (int32_t id : protoIds)
        if (_dataRoot) paths.Add(_dataRoot->ToPath(id));
    if (DCCPatcher::Revert(paths)) _patchedMetaData.ExceptWith(protoIds);
}

} // namespace DCC::Shared
