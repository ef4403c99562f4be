#pragma once
// A panel of controls that comes up when the player taps its grip or pulls it. While it is up, the message bar doesn't
// show marketing messages.
//
//     "Panel": {"Type": "UIElementSliderStrategy", "Strategies": {"AttachToAnchor": "Bottom", "MessageBarStrategies": "Bar"},
//               "MetaData": {"BundleName": "fruit", "AssetPath": "Prefabs/Panel", "EndPosition": "0,300"},
//               "Tags": {"UIToggleButton": "PanelGrip"}}
//
// The template's "PopsicleUI/Slider" slides, and the player drags "anchor/ui" below it. SHOW_UI_CONTROLS,
// HIDE_UI_CONTROLS, LOCK_UI_CONTROLS and UNLOCK_UI_CONTROLS do what they say; HIDDEN_UI_CONTROLS is dispatched once it
// is hidden.
#include "slots/controls/AttachToAnchorStrategy.h"
#include "slots/controls/bets/MessageBarStrategy.h"
#include "slots/controls/elements/UIElementHideableStrategy.h"
#include "slots/screens/DragSlider.h"

namespace ZodaDerira2::Strategies {

class UIElementSliderStrategy final : public UIElementHideableStrategy {
public:
    static void Describe(DescriptionOf<UIElementSliderStrategy>& type);

    Routine Init() override;
    Routine Show() override;
    Routine Hide() override;
    Routine ToggleHidden() override;
    Routine Lock() override;
    Routine UnLock() override;

private:
    void OnSliderDragging(Vec2 offset);
    void Handle_SHOW_UI_CONTROLS() { StartRoutine(Show()); }
    void Handle_HIDE_UI_CONTROLS() { StartRoutine(Hide()); }
    void Handle_LOCK_UI_CONTROLS() { StartRoutine(Lock()); }
    void Handle_UNLOCK_UI_CONTROLS() { _isLocked = false; }
    void SetSlideable(bool canSlide) const {
        if (_slider) _slider->SetSlideable(canSlide);
    }

    std::string BundleName = "main", AssetPath;
    Handle<AttachToAnchorStrategy> AttachToAnchor;
    std::string OpenSoundName, CloseSoundName;
    std::vector<Handle<MessageBarStrategy>> MessageBarStrategies; // only the first one is used
    Handle<SceneObject> UITransform;                              // the object that the player drags
    Handle<DragSlider> _slider;
};

} // namespace ZodaDerira2::Strategies
