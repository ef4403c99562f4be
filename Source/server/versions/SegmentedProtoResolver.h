#pragma once
// A player's view of the content. It hides the objects that patches define for segments that the player isn't in.
//
//     auto content = New<SegmentedProtoResolver>(versions, playerConfigs, labeler);
//     content->GetOrDefaultByID<ProtoQuest>(questID)            // null if the quest isn't for this player
//
// No program uses this header yet.
#include "content/compiler/ProtoDataStore.h"
#include "game/player/PlayerConfigHashes.h"
#include "server/versions/DCCSegmentedConfigLabeler.h"

namespace DCC::Shared {

class SegmentedProtoResolver final : public Object, public IProtoResolver {
public:
    // Keeps using the content version that is current during this call. If `labeler` is null, players see all content.
    SegmentedProtoResolver(const Ref<IProtoResolver>& content, Ref<PlayerConfigHashes> playerConfigs,
                           Ref<DCCSegmentedConfigLabeler> labeler);

    bool CanGetActualProto(int32_t protoID) const;
    int32_t CountPlayerConfigs() const { return _playerConfigs ? _playerConfigs->GetData().Count() : 0; }

    bool HasContent() const override { return static_cast<bool>(_root); }
    Ref<ProtoEntry> EntryOf(int32_t protoID) override;
    const Type* GetTypeByID(int32_t protoID) override { return _root ? _root->GetTypeByID(protoID) : nullptr; }

private:
    const Ref<ProtoDataRoot> _root;
    const Ref<PlayerConfigHashes> _playerConfigs;
    const Ref<DCCSegmentedConfigLabeler> _labeler;
};

} // namespace DCC::Shared
