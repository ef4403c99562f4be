#include "slots/controls/elements/UIElementSliderStrategy.h"

#include "slots/model/WagerController.h"

#include <cmath>

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(UIElementSliderStrategy, UIElementHideableStrategy,
            (BundleName, AssetPath, AttachToAnchor, OpenSoundName, CloseSoundName, MessageBarStrategies, UITransform),
            (), "AnchorTransform", "Collider", "aCollider")

Routine UIElementSliderStrategy::Init() {
    using Self = UIElementSliderStrategy;
    Ref<SceneObject> built;
    if (AttachToAnchor) co_await AttachToAnchor->BuildControl("UIElemSlider", BundleName, AssetPath, built);
    if (SceneObject* element = built ? built->Find("PopsicleUI/Slider") : nullptr) UIElement = element;
    if (!UIElement)
        co_return QzLogger::LogError("Slots", "{0} of {1} has no PopsicleUI/Slider.", AssetPath, BundleName);
    co_await UIElementHideableStrategy::Init();

    _slider = UIElement->Get<DragSlider>();
    if (!_slider) _slider = &UIElement->Add<DragSlider>();
    if (built || !UITransform) UITransform = UIElement->Find("anchor/ui");
    _slider->uiTransform = UITransform;
    _slider->horizontalEnabled = false;
    _slider->maxStretchY = 40;
    _slider->draggingEvent.Add({this, &Self::OnSliderDragging});
    On(CoreEvents::HIDE_UI_CONTROLS, &Self::Handle_HIDE_UI_CONTROLS);
    On(CoreEvents::SHOW_UI_CONTROLS, &Self::Handle_SHOW_UI_CONTROLS);
    On(CoreEvents::UNLOCK_UI_CONTROLS, &Self::Handle_UNLOCK_UI_CONTROLS);
    On(CoreEvents::LOCK_UI_CONTROLS, &Self::Handle_LOCK_UI_CONTROLS);
    co_await NextFrame();
}

// Ends the drag and opens or closes the panel once the player has dragged far enough.
void UIElementSliderStrategy::OnSliderDragging(Vec2 offset) {
    static constexpr float cFarEnough = 60;
    if (std::abs(offset.y) <= cFarEnough) return;
    SetSlideable(false);
    _slider->ForceEndDrag();
    StartRoutine(offset.y > 0 ? Show() : Hide());
}

// Hide() is called twice, because the panel also handles the HIDE_UI_CONTROLS event with which it hides all controls.
Routine UIElementSliderStrategy::ToggleHidden() {
    if (_isLocked) co_return;
    const Handle<MessageBarStrategy> messages =
        MessageBarStrategies.empty() ? Handle<MessageBarStrategy>() : MessageBarStrategies.front();
    if (_isHidden) {
        if (messages) messages->StopCyclingMarketingMessages();
        if (messages) messages->ShowPromptMessage();
        co_await Show();
    } else {
        DispatchEvent(CoreEvents::HIDE_UI_CONTROLS);
        co_await Hide();
        if (messages && _isHidden) messages->StartCyclingMarketingMessages(); // the panel may have been reopened
    }
}

Routine UIElementSliderStrategy::Show() {
    PlaySound(OpenSoundName);
    co_await UIElementHideableStrategy::Show();
    SetSlideable(true);
    if (!_isLocked) DispatchEvent(CoreEvents::CHANGE_WAGER, eWagerType::eBetRefresh);
}

Routine UIElementSliderStrategy::Hide() {
    PlaySound(CloseSoundName);
    co_await UIElementHideableStrategy::Hide();
    if (!_isLocked) SetSlideable(true);
    DispatchEvent(CoreEvents::HIDDEN_UI_CONTROLS);
}

Routine UIElementSliderStrategy::Lock() {
    SetSlideable(false);
    return UIElementHideableStrategy::Lock();
}
Routine UIElementSliderStrategy::UnLock() {
    SetSlideable(true);
    return UIElementHideableStrategy::UnLock();
}

} // namespace ZodaDerira2::Strategies
