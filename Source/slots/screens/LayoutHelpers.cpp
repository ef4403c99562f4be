#include "slots/screens/LayoutHelpers.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "runtime/text/Utf.h"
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

void SpriteLayoutScaler::Update() {
    const auto* element = Owner().Get<LayoutElement>();
    const float wanted = element ? element->_preferred.x : 0, min = wanted * minScale;
    if (wanted <= min) return;
    const float share = std::clamp((Owner().Area.size.x - min) / (wanted - min), 0.0f, 1.0f);
    Owner().Place.scale = Vec2{1, 1} * std::lerp(minScale, 1.0f, share);
}

void CurvedTextCmpt::LateUpdate() {
    const auto* label = Owner().Get<Label>();
    if (!label || _shown == label->_text || Owner().Area.size.x <= 0) return;
    _shown = label->_text;
    Bend();
}

void CurvedTextCmpt::Bend() {
    for (const auto& letter : std::exchange(_letters, {}))
        if (letter) GetWorld().Destroy(*letter);
    Label& label = *Owner().Get<Label>();
    label.SetEnabled(false);
    const float width = Owner().Area.size.x, height = label._size * CurveMultiplier, step = 0.01f;
    size_t at = 0;
    for (const TextLayout::Mark& mark : label.Layout().Marks()) {
        while (at < label._text.size() && label._text[at] == ' ') ++at; // spaces have no mark
        const size_t begin = at;
        if (at < label._text.size()) DecodeUtf8(label._text, at);
        const Vec2 middle = label.Corner() + mark.area.Center();
        const float t = (middle.x - Owner().Area.min.x) / width;
        const float rise = (VertexCurve.At(t + step) - VertexCurve.At(t - step)) * height;

        const auto letter = New<SceneObject>();
        letter->Name = "Letter";
        letter->Place.position = {middle.x, VertexCurve.At(t) * height};
        letter->Place.turn.z = std::atan2(rise, 2 * step * width) * 180 / std::numbers::pi_v<float>;
        auto& text = letter->Add<Label>();
        text._text = label._text.substr(begin, at - begin);
        text._font = label._font;
        text._size = label._size;
        text._color = label._color;
        text._style = label._style;
        text._isPlain = true;
        text._takesTaps = false;
        letter->SetParent(&Owner());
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
    Resize();
}
void SlicedSpriteLayoutSizer::Resize() {
    const Vec2 wanted{widthMultiplier, heightMultiplier};
    if (wanted.x <= 0 || wanted.y <= 0) return;
    Vec2& scale = Owner().Place.scale;
    scale = {scale.x * wanted.x / _scaled.x, scale.y * wanted.y / _scaled.y};
    _scaled = wanted;
}

} // namespace ZodaDerira2
