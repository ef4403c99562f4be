#pragma once
// The individual icons of a burst. They fly from the burst's start to the UI element that counts the reward.
//
//     {"type": "LootVomitCurve", "Icon": "Icon:Image", "TweenTime": 0.8, "YPositionCurve": [[0, 0], [1, 1, 2]]}
//
// Each icon calls its callback once: on arrival, or immediately if it can't fly.
#include "engine/frame/Tweens.h"
#include "engine/math/Curve.h"
#include "engine/ui/Image.h"
#include "engine/ui/Particles.h"
#include "screens/ui/effects/LootVomitData.h"

namespace Brackwen::Client {

class LootVomitProvider;

class LootVomitBase : public Component {
public:
    using Finished = std::function<void(LootVomitBase&)>;

    static void Describe(DescriptionOf<LootVomitBase>& type);
    Handle<Image> Icon; // shows the burst's sprite

    void Set(const Ref<LootVomitData>& data, LootVomitProvider& provider, Finished onFinish);
    virtual void UpdatePosition(float /*deltaTime*/) {} // called each frame
    virtual void SetArrived(bool /*hasArrived*/) {}     // false before each flight, true on arrival

protected:
    virtual void Init(LootVomitProvider& provider) = 0;
    void Finish();

    Ref<LootVomitData> _data;
    Vec2 _start, _target; // values for `Place.position`

private:
    void UpdateIcon();

    Finished _onFinish;
    std::optional<std::pair<std::string, Vec2>> _templateIcon; // the template's picture and its size
};

// Flies along an arc that varies from piece to piece.
class LootVomitCurve final : public LootVomitBase {
public:
    static void Describe(DescriptionOf<LootVomitCurve>& type);

    Vec2 PositionVariation{60, 80}; // maximum distance of the arc from the straight line
    float TweenTime = 1.2f, TimeVariation = 0.4f;
    Curve OffsetAmountCurve{{0, 0}, {1, 1}}, YPositionCurve{{0, 0}, {1, 1}};
    Curve XPositionCurve; // empty: constant speed
    Curve ScaleCurve{{0, 1}, {1, 1}};

protected:
    void Init(LootVomitProvider& provider) override;

private:
    void SetProgress(float t, Vec2 offset);
    Vec2 _ownScale;
};

// Starts fast and slows down as it approaches the target.
class LootVomitLinear final : public LootVomitBase {
public:
    static void Describe(DescriptionOf<LootVomitLinear>& type);
    float Speed = 10; // fraction of the remaining distance covered per second

    void UpdatePosition(float deltaTime) override;

protected:
    void Init(LootVomitProvider&) override { _isFlying = true; }

private:
    bool _isFlying = false;
};

// A spark that charges a powerup.
class LootVomitPowerupEnergy final : public LootVomitBase {
public:
    static void Describe(DescriptionOf<LootVomitPowerupEnergy>& type);

    Vec2 PositionVariation{60, 80};
    float TweenTime = 0.65f, TimeVariation = 0.2f;
    Curve OffsetAmountCurve{{0, 0}, {1, 1}}, YPositionCurve{{0, 0}, {1, 1}};
    Ease tweenEase = Ease::Linear;
    Handle<Particles> TrailRenderer; // the spark's trail; cleared on arrival
    std::vector<Handle<SceneObject>> DisableObjectsWhenReachDestination;

    void SetArrived(bool hasArrived) override;

protected:
    void Init(LootVomitProvider& provider) override;
};

} // namespace Brackwen::Client
