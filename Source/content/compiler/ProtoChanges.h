#pragma once
// Records additions to a version of the content so that they can be undone. Undo() also restores replaced content, for
// all references to it.
//
//     ProtoChanges changes(*root);
//     changes.Add(room, "zidor_rooms.london");
//     changes.AddTo(*rooms, room, "zidor_rooms.london");
//     changes.Undo();                                        // in reverse order
//
// The owner of a change is the path of the content object that was added. Changes for the object's parts have the same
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
    // Returns whether these changes added the content with this id.
    bool Contains(int32_t protoID) const { return _added.Contains(protoID); }
    std::vector<int32_t> ProtoIDs() const { return {_added.begin(), _added.end()}; }

    void Undo();
    void UndoFor(const HashSet<std::string>& owners);

private:
    struct Change {
        int32_t protoID;
        Ref<ProtoIdentifiable> replaced;    // content that had the id before; null if there was none
        Ref<AnyProtoCollection> collection; // collection that the content was added to; null for the root
        std::string owner;
    };
    void Undo(const Change& change);

    ProtoDataRoot& _root;
    std::vector<Change> _changes;
    HashSet<int32_t> _added;
};

} // namespace Brackwen::Sim::Proto
