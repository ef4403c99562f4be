#include "screens/binding/models/BoundedNumberModel.h"

#include "core/logging/QzLogger.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

void BoundedNumberModel::Describe(DescriptionOf<BoundedNumberModel>& type) {
    type.Base<NamedModelCollection>().Implements<ITypelessModelSetter>();
    type.Field("Min", &BoundedNumberModel::Min);
    type.Field("Max", &BoundedNumberModel::Max);
    type.Field("Current", &BoundedNumberModel::Current);
}

BoundedNumberModel::BoundedNumberModel(Ref<PrimitiveModel> min, Ref<PrimitiveModel> max, Ref<PrimitiveModel> current)
    : Min(std::move(min)), Max(std::move(max)), Current(std::move(current)) {
    for (const Ref<PrimitiveModel>& child : {Min, Max, Current})
        child->PropertyChanged.Add(WeakDelegate(this, &BoundedNumberModel::OnChildChanged));
}
BoundedNumberModel::BoundedNumberModel(int32_t min, int32_t max, int32_t current)
    : BoundedNumberModel(New<IntModel>(min), New<IntModel>(max), New<IntModel>(current)) {}
BoundedNumberModel::BoundedNumberModel(float min, float max, float current)
    : BoundedNumberModel(New<FloatModel>(min), New<FloatModel>(max), New<FloatModel>(current)) {}

void BoundedNumberModel::OnChildChanged(ModelBase& child, const std::string&) {
    OnPropertyChanged(&child == Min.Get() ? "Min" : &child == Max.Get() ? "Max" : "Current");
}

void BoundedNumberModel::SetUntyped(const Value& val) {
    const auto object = !val.IsEmpty() && val.GetType().IsHeldByRef() ? val.As<Ref<Object>>() : nullptr;
    if (val.Is<int32_t>() || val.Is<float>()) {
        Current->SetUntyped(val);
    } else if (const auto fractions = object.As<FractionBounds>()) {
        Min->SetUntyped(fractions->Min());
        Max->SetUntyped(fractions->Max());
        Current->SetUntyped(fractions->Current());
    } else if (const auto integers = object.As<IntegerBounds>()) {
        Min->SetUntyped(integers->Min());
        Max->SetUntyped(integers->Max());
        Current->SetUntyped(integers->Current());
    } else {
        QzLogger::LogWarning("BoundedNumberModel", "Attempting to set as a {0} isn't supported.",
                             val.IsEmpty() ? std::string() : val.GetType().FullName());
        return;
    }
    OnCurrentChanged.Raise();
}

bool BoundedNumberModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (actionName == "Add") return Step(1);
    if (actionName == "Subtract") return Step(-1);
    if (actionName != "Set") return NamedModelCollection::TryDefaultActionHandling(actionName, params);
    if (const auto* number = FirstParam<IntParam>(params))
        SetUntyped(number->Value);
    else if (const auto* fraction = FirstParam<FloatParam>(params))
        SetUntyped(fraction->Value);
    else
        return false;
    return true;
}

bool BoundedNumberModel::Step(int32_t direction) {
    if (const auto whole = Current.As<IntModel>()) {
        // Decrements stop at zero, regardless of the minimum.
        const int64_t next = int64_t{whole->Value()} + direction;
        SetUntyped(static_cast<int32_t>(direction > 0 ? std::min(next, Max->AsLong()) : std::max<int64_t>(next, 0)));
        return true;
    }
    if (Current.As<FloatModel>()) {
        SetUntyped(Current->AsFloat() + static_cast<float>(direction) * Max->AsFloat() / 100);
        return true;
    }
    return false;
}

} // namespace Brackwen::Client
