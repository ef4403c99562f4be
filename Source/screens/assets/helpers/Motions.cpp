#include "screens/assets/helpers/Motions.h"

#include "engine/animation/IParticles.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Particles.h"
#include "engine/ui/Toggle.h"

namespace Brackwen::Client {

using ArrangeExtrasMode = ArrangeLayoutGroup::ArrangeExtrasMode;
QZ_ENUMERATION(RockLoop, Restart, Yoyo)
QZ_ENUMERATION(ArrangeExtrasMode, Zero, RepeatArrangment)
QZ_COMPONENT(FX_Rock, Component, RotateSpeed, RotationEnd, loopType, EaseType, Loop)
QZ_COMPONENT(FX_Rotate, Component, RotateSpeed)
QZ_COMPONENT(FX_Rotate_3D, Component, RotateSpeed)
QZ_COMPONENT(ArrangeLayoutGroup, LayoutGroup, _arrangement, _arrangeExtras)

QZ_COMPONENT(RelativeSortingOrder, Component, LayerOrderOffset)

void TouchFeedback::Describe(DescriptionOf<TouchFeedback>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("VisualFeedbackParticleSystem", &TouchFeedback::VisualFeedbackParticleSystem);
    type.Method("ObjectInteractedWith", &TouchFeedback::ObjectInteractedWith);
}

void FX_Rock::Enabled() {
    if (loopType == RockLoop::Yoyo) Owner().Place.turn = RotationEnd * -1;
    Tween rock = TurnTo(Owner(), RotationEnd, RotateSpeed);
    rock.ease = EaseType;
    rock.loops = Loop ? 0 : 1;
    rock.isSwinging = loopType == RockLoop::Yoyo;
    _tween = GetWorld().Animations.Start(std::move(rock));
}

void FX_Rock::Disabled() {
    GetWorld().Animations.Stop(_tween);
    Owner().Place.turn = {};
}

// Rotates the object about its own axes, not its parent's.
static void RotateBy(SceneObject& object, Vec3 degrees) {
    object.Place.turn = (Matrix::Turned(object.Place.turn) * Matrix::Turned(degrees)).Angles();
}

void FX_Rotate::Update() { RotateBy(Owner(), {0, 0, RotateSpeed * GetWorld().RealFrameSeconds()}); }

void FX_Rotate_3D::Update() { RotateBy(Owner(), RotateSpeed * GetWorld().RealFrameSeconds()); }

Wish ArrangeLayoutGroup::Span(float Vec2::*axis) const {
    float min = 0, max = 0; // the pivot is always included
    for (const Vec2& position : _arrangement) {
        min = std::min(min, position.*axis);
        max = std::max(max, position.*axis);
    }
    return {max - min, max - min};
}

void ArrangeLayoutGroup::Arrange(Vec2) {
    size_t index = 0;
    for (SceneObject* child : Members()) {
        const bool isListed = index < _arrangement.size();
        const bool repeats = _arrangeExtras == ArrangeExtrasMode::RepeatArrangment && !_arrangement.empty();
        child->Place.anchorMin = child->Place.anchorMax = Owner().Place.pivot;
        child->Place.position = isListed || repeats ? _arrangement[index % _arrangement.size()] : Vec2();
        ++index;
    }
}

void RelativeSortingOrder::Enabled() {
    auto* ownCanvas = Owner().Get<Canvas>();
    if (!ownCanvas && !Owner().Get<Engine::Particles>()) return;
    for (const SceneObject* above = Owner().Parent(); above; above = above->Parent()) {
        const auto* canvas = above->Get<Canvas>();
        if (!canvas || !canvas->_overridesSorting || above->Get<RelativeSortingOrder>()) continue;
        if (!ownCanvas) ownCanvas = &Owner().Add<Canvas>();
        ownCanvas->_overridesSorting = true;
        ownCanvas->_sortingOrder = canvas->_sortingOrder + LayerOrderOffset;
        return;
    }
}

void TouchFeedback::Start() {
    if (!VisualFeedbackParticleSystem) GetWorld().Destroy(*this);
}

void TouchFeedback::ObjectInteractedWith() {
    const auto* toggle = Owner().Get<Toggle>();
    if (!VisualFeedbackParticleSystem || !toggle || !toggle->IsOn()) return;
    for (IParticles* effect : VisualFeedbackParticleSystem->GetAllBelow<IParticles>()) effect->Play();
}

} // namespace Brackwen::Client
