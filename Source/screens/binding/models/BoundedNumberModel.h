#pragma once
// A number with its bounds, for bars, sliders and steppers.
//
//     Own<BoundedNumberModel> Energy{0, 100, 40};           // minimum, maximum and current value; also accepts floats
//     Energy->SetUntyped(player->Energy);                   // stat values set all three, numbers the current value
//     Energy->OnCurrentChanged.Add(WeakDelegate(this, &Hud::OnEnergy));
//
// Binders access the values as "Min", "Max" and "Current". Steppers send the actions "Add" and "Subtract", and sliders
// send "Set". The current value isn't clamped to the bounds. For integers, "Add" stops at the maximum and "Subtract"
// stops at zero.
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

    const Ref<PrimitiveModel> Min, Max, Current; // all of the same class
    EventList<> OnCurrentChanged;                // raised by each SetUntyped, even if the value is unchanged

private:
    BoundedNumberModel(Ref<PrimitiveModel> min, Ref<PrimitiveModel> max, Ref<PrimitiveModel> current);
    void OnChildChanged(ModelBase& child, const std::string& propertyName);
    bool Step(int32_t direction);
};

} // namespace Brackwen::Client
