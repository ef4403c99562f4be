#pragma once
// A button of the machine's art, as other strategies use it: with sounds, and a lock.
//
//     "More": {"Type": "UIElementButtonStrategy", "Tags": {"UIElement": "MoreButton", "ButtonLockObject": "MoreLock"},
//              "MetaData": {"ButtonSelectSoundName": "Click"}}
//
//     co_await More->Init();
//     More->OnPressed = [this] { … };
//     More->SetLocked(true);                        // a press makes the sound of an error, and calls OnLockedPressed
#include "slots/controls/BaseButton.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

// While it is locked, fingers do nothing to this one.
class UIElementBaseButtonStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<UIElementBaseButtonStrategy>& type);
    Routine Init();

    std::function<void()> OnPressed, OnLockedPressed; // called before the sound

    bool IsLocked() const noexcept { return _isLocked; }
    void SetLocked(bool isLocked);
    void SetEnable(bool isEnabled) const { ButtonComponent->SetButtonEnabled(isEnabled); }
    bool IsEnable() const { return ButtonComponent && ButtonComponent->IsButtonEnabled(); }
    SceneObject* Element() const { return UIElement.Get(); }

protected:
    virtual void ShowLock() { SetEnable(!IsLocked()); }
    Handle<SceneObject> UIElement;

private:
    void HandlePressedEvent(Ref<BaseButton>);

    Handle<BaseButton> ButtonComponent; // that of UIElement, unless said
    Handle<SceneObject> ButtonLockObject;
    std::string ButtonSelectSoundName, ButtonSelectionErrorSoundName = "SelectionError";
    bool _isLocked = false;
};

// This one can be pressed all the same, and shows by its colour that it is locked.
class UIElementButtonStrategy final : public UIElementBaseButtonStrategy {
public:
    static void Describe(DescriptionOf<UIElementButtonStrategy>& type);

private:
    void ShowLock() override;
    Handle<SceneObject> ButtonFillObject; // what the button's ButtonFillComponent names, unless said
};

} // namespace ZodaDerira2::Strategies
