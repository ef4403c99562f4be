#pragma once
// Binders that show an amount by filling an image or resizing an object.
//
//     {"type": "FillBinder", "DataKey": "Player.Energy", "AnimateToValue": true}       // a number with its bounds
//     {"type": "ImageFillBinder", "DataKey": "Offer.Progress"}                         // a number from 0 to 1
//
// The "_fill" of the image on the same object must not be All.
#include "screens/binding/SmartBinder.h"
#include "screens/binding/models/BoundedNumberModel.h"

namespace Brackwen::Client {

// Maps 0 to `StartOffset`, and 1 to 1 - `EndOffset`.
class FractionBinder : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<FractionBinder>& type);
    bool OneMinus = false;
    float StartOffset = 0, EndOffset = 0;

protected:
    float Fraction() const;
};

class ImageFillBinder final : public FractionBinder {
public:
    static void Describe(DescriptionOf<ImageFillBinder>& type);

protected:
    void Apply() override;
};

// Sets the arc of the CircleGraphic on the same object. The model's value is the angle in degrees, not a fraction.
class CircleArcAngleBinder final : public FractionBinder {
public:
    static void Describe(DescriptionOf<CircleArcAngleBinder>& type);

protected:
    void Apply() override;
};

// Returns the position of the number between its minimum (0) and its maximum (1). The result can be below 0 or above 1.
float FractionOf(const BoundedNumberModel& model);

// Shows a new amount immediately, or with an animation that starts at the current amount. Derived classes have to
// describe the fields.
template<class TModel> class AmountBinder : public SmartBinder<TModel> {
public:
    float FillMax = 1;
    bool Reverse = false;
    bool AnimateToValue = false;
    float AnimateToDuration = 0.25f;

protected:
    float AmountOf(float fraction) const { return Reverse ? FillMax - fraction * FillMax : fraction * FillMax; }
    void ChangeAmount(Tween change) {
        Tweens& tweens = this->GetWorld().Animations;
        tweens.Stop(_tweenSequence);
        if (AnimateToValue)
            _tweenSequence = tweens.Start(std::move(change));
        else
            change.step(1);
    }

private:
    TweenId _tweenSequence;
};

template<class TModel> class FillBinderBase : public AmountBinder<TModel> {
protected:
    virtual float GetFill() const = 0; // from 0 to 1
    void Apply() override;
};

class FillBinder final : public FillBinderBase<BoundedNumberModel> {
public:
    static void Describe(DescriptionOf<FillBinder>& type);

protected:
    float GetFill() const override { return FractionOf(*DataContext()); }
};

class SimpleFillBinder final : public FillBinderBase<FloatModel> {
public:
    static void Describe(DescriptionOf<SimpleFillBinder>& type);

protected:
    float GetFill() const override { return DataContext()->Value(); }
};

// Sets the size of another object.
class RectTransformCustomSizeBinder final : public AmountBinder<BoundedNumberModel> {
public:
    static void Describe(DescriptionOf<RectTransformCustomSizeBinder>& type);
    Handle<SceneObject> _target;
    float _maxWidth = 0, _maxHeight = 0;
    bool _ignoreWidth = false, _ignoreHeight = false; // an ignored dimension always has its maximum

protected:
    void Apply() override;
};

} // namespace Brackwen::Client
