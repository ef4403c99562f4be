#include "screens/ui/effects/GenericFlyoff.h"

#include "engine/ui/DescribeComponent.h"
#include "screens/ui/effects/FlyoffManager.h"
#include "screens/ui/effects/LootVomitData.h"
#include "screens/ui/scene/Playables.h"

#include <cmath>

namespace Brackwen::Client {

QZ_COMPONENT(GenericFlyoff, Component, _icon, _text, _coloredText, _sizeScaleRoot, _animations)

static constexpr float cDefaultLength = 2.5f; // seconds
static constexpr float cMargin = 14;          // margin to the edge of the screen, for outlines and animations

void GenericFlyoff::Created() {
    for (const auto& player : _animations)
        if (player) _length = std::max(_length, player->Duration());
    if (_length <= 0) _length = cDefaultLength;
}

void GenericFlyoff::SetMessage(const std::string& message) {
    for (const auto& label : _text)
        if (label) label->_text = message;
}
void GenericFlyoff::SetColor(Color color) {
    for (const auto& label : _coloredText)
        if (label) label->_color = color;
}
void GenericFlyoff::SetIcon(const std::string& picture) {
    if (!_icon) return;
    _icon->_picture = picture;
    _icon->Owner().SetActive(!picture.empty());
}
void GenericFlyoff::SetScale(float scale) {
    if (_sizeScaleRoot) _sizeScaleRoot->Place.scale = {scale, scale};
}
void GenericFlyoff::Set(const FlyoffData& data) {
    SetMessage(data.Text);
    SetIcon(data.Icon);
    SetColor(data.Color);
    SetScale(data.Scale);
}

void GenericFlyoff::Init(const SceneObject& origin, bool trackPosition, bool instant) {
    _origin = &origin;
    _tracksPosition = trackPosition;
    ShowOrQueue(instant);
}

void GenericFlyoff::Init(Vec3 worldPosition, Camera* camera, bool trackPosition, bool instant) {
    _origin = {};
    _worldPosition = worldPosition;
    _camera = camera;
    _tracksPosition = trackPosition;
    ShowOrQueue(instant);
}

void GenericFlyoff::ShowOrQueue(bool instant) {
    _shift = 0;
    UpdatePosition();
    if (instant)
        Dispatch();
    else if (Manager)
        Manager->QueueFlyoff(*this);
}

void GenericFlyoff::UpdatePosition() {
    if (HasLostOrigin()) return;
    if (!_origin && !_camera) {
        Owner().SetWorldPosition(_worldPosition);
    } else {
        const Vec3 screenPoint = _origin ? ScreenPointOf(*_origin, nullptr) : _camera->WorldToScreen(_worldPosition);
        if (!_origin && screenPoint.z <= 0) return; // the point is behind the camera
        if (const auto position = PositionAt(Owner(), screenPoint)) Owner().Place.position = *position;
    }
    Owner().Place.position.x += _shift;
}

// Doesn't move a message whose origin is off the screen, such as a card on another page.
void GenericFlyoff::ShiftOntoScreen() {
    const Rect& screen = Owner().Parent()->Area;
    const float middle = screen.Center().x - Owner().Place.AnchorIn(screen).x;
    float& x = Owner().Place.position.x;
    if (std::abs(x - middle) > screen.size.x / 2) return;

    float width = 0;
    for (Label* label : Owner().GetAllBelow<Label>()) width = std::max(width, label->PreferredSize().x);
    if (_sizeScaleRoot) width *= _sizeScaleRoot->Place.scale.x;
    const float maxOffset = std::max(0.0f, (screen.size.x - width) / 2 - cMargin);
    _shift = std::clamp(x, middle - maxOffset, middle + maxOffset) - x;
    x += _shift;
}

void GenericFlyoff::Dispatch() {
    UpdatePosition();
    ShiftOntoScreen();
    Owner().SetActive(true);
    _runTimer = 0;
    for (const auto& player : _animations) Restart(player);
}

void GenericFlyoff::Stop() {
    Owner().SetActive(false);
    OnDisabled.Raise(*this);
}

void GenericFlyoff::Update() {
    _runTimer += GetWorld().FrameSeconds();
    if (_runTimer >= _length) Stop();
}

void GenericFlyoff::LateUpdate() {
    if (_tracksPosition) UpdatePosition();
}

} // namespace Brackwen::Client
