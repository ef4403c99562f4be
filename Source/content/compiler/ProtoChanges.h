#pragma once
// Records what was added to a version of the content, so that it can be removed again. This also restores the content
// that was replaced, for all references to it.
//
//     ProtoChanges changes(*root);
//     changes.Add(room, "zidor_rooms.london");
//     changes.AddTo(*rooms, room, "zidor_rooms.london");
//     changes.Undo();                                        // the last change first
//
// The owner of a change is the path of the content object that was added; the changes for its parts have the same
// owner.
#include "content/ProtoCollection.h"
#include "content/compiler/ProtoDataRoot.h"
#include "runtime/collections/HashSet.h"

namespace Brackwen::Sim::Proto {

class ProtoChanges {
public:
    explicit ProtoChanges(ProtoDataRoot& root) : _root(root) {}

    void Add(const Ref<ProtoIdentifiable>& proto, std::string owner);
    void AddTo(AnyProtoCollection& collection, const Ref<ProtoIdentifiable>& proto, std::string owner);
    // Says whether the content with that id came with these changes.
    bool Contains(int32_t protoID) const { return _added.Contains(protoID); }
    std::vector<int32_t> ProtoIDs() const { return {_added.begin(), _added.end()}; }

    void Undo();
    void UndoFor(const HashSet<std::string>& owners);

private:
    struct Change {
        int32_t protoID;
        Ref<ProtoIdentifiable> before;      // the content that had the id; null if none had
        Ref<AnyProtoCollection> collection; // the collection it was added to; null for a change of the version itself
        std::string owner;
    };
    void Undo(const Change& change);

    ProtoDataRoot& _root;
    std::vector<Change> _changes;
    HashSet<int32_t> _added;
};

} // namespace Brackwen::Sim::Proto
