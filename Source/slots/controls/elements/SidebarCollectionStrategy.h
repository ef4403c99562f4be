#pragma once
// Clears the screen for something big: the objects in its four bars slide off over the nearest edge, and come back.
//
//     "Bars": {"Type": "SidebarCollectionStrategy", "Tags": {"TopBar": ["Jackpots"], "BottomBar": ["UIControls"]}}
//     "wait Bars Init", "wait Bars Hide", …, "wait Bars Show"
//     "call Bars LockItems Jackpots"                     keeps this object where it is
//     "wait Bars AddTag ChestMeter TopRight"             adds an object, which leaves over that corner
//
// HIDE_SIDEBAR and LEAVE_GAME also hide the bars, and SHOW_SIDEBAR shows them. SIDEBAR_HID or SIDEBAR_SHOWED follows.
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
        Vec3 way;  // the direction off the screen; zero if it stays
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
    uint32_t _asked = 0; // counts the calls of Show and Hide; a new one ends a running Hide
    Words _locked;
};

} // namespace Strategies
} // namespace ZodaDerira2
