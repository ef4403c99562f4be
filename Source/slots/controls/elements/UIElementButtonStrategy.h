#pragma once
// Lets other strategies use a button of the machine's art, with sounds and a lock.
//
//     "More": {"Type": "UIElementButtonStrategy", "Tags": {"UIElement": "MoreButton", "ButtonLockObject": "MoreLock"},
//              "MetaData": {"ButtonSelectSoundName": "Click"}}
//
//     co_await More->Init();
//     More->OnPressed = [self = Handle<Hud>(this)] { if (self) … };      // the button may outlive it
//     More->SetLocked(true);                        // a press plays the error sound, and calls OnLockedPressed
#include "slots/controls/BaseButton.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

// A button that ignores touches while it is locked.
class UIElementBaseButtonStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<UIElementBaseButtonStrategy>& type);
    Routine Init();

    std::function<void()> OnPressed, OnLockedPressed; // called before the sound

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

    Handle<BaseButton> ButtonComponent; // by default that of UIElement
    Handle<SceneObject> ButtonLockObject;
    std::string ButtonSelectSoundName, ButtonSelectionErrorSoundName = "SelectionError";
    bool _isLocked = false;
};

// A button that can be pressed even while it is locked, and shows the lock by its colour.
class UIElementButtonStrategy final : public UIElementBaseButtonStrategy {
public:
    static void Describe(DescriptionOf<UIElementButtonStrategy>& type);

private:
    void ShowLock() override;
    void FindFill() override;
    // By default, the object that the button's ButtonFillComponent names. It then keeps the template's colour until the
    // first call of SetLocked() after Init().
    Handle<SceneObject> ButtonFillObject;
};

} // namespace ZodaDerira2::Strategies
