#pragma once
// The element to which a tap tip points. The tip appears next to it, and always within the screen.
//
//     {"type": "TapTipTarget", "TapTipId": "resource_chips", "AnchorAlignment": "Bottom", "Offset": 60}
//
//     registry->TriggerAction("show_tap_tip", ShowTapTipParam{"resource_chips", panelId});
#include "screens/EngineNames.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class BrackwenStackPanelManager;
class UIActionRegistry;

struct ShowTapTipParam;

class TapTipTarget final : public Component {
public:
    enum class TapTipAnchor : int32_t { Center, Left, Right, Top, Bottom };

    static void Describe(DescriptionOf<TapTipTarget>& type);
    std::string TapTipId;
    TapTipAnchor AnchorAlignment = TapTipAnchor::Center; // the side on which the tip appears
    float Offset = 0;                                    // distance of the tip from the element's middle

    void Start() override;

private:
    void OnShowTapTip(const ShowTapTipParam& wanted);
    Routine PlaceTip(int32_t panelId);
    Vec2 OffsetOfTip() const;

    Ref<UIActionRegistry> _actionRegistry;
    Ref<BrackwenStackPanelManager> _panels;
    ActionSubscriber _actions;
};
void Describe(DescriptionOf<TapTipTarget::TapTipAnchor>& type);

} // namespace Brackwen::Client
