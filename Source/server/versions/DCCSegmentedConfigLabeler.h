#pragma once
// Records which patch files define each content object. Some files are made for a single segment of players, and the
// objects that they define don't exist for anybody else.
//
//     labeler->MarkStaticProtos(*root);                              // before the first patch
//     labeler->Execute(parser->GetAddedContent());
//     if (labeler->IsValid(quest->ProtoID(), playerConfigs->GetData())) …
//
// SegmentedProtoResolver.h provides a player's view of this content. No program uses these two headers yet. The server
// patches its content with DSCFlow (PatchFlow.h), and DSCFlow needs no labels.
#include "content/compiler/ProtoDataRoot.h"
#include "content/compiler/ProtoRawData.h"
#include "content/patches/Names.h"
#include "runtime/collections/HashSet.h"

#include <optional>

namespace DCC::Shared {

class DCCSegmentedConfigLabeler : public Object {
public:
    using ConfigHashes = HashSet<std::string>;

    bool Add(int32_t protoId, const std::string& configHash) { return _protoIdToConfigHashes[protoId].Add(configHash); }
    bool Remove(int32_t protoId, const std::string& configHash);
    void RemoveAll(const std::string& configHash);
    void Execute(ProtoRawData& added); // labels the objects that a patch defines

    void MarkStaticProtos(const ProtoDataRoot& root); // only the first call has an effect
    bool IsStatic(int32_t protoId) const { return _staticProtoIds && _staticProtoIds->Contains(protoId); }
    bool DoesTarget(int32_t protoId, const ConfigHashes& playerConfigs) const;
    bool IsValid(int32_t protoId, const ConfigHashes& playerConfigs) const {
        return IsStatic(protoId) || DoesTarget(protoId, playerConfigs);
    }

    void Reset();
    std::string ToString() const override;
    void Debug() const; // logs the ids of the compiled content

private:
    Dictionary<int32_t, ConfigHashes> _protoIdToConfigHashes;
    std::optional<HashSet<int32_t>> _staticProtoIds;
};

} // namespace DCC::Shared
