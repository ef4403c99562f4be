#include "screens/ui/effects/LootVomitPieces.h"

#include "engine/ui/DescribeComponent.h"
#include "screens/ui/effects/LootVomitProvider.h"

namespace Brackwen::Client {

QZ_COMPONENT(LootVomitBase, Component, Icon)
QZ_COMPONENT(LootVomitCurve, LootVomitBase, PositionVariation, TweenTime, TimeVariation, OffsetAmountCurve,
             YPositionCurve, XPositionCurve, ScaleCurve)
QZ_COMPONENT(LootVomitLinear, LootVomitBase, Speed)
QZ_COMPONENT(LootVomitPowerupEnergy, LootVomitBase, PositionVariation, TweenTime, TimeVariation, OffsetAmountCurve,
             YPositionCurve, tweenEase, TrailRenderer, DisableObjectsWhenReachDestination)

static constexpr float cArrived = 0.1f; // square of the distance to the target at which a piece has arrived

static float Along(const Curve& curve, float t) { return std::clamp(curve.At(t), 0.0f, 1.0f); }

static Vec2 AnyBow(LootVomitProvider& provider, Vec2 max) {
    const float x = provider.RandomBetween(-max.x, max.x);
    return {x, provider.RandomBetween(-max.y, max.y)};
}

void LootVomitBase::Set(const Ref<LootVomitData>& data, LootVomitProvider& provider, Finished onFinish) {
    _data = data;
    _onFinish = std::move(onFinish);
    const auto start = PositionAt(Owner(), data->OriginScreenPosition);
    const auto target = PositionAt(Owner(), data->GetTargetScreenPosition());
    if (!start || !target) return Finish();
    _start = *start;
    _target = *target;
    if (Icon) DressIcon();
    Owner().Place.position = _start;
    Init(provider);
}

// Pieces are used again for other bursts, so the template's picture and size are restored.
void LootVomitBase::DressIcon() {
    Vec2& size = Icon->Owner().Place.size;
    if (!_ownIcon) _ownIcon.emplace(Icon->_picture, size);
    Icon->_picture = _data->SpriteId.empty() ? _ownIcon->first : _data->SpriteId;
    size = _ownIcon->second;
}

void LootVomitBase::Finish() {
    if (const Finished finished = std::exchange(_onFinish, nullptr)) finished(*this);
}

void LootVomitCurve::Init(LootVomitProvider& provider) {
    if (_data->Size != Vec2() && Icon) Icon->Owner().Place.size = _data->Size;
    _ownScale = Owner().Place.scale;
    const Vec2 bow = AnyBow(provider, PositionVariation);
    Show(0, bow);
    GetWorld().Animations.Start({.target = this,
                                 .seconds = TweenTime + provider.RandomBetween(-TimeVariation, TimeVariation),
                                 .ease = Ease::Linear,
                                 .step = [this, bow](float t) { Show(t, bow); },
                                 .done = [this] { Finish(); }});
}

void LootVomitCurve::Show(float t, Vec2 offset) {
    const float across = XPositionCurve.keys.empty() ? t : Along(XPositionCurve, t);
    Owner().Place.position =
        Vec2{Lerp(_start.x, _target.x, across), Lerp(_start.y, _target.y, Along(YPositionCurve, t))} +
        offset * Along(OffsetAmountCurve, t);
    Owner().Place.scale = _ownScale * ScaleCurve.At(t);
}

void LootVomitLinear::UpdatePosition(float deltaTime) {
    if (!_isFlying) return;
    Vec2& position = Owner().Place.position;
    position = Lerp(position, _target, std::min(1.0f, Speed * deltaTime));
    const Vec2 left = _target - position;
    if (left.x * left.x + left.y * left.y > cArrived) return;
    _isFlying = false;
    Finish();
}

void LootVomitPowerupEnergy::Init(LootVomitProvider& provider) {
    const Vec2 bow = AnyBow(provider, PositionVariation);
    GetWorld().Animations.Start({.target = this,
                                 .seconds = TweenTime + provider.RandomBetween(-TimeVariation, TimeVariation),
                                 .ease = tweenEase,
                                 .step =
                                     [this, bow](float t) {
                                         Owner().Place.position =
                                             Vec2{Lerp(_start.x, _target.x, t),
                                                  Lerp(_start.y, _target.y, Along(YPositionCurve, t))} +
                                             bow * Along(OffsetAmountCurve, t);
                                     },
                                 .done =
                                     [this] {
                                         if (TrailRenderer) TrailRenderer->Living.clear();
                                         Finish();
                                     }});
}

void LootVomitPowerupEnergy::SetArrived(bool hasArrived) {
    for (const auto& object : DisableObjectsWhenReachDestination)
        if (object) object->SetActive(!hasArrived);
}

} // namespace Brackwen::Client
