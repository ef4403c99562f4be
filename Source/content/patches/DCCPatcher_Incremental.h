#pragma once
// This patcher patches one version of the content again and again. It knows from which file each content object comes,
// so it reverts only what has changed.
//
//     patcher->Revert(updatedOrMissingIds);                                 // if there are any
//     patcher->Apply(versionHash, changedConfigs, metaDataOfThem);          // in addition to what is still there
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
