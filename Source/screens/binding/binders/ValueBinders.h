#pragma once
// Binders that pass a value on to other components, so that those components don't depend on the model.
//
//     {"type": "BoolBinder", "DataKey": "Offer.IsNew"}
//     offer.Get<BoolBinder>()->ValueChanged.Add(WeakDelegate(this, &Offer::OnNewChanged));
//
// ValueChanged is raised for each update, even if the value is the same.
#include "screens/binding/SmartBinder.h"
#include "screens/binding/models/PrimitiveModel.h"

namespace Brackwen::Client {

class BoolBinder final : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<BoolBinder>& type);
    bool Value = false;
    EventList<bool> ValueChanged;

protected:
    void Apply() override { ValueChanged.Raise(Value = DataContext()->AsBool()); }
};

class IntBinder final : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<IntBinder>& type);
    int32_t Value = 0;
    EventList<int32_t> ValueChanged;

protected:
    void Apply() override { ValueChanged.Raise(Value = DataContext()->AsInt()); }
};

class FloatBinder final : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<FloatBinder>& type);
    float Value = 0;
    EventList<float> ValueChanged;

protected:
    void Apply() override { ValueChanged.Raise(Value = DataContext()->AsFloat()); }
};

class StringBinder final : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<StringBinder>& type);
    std::string Value;
    EventList<const std::string&> ValueChanged;

protected:
    void Apply() override { ValueChanged.Raise(Value = DataContext()->AsString()); }
};

} // namespace Brackwen::Client
