#pragma once
// An object in the machine's scene that slides in and out.
//
//     "Drawer": {"Type": "UIElementHideableStrategy", "Tags": {"UIElement": "Drawer", "UIToggleButton": "DrawerGrip"},
//                "MetaData": {"StartPosition": "-400,0", "EndPosition": "0,0", "ShowEaseType": "BackOut"}}
//     "wait Drawer Init", "wait Drawer Show", …, "wait Drawer Hide"             each waits until the object has arrived
#include "slots/controls/BaseButton.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class UIElementHideableStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<UIElementHideableStrategy>& type);

    virtual Routine Init();
    virtual Routine Show();
    virtual Routine Hide();
    virtual Routine ToggleHidden();
    virtual void ForceStartingPosition(); // hides the object immediately, even if it is locked
    virtual Routine Lock();               // Show, Hide and ToggleHidden don't move the object until UnLock
    virtual Routine UnLock();

protected:
    Handle<SceneObject> UIElement;
    bool _isHidden = true, _isLocked = false;

private:
    Routine SlideTo(bool isHidden);
    void FlipTo(float degrees);
    void OnTogglePressed(Ref<BaseButton>) { StartRoutine(ToggleHidden()); }
    const WeakAction<Ref<BaseButton>> _onToggle{this, &UIElementHideableStrategy::OnTogglePressed};

    Vec3 StartPosition, EndPosition; // the hidden and the visible position
    float ShowDuration = 0.15f, HideDuration = 0.15f;
    std::string ShowEaseType = "QuadIn", HideEaseType = "BackOut";
    Handle<SceneObject> UIToggleButton;
    Handle<SceneObject> FlipImage; // upside down while UIElement is hidden
    RoutineId _sliding;
};

} // namespace ZodaDerira2::Strategies
