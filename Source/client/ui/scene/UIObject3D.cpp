#include "client/ui/scene/UIObject3D.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/DescribeComponent.h"

#include <cmath>

namespace Brackwen::Client {

using ObjectView = UIObject3DRenderer::View;
QZ_RECORD(ObjectView, TargetRotation, TargetOffset, AutoScale, TargetScale, CameraFOV, CameraDistance)
QZ_COMPONENT(UIObject3DRenderer, Component, _view)
QZ_COMPONENT(UIObject3D_AutoRotate, Component, Speed)
QZ_COMPONENT(UIObject3D_DragRotate, Component, RotateX, InvertX, RotateY, InvertY, Sensitivity)

void UIObject3DRenderer_Template::Describe(DescriptionOf<UIObject3DRenderer_Template>& type) {
    type.Base<UIObject3DRenderer>();
    type.Constructor<>();
    type.Field("ObjectTemplate", &UIObject3DRenderer_Template::_objectTemplate);
}

static constexpr float cRadians = 0.0174532925f;

void UIObject3DRenderer::SetView(const View& view) {
    _view = view;
    SetTargetRotation(view.TargetRotation);
}

void UIObject3DRenderer::SetTargetRotation(Vec3 degrees) {
    const auto around = [](float angle) { return angle - 360 * std::floor(angle / 360); };
    _view.TargetRotation = {around(degrees.x), around(degrees.y), around(degrees.z)};
    UpdateDisplay();
}

void UIObject3DRenderer::SetTarget(const Ref<SceneObject>& target) {
    if (_target) GetWorld().Destroy(*_target);
    _target = target.Get();
    if (!target) return;
    if (!_container) {
        const Ref<SceneObject> container = New<SceneObject>();
        container->Name = "Target Container";
        container->Place.size = {};
        container->SetParent(&Owner());
        _container = container.Get();
    }
    target->Place.position = {}, target->Place.depth = 0, target->Place.turn = {}, target->Place.scale = {1, 1};
    target->SetParent(_container.Get());
    UpdateDisplay();
}

void UIObject3DRenderer::UpdateDisplay() {
    if (!_container || !_target) return;
    const float seen = 2 * std::tan(_view.CameraFOV / 2 * cRadians) * std::abs(_view.CameraDistance); // units, upright
    const float unit = seen > 0 ? Owner().Area.size.y / seen : 1;
    Placement& place = _container->Place;
    place.position = _view.TargetOffset * unit;
    place.turn = _view.TargetRotation;
    place.scale = Vec2{1, 1} * (unit * (_view.AutoScale ? FittedScale() : _view.TargetScale));
}

// What a part of the object covers, in units of the whole.
static void Grow(const SceneObject& object, const Matrix& toTarget, Vec2& low, Vec2& high) {
    if (object.Get<Graphic>()) {
        const Vec2 size = SizeIn(object, object.Parent()->Area.size), corner = object.Place.pivot * size * -1;
        for (const Vec2 part : {Vec2{0, 0}, {1, 0}, {0, 1}, {1, 1}}) {
            const Vec4 at = toTarget.Place(corner + part * size);
            low = {std::min(low.x, at.x), std::min(low.y, at.y)};
            high = {std::max(high.x, at.x), std::max(high.y, at.y)};
        }
    }
    for (const Ref<SceneObject>& child : object.Children())
        Grow(*child, toTarget * ToParent(child->Place, object.Area), low, high);
}

float UIObject3DRenderer::FittedScale() const {
    Vec2 low, high;
    Grow(*_target, Matrix(), low, high);
    const Vec2 size = high - low, view = Owner().Area.size;
    const float height = std::tan(_view.CameraFOV / 2 * cRadians) * (std::abs(_view.CameraDistance) + 2);
    if (size.x <= 0 || size.y <= 0 || view.y <= 0) return 1;
    return std::min(height * view.x / view.y / size.x, height / size.y);
}

void UIObject3DRenderer_Template::Created() {
    if (_objectTemplate) SetObjectTemplate(std::exchange(_objectTemplate, nullptr));
}

void UIObject3DRenderer_Template::SetObjectTemplate(const Ref<SceneObject>& objectTemplate) {
    if (_objectTemplate == objectTemplate) return;
    _objectTemplate = objectTemplate;
    const Ref<SceneObject> copy = objectTemplate ? objectTemplate->Instantiate(&Owner()) : nullptr;
    if (copy) copy->Name = "Target - " + objectTemplate->Name;
    SetTarget(copy);
}

void UIObject3D_AutoRotate::Update() {
    auto* shown = Owner().Get<UIObject3DRenderer>();
    const float seconds = GetWorld().FrameSeconds();
    if (!shown) return;
    const Vec3 now = shown->GetView().TargetRotation;
    shown->SetTargetRotation({now.x + Speed.x * seconds, now.y + Speed.y * seconds, now.z + Speed.z * seconds});
}

// The angles of what is turned by the first ones and then by the second.
static Vec3 TurnedOn(Vec3 first, Vec3 second) {
    const Matrix turned = Matrix::Turned(second) * Matrix::Turned(first);
    return {std::atan2(turned.y.z, turned.z.z) / cRadians, std::asin(std::clamp(-turned.x.z, -1.0f, 1.0f)) / cRadians,
            std::atan2(turned.x.y, turned.x.x) / cRadians};
}

void UIObject3D_DragRotate::OnDrag(PointerEvent& event) {
    auto* shown = Owner().Get<UIObject3DRenderer>();
    if (!shown) return;
    const Vec2 degrees = event.delta * Sensitivity;
    Vec3 turn = shown->GetView().TargetRotation;
    if (RotateX) turn = TurnedOn(turn, {0, InvertX ? degrees.x : -degrees.x, 0});
    if (RotateY) turn = TurnedOn(turn, {InvertY ? -degrees.y : degrees.y, 0, 0});
    shown->SetTargetRotation(turn);
}

} // namespace Brackwen::Client
