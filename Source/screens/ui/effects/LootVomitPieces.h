#pragma once
// The single icons of a burst, which fly from where it starts to the element that counts it.
//
//     {"type": "LootVomitCurve", "Icon": "Icon:Image", "TweenTime": 0.8, "YPositionCurve": [[0, 0], [1, 1, 2]]}
//
// Each calls back once when it has arrived, or immediately if it can't fly.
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
    virtual void UpdatePosition(float /*deltaTime*/) {} // each frame
    virtual void SetArrived(bool /*hasArrived*/) {}     // true when it arrives, false when it is used again

protected:
    virtual void Init(LootVomitProvider& provider) = 0;
    void Finish();

    Ref<LootVomitData> _data;
    Vec2 _start, _target; // positions

private:
    void DressIcon();

    Finished _onFinish;
    std::optional<std::pair<std::string, Vec2>> _ownIcon; // the template's picture and its size
};

// Flies along an arc, which is different for each piece.
class LootVomitCurve final : public LootVomitBase {
public:
    static void Describe(DescriptionOf<LootVomitCurve>& type);

    Vec2 PositionVariation{60, 80}; // how far an arc leads away from the straight line at most
    float TweenTime = 1.2f, TimeVariation = 0.4f;
    Curve OffsetAmountCurve{{0, 0}, {1, 1}}, YPositionCurve{{0, 0}, {1, 1}};
    Curve XPositionCurve; // empty: moves evenly
    Curve ScaleCurve{{0, 1}, {1, 1}};

protected:
    void Init(LootVomitProvider& provider) override;

private:
    void Show(float t, Vec2 offset);
    Vec2 _ownScale;
};

// Starts fast, and slows down as it comes near.
class LootVomitLinear final : public LootVomitBase {
public:
    static void Describe(DescriptionOf<LootVomitLinear>& type);
    float Speed = 10; // share of the remaining distance per second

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
    Handle<Particles> TrailRenderer; // its trail; removed when it arrives
    std::vector<Handle<SceneObject>> DisableObjectsWhenReachDestination;

    void SetArrived(bool hasArrived) override;

protected:
    void Init(LootVomitProvider& provider) override;
};

} // namespace Brackwen::Client
