#pragma once
// A number with its bounds: what bars, sliders and steppers show.
//
//     Own<BoundedNumberModel> Energy{0, 100, 40};           // whole numbers, or fractions: {0.0f, 1.0f, 0.4f}
//     Energy->SetUntyped(player->Energy);                   // a stat value sets all three, a number the current one
//     Energy->OnCurrentChanged.Add(WeakDelegate(this, &Hud::OnEnergy));
//
// The screen finds them as "Min", "Max" and "Current". Steppers send the actions "Add" and "Subtract", sliders "Set".
// The current number may be outside its bounds. Only steps of whole numbers are limited: to the maximum and to zero.
#include "core/stats/IValueAccessorClamped.h"
#include "screens/binding/models/PrimitiveModel.h"

namespace Brackwen::Client {

class BoundedNumberModel : public NamedModelCollection, public ITypelessModelSetter {
public:
    using FractionBounds = IValueAccessorClamped<FixedPointNumber>;
    using IntegerBounds = IValueAccessorClamped<int32_t>;

    BoundedNumberModel(int32_t min, int32_t max, int32_t current);
    BoundedNumberModel(float min, float max, float current);
    BoundedNumberModel(FixedPointNumber min, FixedPointNumber max, FixedPointNumber current)
        : BoundedNumberModel(min.ToFloat(), max.ToFloat(), current.ToFloat()) {}
    explicit BoundedNumberModel(const FractionBounds& bounds)
        : BoundedNumberModel(bounds.Min(), bounds.Max(), bounds.Current()) {}
    explicit BoundedNumberModel(const IntegerBounds& bounds) // stored as floats
        : BoundedNumberModel(static_cast<float>(bounds.Min()), static_cast<float>(bounds.Max()),
                             static_cast<float>(bounds.Current())) {}
    static void Describe(DescriptionOf<BoundedNumberModel>& type);

    void SetUntyped(const Value& val) override;
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    const Ref<PrimitiveModel> Min, Max, Current; // all of one class
    EventList<> OnCurrentChanged;                // after each SetUntyped, even with the same number

private:
    BoundedNumberModel(Ref<PrimitiveModel> min, Ref<PrimitiveModel> max, Ref<PrimitiveModel> current);
    void OnChildChanged(ModelBase& child, const std::string& propertyName);
    bool Step(int32_t direction);
};

} // namespace Brackwen::Client
