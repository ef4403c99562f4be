#include "screens/ui/widgets/TapTipTarget.h"

#include "engine/ui/Layout.h"
#include "engine/ui/Screen.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/panels/BrackwenStackPanelManager.h"

namespace Brackwen::Client {

using TapTipAnchor = TapTipTarget::TapTipAnchor;
QZ_ENUMERATION(TapTipAnchor, Center, Left, Right, Top, Bottom)

void TapTipTarget::Describe(DescriptionOf<TapTipTarget>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("TapTipId", &TapTipTarget::TapTipId);
    type.Field("AnchorAlignment", &TapTipTarget::AnchorAlignment);
    type.Field("Offset", &TapTipTarget::Offset);
    type.Injects(&TapTipTarget::_actionRegistry, &TapTipTarget::_panels);
}

void TapTipTarget::Start() { _actions.On(_actionRegistry, "show_tap_tip", this, &TapTipTarget::OnShowTapTip); }

Vec2 TapTipTarget::OffsetOfTip() const {
    switch (AnchorAlignment) {
    case TapTipAnchor::Left: return {-Offset, 0};
    case TapTipAnchor::Right: return {Offset, 0};
    case TapTipAnchor::Top: return {0, Offset};
    case TapTipAnchor::Bottom: return {0, -Offset};
    default: return {};
    }
}

void TapTipTarget::OnShowTapTip(const ShowTapTipParam& wanted) {
    if (IsActive() && wanted.TapTipId == TapTipId) StartRoutine(PlaceTip(wanted.PanelId));
}

// Waits for the end of the frame first, because a new tip has no texts, and thus no height, before that.
Routine TapTipTarget::PlaceTip(int32_t panelId) {
    co_await EndOfFrame();
    const auto* panel = _panels->GetPanel(panelId);
    if (!panel) co_return;
    SceneObject& tip = panel->Owner();
    LayOutNow(tip);
    const auto* canvas = tip.GetAbove<Canvas>();
    const Vec2 half = tip.Area.size * tip.Place.scale * (canvas ? canvas->Scale() / 2 : 0.5f);
    const Vec2 pixel = LocalToScreen(Owner(), OffsetOfTip()), screen = Screen::Of(*this).Size;
    const auto bound = [](float at, float margin, float length) {
        return std::max(margin, std::min(at, length - margin)); // a tip that is too wide is aligned to the left
    };
    const auto at = ScreenToLocal(*tip.Parent(), {bound(pixel.x, half.x, screen.x), bound(pixel.y, half.y, screen.y)});
    if (at) tip.Place.position = *at - tip.Place.AnchorIn(tip.Parent()->Area);
}

} // namespace Brackwen::Client
