#include "server/versions/SegmentedProtoResolver.h"

namespace DCC::Shared {

static Ref<ProtoDataRoot> RootOf(const Ref<IProtoResolver>& content) {
    if (const auto store = content.As<Sim::ProtoDataStore>()) return store->LoadedData();
    return content.As<ProtoDataRoot>();
}

SegmentedProtoResolver::SegmentedProtoResolver(const Ref<IProtoResolver>& content,
                                               Ref<PlayerConfigHashes> playerConfigs,
                                               Ref<DCCSegmentedConfigLabeler> labeler)
    : _root(RootOf(content)), _playerConfigs(std::move(playerConfigs)), _labeler(std::move(labeler)) {}

bool SegmentedProtoResolver::CanGetActualProto(int32_t protoID) const {
    if (!_root || !_labeler) return static_cast<bool>(_root);
    return _labeler->IsStatic(protoID) || (_playerConfigs && _labeler->DoesTarget(protoID, _playerConfigs->GetData()));
}

Ref<ProtoEntry> SegmentedProtoResolver::EntryOf(int32_t protoID) {
    return CanGetActualProto(protoID) ? _root->EntryOf(protoID) : New<ProtoEntry>(protoID);
}

} // namespace DCC::Shared
