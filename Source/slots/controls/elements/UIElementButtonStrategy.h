#pragma once
// Makes a button of the machine available to other strategies, and adds sounds and a lock.
//
//     "More": {"Type": "UIElementButtonStrategy", "Tags": {"UIElement": "MoreButton", "ButtonLockObject": "MoreLock"},
//              "MetaData": {"ButtonSelectSoundName": "Click"}}
//
//     co_await More->Init();
//     More->OnPressed = [self = Handle<Hud>(this)] { if (self) … };      // the button may outlive the Hud
//     More->SetLocked(true);                        // a press now calls OnLockedPressed, and plays the error sound
#include "slots/controls/BaseButton.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

// A button that ignores touches while it is locked.
class UIElementBaseButtonStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<UIElementBaseButtonStrategy>& type);
    Routine Init();

    std::function<void()> OnPressed, OnLockedPressed; // called before the sound is played

    bool IsLocked() const noexcept { return _isLocked; }
    void SetLocked(bool isLocked);
    void SetEnable(bool isEnabled) const {
        if (ButtonComponent) ButtonComponent->SetButtonEnabled(isEnabled);
    }
    bool IsEnable() const { return ButtonComponent && ButtonComponent->IsButtonEnabled(); }
    SceneObject* Element() const { return UIElement.Get(); }

protected:
    virtual void ShowLock() { SetEnable(!IsLocked()); }
    virtual void FindFill() {}
    Handle<SceneObject> UIElement;

private:
    void HandlePressedEvent(Ref<BaseButton>);
    const WeakAction<Ref<BaseButton>> _onPressed{this, &UIElementBaseButtonStrategy::HandlePressedEvent};

    Handle<BaseButton> ButtonComponent; // defaults to the BaseButton of UIElement
    Handle<SceneObject> ButtonLockObject;
    std::string ButtonSelectSoundName, ButtonSelectionErrorSoundName = "SelectionError";
    bool _isLocked = false;
};

// A button that can be pressed even while it is locked. Its colour indicates the lock.
class UIElementButtonStrategy final : public UIElementBaseButtonStrategy {
public:
    static void Describe(DescriptionOf<UIElementButtonStrategy>& type);

private:
    void ShowLock() override;
    void FindFill() override;
    // Defaults to the object in the button's ButtonFillComponent. In that case, the object keeps the template's colour
    // until SetLocked() is first called after Init().
    Handle<SceneObject> ButtonFillObject;
};

} // namespace ZodaDerira2::Strategies
