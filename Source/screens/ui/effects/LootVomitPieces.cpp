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

static constexpr float cArrivalDistanceSquared = 0.1f;

static float ClampedAt(const Curve& curve, float t) { return std::clamp(curve.At(t), 0.0f, 1.0f); }

static Vec2 RandomOffset(LootVomitProvider& provider, Vec2 max) {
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
    if (Icon) UpdateIcon();
    Owner().Place.position = _start;
    Init(provider);
}

// Pieces are reused, so the icon may still have the picture and size of an earlier burst.
void LootVomitBase::UpdateIcon() {
    Vec2& size = Icon->Owner().Place.size;
    if (!_templateIcon) _templateIcon.emplace(Icon->_picture, size);
    Icon->_picture = _data->SpriteId.empty() ? _templateIcon->first : _data->SpriteId;
    size = _templateIcon->second;
}

void LootVomitBase::Finish() {
    if (const Finished finished = std::exchange(_onFinish, nullptr)) finished(*this);
}

void LootVomitCurve::Init(LootVomitProvider& provider) {
    if (_data->Size != Vec2() && Icon) Icon->Owner().Place.size = _data->Size;
    _ownScale = Owner().Place.scale;
    const Vec2 offset = RandomOffset(provider, PositionVariation);
    SetProgress(0, offset);
    GetWorld().Animations.Start({.target = this,
                                 .seconds = TweenTime + provider.RandomBetween(-TimeVariation, TimeVariation),
                                 .ease = Ease::Linear,
                                 .step = [this, offset](float t) { SetProgress(t, offset); },
                                 .done = [this] { Finish(); }});
}

void LootVomitCurve::SetProgress(float t, Vec2 offset) {
    const float across = XPositionCurve.keys.empty() ? t : ClampedAt(XPositionCurve, t);
    Owner().Place.position =
        Vec2{Lerp(_start.x, _target.x, across), Lerp(_start.y, _target.y, ClampedAt(YPositionCurve, t))} +
        offset * ClampedAt(OffsetAmountCurve, t);
    Owner().Place.scale = _ownScale * ScaleCurve.At(t);
}

void LootVomitLinear::UpdatePosition(float deltaTime) {
    if (!_isFlying) return;
    Vec2& position = Owner().Place.position;
    position = Lerp(position, _target, std::min(1.0f, Speed * deltaTime));
    const Vec2 remaining = _target - position;
    if (remaining.x * remaining.x + remaining.y * remaining.y > cArrivalDistanceSquared) return;
    _isFlying = false;
    Finish();
}

void LootVomitPowerupEnergy::Init(LootVomitProvider& provider) {
    const Vec2 offset = RandomOffset(provider, PositionVariation);
    GetWorld().Animations.Start({.target = this,
                                 .seconds = TweenTime + provider.RandomBetween(-TimeVariation, TimeVariation),
                                 .ease = tweenEase,
                                 .step =
                                     [this, offset](float t) {
                                         Owner().Place.position =
                                             Vec2{Lerp(_start.x, _target.x, t),
                                                  Lerp(_start.y, _target.y, ClampedAt(YPositionCurve, t))} +
                                             offset * ClampedAt(OffsetAmountCurve, t);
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
