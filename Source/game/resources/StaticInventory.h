#pragma once
// An inventory for one kind of content, such as resources. It always has exactly one item for each content object. Only
// the amounts change.
//
//     const int32_t added = inventory->Add(proto, 30, true);        // less than 30 if the soft limit is reached
//     inventory->At(HardCodedProtoIDs::Resources::Chips)->StackCount()
//     for (const auto& [protoID, item] : *inventory) …
//
// `TItem` must have StackCount(), StackSoftLimit() and SetStackCount(). SetStackCount() must clamp the amount to the
// item's limits. Only the items are serialized. After deserialization, and for a new player, BuildIndex() updates them
// to match the content.
#include "content/Names.h"
#include "content/ProtoCollection.h"
#include "runtime/text/Format.h"
#include "simulation/SimObject.h"

namespace Brackwen::Sim {

// The result of adding an amount to a count. With `honorSoftCap`, the count doesn't grow beyond the soft limit. The new
// count is never negative.
struct StackGrant {
    int32_t added, newCount;
    static StackGrant Of(int32_t count, int32_t softLimit, int32_t amount, bool honorSoftCap);
};

template<class TKey, class TItem> class StaticInventory : public SimObject {
public:
    using Items = Dictionary<int32_t, Ref<TItem>>; // by content id

    // Removes items that are no longer in the content, and creates items for new content.
    void BuildIndex(const ProtoCollection<TKey>& totalSet) {
        for (const auto& [protoID, item] : std::exchange(_itemMap, {}))
            if (totalSet.ContainsKey(protoID)) _itemMap.Add(protoID, item);
        for (const Ref<TKey>& key : totalSet) // after the existing items, because the limits of new items may use them
            if (!_itemMap.Contains(key->ProtoID())) _itemMap.Add(key->ProtoID(), CreateItem(key));
        if constexpr (std::derived_from<TItem, ISimHierarchicalNode>)
            for (const auto& [protoID, item] : _itemMap)
                if (item->Parent().AsObject() != this) AddChild(item);
    }

    int32_t Count() const { return _itemMap.Count(); }
    auto begin() const { return _itemMap.begin(); }
    auto end() const { return _itemMap.end(); }
    Ref<TItem> Find(int32_t protoID) const { // null if the item doesn't exist
        const Ref<TItem>* item = _itemMap.Find(protoID);
        return item ? *item : nullptr;
    }
    const Ref<TItem>& At(int32_t protoID) const { return _itemMap.At(protoID); } // throws KeyNotFoundException

    // Returns the added amount, including any part that was lost because it exceeded the item's hard limit.
    int32_t Add(const ProtoRef<TKey>& key, int32_t amount, bool honorSoftCap) {
        TItem& item = RequireItem(key, "add");
        const StackGrant grant = StackGrant::Of(item.StackCount(), item.StackSoftLimit(), amount, honorSoftCap);
        if (grant.newCount != item.StackCount()) item.SetStackCount(grant.newCount);
        return grant.added;
    }
    void Set(const ProtoRef<TKey>& key, int32_t amount) { RequireItem(key, "set").SetStackCount(amount); }
    void Clear() { // sets all amounts to 0
        for (const auto& [protoID, item] : _itemMap) item->SetStackCount(0);
    }

protected:
    virtual Ref<TItem> CreateItem(const Ref<TKey>& key) = 0;

    Items _itemMap;

private:
    TItem& RequireItem(const ProtoRef<TKey>& key, std::string_view what) {
        const Ref<TItem>* item = _itemMap.Find(key.ProtoID());
        if (!item)
            throw InvalidOperationException(Format(what == "add" ? "Tried to add new key '{0}' to a static inventory"
                                                                 : "Tried to set new key '{0}' in a static inventory",
                                                   key));
        return **item;
    }
};

} // namespace Brackwen::Sim
