#pragma once
// Applies a series of patches to one version of the content. The patcher records which file each content object comes
// from, so that only changed content has to be reverted.
//
//     patcher->Revert(updatedOrMissingIds);                                 // if there are any
//     patcher->Apply(versionHash, changedConfigs, metaDataOfThem);          // keeps the rest of the earlier patches
//     patcher->GetPatchedMetaData().GatherConfigHashes()
//
// No program uses this header yet.
#include "content/patches/DCCMetaData.h"
#include "content/patches/DCCPatcher.h"

namespace DCC::Shared {

class DCCPatcher_Incremental : public DCCPatcher {
public:
    void Initialize(Ref<DCCParser> parser, Ref<ProtoDataRoot> dataRoot);

    void Apply(const std::string& versionHash, const HashToConfigs& newConfigs, const NameToMetaData& newMetaData);
    void Revert(const std::vector<int32_t>& protoIds);
    void RevertAll() = delete;

    const NameToMetaData& GetPatchedMetaData() const noexcept { return _patchedMetaData; }

private:
    NameToMetaData _patchedMetaData;
};

} // namespace DCC::Shared
