#pragma once
// Slides the objects at the edges of the screen out of view and back. Each of the four bars lists the objects that
// leave over one edge.
//
//     "Bars": {"Type": "SidebarCollectionStrategy", "Tags": {"TopBar": ["Jackpots"], "BottomBar": ["UIControls"]}}
//     "wait Bars Init", "wait Bars Hide", …, "wait Bars Show"
//     "call Bars LockItems Jackpots"                     keeps this object in place
//     "wait Bars AddTag ChestMeter TopRight"             adds an object that slides off over that corner
//
// HIDE_SIDEBAR and LEAVE_GAME also hide the bars, and SHOW_SIDEBAR shows them. The strategy then dispatches SIDEBAR_HID
// or SIDEBAR_SHOWED.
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
        Vec3 direction;     // direction in which the object leaves the screen; zero if it stays
        Vec3 shownPosition; // the object's position while it is visible
    };

    Routine Init();
    Routine Show();
    Routine Hide();
    Routine HideInstant();
    void ForceShowByTag(const Words& tags); // also shows locked objects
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
    bool HideOne(Item& item, float seconds); // returns false if the object stays
    bool IsLocked(const Item& item) const;

    Bar TopBar, LeftBar, RightBar, BottomBar;
    float Timing = 0.25f, Magnitude = 3500;
    std::vector<Item> _items;
    uint32_t _callCount = 0; // number of calls of Show and Hide; a new call ends a running Hide
    Words _locked;
};

} // namespace Strategies
} // namespace ZodaDerira2
