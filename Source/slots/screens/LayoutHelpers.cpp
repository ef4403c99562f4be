#include "slots/screens/LayoutHelpers.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "runtime/text/Utf.h"
#include "slots/controls/BaseButton.h"
#include "slots/game/SlotGame.h"
#include "slots/scene/Anchors.h"

#include <cmath>
#include <numbers>

namespace ZodaDerira2 {

QZ_COMPONENT(SpriteLayoutScaler, Component, minScale)
QZ_COMPONENT(CurvedTextCmpt, Component, VertexCurve, CurveMultiplier)
QZ_COMPONENT(FitToScreen, Component, fitX, fitY, resolutionOffset, doNotFollowCameraPosition)
QZ_COMPONENT(SlicedSpriteLayoutSizer, Component, widthMultiplier, heightMultiplier)
QZ_COMPONENT(DeepAnchorPosFixer, Component)

namespace {

// Takes taps, but is never visible. A transparent Image would appear if MultiObjectColorControl coloured it.
class TapArea final : public Graphic {
public:
    static void Describe(DescriptionOf<TapArea>& type) {
        type.Base<Graphic>();
        type.Constructor<>();
    }
    void Draw(Painter&) override {}
};

} // namespace

void SpriteLayoutScaler::Update() {
    const auto* element = Owner().Get<LayoutElement>();
    const float wanted = element ? element->_preferred.x : 0, min = wanted * minScale;
    if (wanted <= min) return;
    const float share = std::clamp((Owner().Area.size.x - min) / (wanted - min), 0.0f, 1.0f);
    const float scale = std::lerp(minScale, 1.0f, share);
    if (std::exchange(_appliedScale, scale) != scale) BaseButton::SetScaleOf(Owner(), {scale, scale});
}

void CurvedTextCmpt::LateUpdate() {
    const auto* label = Owner().Get<Label>();
    if (!label || _shownText == label->_text || Owner().Area.size.x <= 0) return;
    _shownText = label->_text;
    BendText();
}

void CurvedTextCmpt::BendText() {
    for (const auto& letter : std::exchange(_letters, {}))
        if (letter) GetWorld().Destroy(*letter);
    Label& label = *Owner().Get<Label>();
    label.SetEnabled(false);
    if (label._takesTaps && Owner().GetAbove<BaseButton>() && !Owner().Get<TapArea>()) Owner().Add<TapArea>();
    const float width = Owner().Area.size.x, height = label._size * CurveMultiplier, step = 0.01f;
    const TextLayout& layout = label.Layout();
    const Vec2 corner = label.Corner() - Owner().Area.Center();
    size_t at = 0;
    int32_t formerSpan = 0;
    for (const TextLayout::Mark& mark : layout.Marks()) {
        if (mark.kind != TextLayout::Mark::Letter) continue;
        const TextSpan& span = layout.Spans()[mark.span];
        if (std::exchange(formerSpan, mark.span) != mark.span) at = 0;
        at = std::min(span.text.find_first_not_of(" \t\r\n", at), span.text.size()); // spaces have no mark
        const Vec2 foot = corner + Vec2{mark.area.Center().x, mark.baseline};
        const float t = foot.x / width + 0.5f;
        const float rise = (VertexCurve.At(t + step) - VertexCurve.At(t - step)) * height;

        const auto letter = New<SceneObject>();
        letter->Name = "Letter";
        letter->Place.position = {foot.x, foot.y + VertexCurve.At(t) * height};
        letter->Place.turn.z = std::atan2(rise, 2 * step * width) * 180 / std::numbers::pi_v<float>;
        auto& text = letter->Add<Label>();
        text._font = label._font;
        text._size = mark.size; // the label may have shrunk its text
        text._color = span.color.value_or(label._color);
        text._style = label._style;
        text._isPlain = true;
        text._takesTaps = false;
        letter->SetParent(&Owner());
        const auto firstMark = [&] {
            return text.Layout().Marks().empty() ? TextLayout::Mark() : text.Layout().Marks()[0];
        };
        for (const size_t begin = at; at < span.text.size() && firstMark().key != mark.key;) {
            DecodeUtf8(span.text, at); // several characters if the font joins them, such as "fi"
            text._text = span.text.substr(begin, at - begin);
        }
        // Aligns the foot of the letter with this position, not the centre of its label.
        letter->Place.position =
            letter->Place.position - text.Corner() - Vec2{firstMark().area.Center().x, firstMark().baseline};
        _letters.emplace_back(letter.Get());
    }
}

void FitToScreen::LateUpdate() {
    const SceneObject* screen = SlotGame::Of(*this).View.Get();
    if (!screen || screen->Area.size.x <= 0) return;
    const Vec2 fitting = screen->Area.size * 0.5f + Vec2{resolutionOffset, resolutionOffset};
    if (fitX) Owner().Place.scale.x = fitting.x;
    if (fitY) Owner().Place.scale.y = fitting.y;
    if (!doNotFollowCameraPosition) MoveToAnchor(Owner(), *screen, AnchorLocation::MiddleCenter, {});
}

void SlicedSpriteLayoutSizer::FieldsChanged() {
    Component::FieldsChanged();
    if (IsActive()) Resize();
}
void SlicedSpriteLayoutSizer::Resize() {
    const Vec2 wanted{widthMultiplier, heightMultiplier};
    if (wanted.x <= 0 || wanted.y <= 0 || wanted == _appliedMultipliers) return;
    BaseButton::MultiplyScaleOf(Owner(), {wanted.x / _appliedMultipliers.x, wanted.y / _appliedMultipliers.y});
    _appliedMultipliers = wanted;
}

} // namespace ZodaDerira2
