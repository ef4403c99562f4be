#pragma once
// An inventory of unique items, such as the player's portraits. The number of items is limited.
//
//     class PortraitItemInventory : public UniqueInventory<PortraitItem> { … };
//     if (!portraits->Add(item, true)) …                              // the inventory is full
//     portraits->OnChange().Add({this, &Album::Refresh}, _removalToken);
//     for (const Ref<PortraitItem>& item : portraits->Items()) …      // in insertion order
//
// Items that are simulation objects become children of the inventory. OnChange() is also invoked when an item changes.
#include "content/Names.h"
#include "core/utilities/IQzBindable.h"
#include "simulation/SimObject.h"

namespace Brackwen::Sim {

struct UniqueInventorySoftLimitChangeEvent {
    int32_t OldInventoryLimit = 0;
    static void Describe(DescriptionOf<UniqueInventorySoftLimitChangeEvent>& type);
};
struct UniqueInventoryHardLimitChangeEvent {
    int32_t OldInventoryLimit = 0;
    static void Describe(DescriptionOf<UniqueInventoryHardLimitChangeEvent>& type);
};

// The part of UniqueInventory that doesn't depend on the item type.
class AnyUniqueInventory : public SimObject {
public:
    static constexpr std::string_view LogChannel = "UniqueInventory";
    static constexpr int32_t cDefaultLimit = 999;

    static void Describe(DescriptionOf<AnyUniqueInventory>& type);

    int32_t Count() const noexcept { return static_cast<int32_t>(_itemList.size()); }
    int32_t SoftLimit() const noexcept { return _softLimit; }
    void SetSoftLimit(int32_t limit); // clamped to the hard limit
    int32_t HardLimit() const noexcept { return _hardLimit; }
    void SetHardLimit(int32_t limit); // removes the newest items if the limit is exceeded
    bool IsAtSoftCap() const noexcept { return Count() >= _softLimit; }

    void ClearAndRemoveItemsFromSim();
    void StartSession();
    WeakEvent<>& OnChange() { return _onChange; }

protected:
    virtual bool AddItem(const Ref<Object>& item, bool honorSoftLimit); // returns false if the inventory is full
    void RemoveItem(const Ref<Object>& item);
    const std::vector<Ref<Object>>& AllItems() const noexcept { return _itemList; }
    std::vector<Ref<Object>> TakeItems(); // empties the inventory, but keeps the items in the simulation
    virtual void ListenTo(const Ref<Object>& item) = 0;
    void ReportChange() { _onChange.Invoke(); }

private:
    void ListenToAll();

    std::vector<Ref<Object>> _itemList;
    int32_t _softLimit = cDefaultLimit;
    int32_t _hardLimit = cDefaultLimit;
    WeakEvent<> _onChange;
};

template<class TItem> class UniqueInventory : public AnyUniqueInventory {
public:
    std::vector<Ref<TItem>> Items() const { return Typed(AllItems()); }
    bool Add(const Ref<TItem>& item, bool honorSoftLimit) { return AddItem(item, honorSoftLimit); }
    void Remove(const Ref<TItem>& item) { RemoveItem(item); }
    std::vector<Ref<TItem>> ClearAndKeepItemsInSim() { return Typed(TakeItems()); }

protected:
    void ListenTo(const Ref<Object>& item) final {
        if (const auto bindable = item.As<IQzBindableOf<Ref<TItem>>>())
            bindable->AddOnChangeCallback(
                {this, [](UniqueInventory& self, const Ref<TItem>&) { self.ReportChange(); }});
    }

private:
    static std::vector<Ref<TItem>> Typed(const std::vector<Ref<Object>>& items) {
        std::vector<Ref<TItem>> typed;
        typed.reserve(items.size());
        for (const Ref<Object>& item : items) typed.push_back(item.Cast<TItem>());
        return typed;
    }
};

} // namespace Brackwen::Sim
