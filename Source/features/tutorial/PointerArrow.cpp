#include "features/tutorial/PointerArrow.h"

#include "screens/audio/QzAudioManager.h"

#include <cmath>
#include <numbers>

namespace Brackwen::Client {

void PointerArrow::Describe(DescriptionOf<PointerArrow>& type) {
    using Self = PointerArrow;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _root, _arrowBounce, _arrow, _frame, _selectionRing, _selectionRectangle, _group,
            _offsetNormal, _offset, _fadeInDuration, _fadeOutDuration, _fadeInEase, _fadeOutEase)
    type.InjectsIfThere(&Self::_audio);
}

void PointerArrow::Show(const Look& look) {
    const bool isNew = !_look;
    _look = look;
    Owner().SetActive(true);
    if (_arrow) _arrow->_color = look.Tint;
    if (_selectionRing) _selectionRing->SetActive(!look.IsRectangle);
    if (_selectionRectangle) _selectionRectangle->SetActive(look.IsRectangle);
    UpdatePlacement();
    if (_audio && isNew) _soundId = _audio->PostEvent("Play_ui_button_ftue_highlight_loop");
    if (isNew) _group->Alpha = 0;
    Fade(1, _fadeInDuration, _fadeInEase);
}

void PointerArrow::Follow(Rect target) {
    if (!_look || _look->AnchorRect == target) return;
    _look->AnchorRect = target;
    UpdatePlacement();
}

void PointerArrow::Update() {
    if (_look && !(_laidOutFor == Owner().Area.size)) UpdatePlacement();
}

// Returns the distance from the centre of a box to its border in the given direction. Ignores sides of length 0.
static float DistanceToBorder(Vec2 half, Vec2 direction) {
    const auto along = [](float length, float part) {
        return std::abs(part) < 1e-6f || length <= 0 ? INFINITY : length / std::abs(part);
    };
    const float distance = std::min(along(half.x, direction.x), along(half.y, direction.y));
    return std::isinf(distance) ? 0 : distance;
}

void PointerArrow::UpdatePlacement() {
    const Rect& target = _look->AnchorRect;
    const Vec2 screen = _laidOutFor = Owner().Area.size; // this object fills the screen
    if (_frame) {
        _frame->Place.anchorMin = target.min;
        _frame->Place.anchorMax = target.min + target.size;
    }
    _root->Place.anchorMin = _root->Place.anchorMax = target.Center();
    _root->Place.turn = {0, 0, _look->Angle};
    const float angle = _look->Angle * std::numbers::pi_v<float> / 180, sin = std::sin(angle), cos = std::cos(angle);
    const Vec2 turned{_offsetNormal.x * cos - _offsetNormal.y * sin, _offsetNormal.x * sin + _offsetNormal.y * cos};
    const float distance = DistanceToBorder(target.size * screen * 0.5f, turned) + _offset + _look->Offset;
    const Vec2 restPosition = _offsetNormal * distance;
    SceneObject* arrow = nullptr;
    if (_arrowBounce) {
        arrow = &_arrowBounce->Owner();
        if (!(_restPosition == restPosition))
            _arrowBounce->SetLocalPosition(*(_restPosition = restPosition)); // restarts the bounce
    } else if (_arrow) {
        arrow = &_arrow->Owner();
        arrow->Place.position = restPosition + _look->PositionOffset;
    }
    if (arrow) arrow->Place.scale = {_look->Flip ? -_look->Scale : _look->Scale, _look->Scale};
}

void PointerArrow::Fade(float alpha, float seconds, Ease ease, std::function<void()> done) {
    GetWorld().Animations.Stop(_fade);
    Tween fade = Toward(*_group, &CanvasGroup::Alpha, alpha, seconds);
    fade.ease = ease;
    fade.isUnscaled = true;
    fade.done = std::move(done);
    _fade = GetWorld().Animations.Start(std::move(fade));
}

void PointerArrow::Hide(std::optional<float> seconds) {
    if (!_look) return;
    _look.reset();
    if (_audio) _audio->PostEvent("Stop_ui_button_ftue_highlight_loop");
    Fade(0, seconds.value_or(_fadeOutDuration), _fadeOutEase, [this] { Owner().SetActive(false); });
}

void PointerArrow::HideImmediate() {
    _look.reset();
    GetWorld().Animations.Stop(_fade);
    Owner().SetActive(false);
}

void PointerArrow::Disabled() {
    if (_audio && _soundId) _audio->StopPlayingID(std::exchange(_soundId, 0));
}

} // namespace Brackwen::Client
