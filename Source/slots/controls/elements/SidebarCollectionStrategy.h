#pragma once
// Clears the screen for something big: everything at its edges slides off, each over its own edge, and comes back.
//
//     "Bars": {"Type": "SidebarCollectionStrategy", "Tags": {"TopBar": ["Jackpots"], "BottomBar": ["UIControls"]}}
//     "wait Bars Init", "wait Bars Hide", …, "wait Bars Show"
//     "call Bars LockItems Jackpots"                     stays where it is from now on
//     "wait Bars AddTag ChestMeter TopRight"             adds one, which leaves over the corner
//
// The events HIDE_SIDEBAR, LEAVE_GAME and SHOW_SIDEBAR do the same. SIDEBAR_HID and SIDEBAR_SHOWED follow.
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2 {

enum class eBarTypes : int32_t { eNone, eTopBar, eLeftBar, eRightBar, eBottomBar };
void Describe(DescriptionOf<eBarTypes>& type);

namespace Strategies {

class SidebarCollectionStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<SidebarCollectionStrategy>& type);

    // The data of ADD_TO_SIDEBAR_COLLECTION.
    using Additions = Dictionary<Ref<SceneObject>, eBarTypes>;

private:
    using Bar = std::vector<Handle<SceneObject>>;
    struct Item {
        Handle<SceneObject> object;
        Vec3 way;  // off the screen; zero: it stays
        Vec3 home; // where it was when it was collected
    };

    Routine Init();
    Routine Show();
    Routine Hide();
    Routine HideInstant();
    void ForceShowByTag(const Words& tags); // even locked ones
    void RemoveObjectFromHiddenListByTag(const Words& tags);
    void LockItems(const Words& tags) { _locked.insert(_locked.end(), tags.begin(), tags.end()); }
    void UnlockAllItems() { _locked.clear(); }
    Routine AddTag(Words words);

    void Handle_ADD_TO_SIDEBAR_COLLECTION(const Value& data);
    void Handle_HIDE_SIDEBAR() { StartRoutine(Hide()); }
    void Handle_SHOW_SIDEBAR() { StartRoutine(Show()); }

    void Add(eBarTypes bar, SceneObject& object);
    void Refresh();
    void ShowOne(Item& item);
    bool HideOne(Item& item, float seconds); // false if it stays
    bool IsLocked(const Item& item) const;

    Bar TopBar, LeftBar, RightBar, BottomBar;
    float Timing = 0.25f, Magnitude = 3500;
    std::vector<Item> _items;
    uint32_t _asked = 0; // how often to show or hide them all
    Words _locked;
};

} // namespace Strategies
} // namespace ZodaDerira2
