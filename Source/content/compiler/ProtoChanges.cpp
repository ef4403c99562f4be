#include "content/compiler/ProtoChanges.h"

#include <ranges>

namespace Brackwen::Sim::Proto {

void ProtoChanges::Add(const Ref<ProtoIdentifiable>& proto, std::string owner) {
    _changes.push_back({proto->ProtoID(), RefTo(_root.EntryOf(proto->ProtoID())->Find()), nullptr, std::move(owner)});
    _added.Add(proto->ProtoID());
    _root.AddProto(proto);
}

void ProtoChanges::AddTo(AnyProtoCollection& collection, const Ref<ProtoIdentifiable>& proto, std::string owner) {
    if (collection.ContainsKey(proto->ProtoID())) return;
    collection.Add(proto);
    _changes.push_back({proto->ProtoID(), nullptr, RefTo(&collection), std::move(owner)});
}

void ProtoChanges::Undo(const Change& change) {
    if (change.collection) {
        change.collection->Remove(change.protoID);
        return;
    }
    _added.Remove(change.protoID);
    if (change.replaced)
        _root.AddProto(change.replaced);
    else
        _root.RemoveProto(change.protoID);
}

void ProtoChanges::Undo() {
    for (const Change& change : std::views::reverse(_changes)) Undo(change);
    _changes.clear();
}

void ProtoChanges::UndoFor(const HashSet<std::string>& owners) {
    for (const Change& change : std::views::reverse(_changes))
        if (owners.Contains(change.owner)) Undo(change);
    std::erase_if(_changes, [&](const Change& change) { return owners.Contains(change.owner); });
}

} // namespace Brackwen::Sim::Proto
