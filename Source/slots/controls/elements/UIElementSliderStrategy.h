#pragma once
// A panel of controls that slides in when the player taps or drags its grip. A tap that opens the panel also stops the
// marketing messages in the message bar, and a tap that closes it restarts them.
//
//     "Panel": {"Type": "UIElementSliderStrategy", "Strategies": {"AttachToAnchor": "Bottom", "MessageBarStrategies": "Bar"},
//               "MetaData": {"BundleName": "fruit", "AssetPath": "Prefabs/Panel", "EndPosition": "0,300"},
//               "Tags": {"UIToggleButton": "PanelGrip"}}
//
// In the template, "PopsicleUI/Slider" is the object that slides, and "anchor/ui" below it is the object that the
// player drags. SHOW_UI_CONTROLS, HIDE_UI_CONTROLS, LOCK_UI_CONTROLS and UNLOCK_UI_CONTROLS show, hide, lock and unlock
// the panel. The panel dispatches HIDDEN_UI_CONTROLS once it is hidden.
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
