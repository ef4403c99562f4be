#pragma once
// A binder that uses its model's value as a bool. Templates can invert the value, or compare a number instead:
//
//     {"type": "VisibilityBinder", "DataKey": "Offer.IsNew", "Inverse": true, "Target": "Badge"}
//     {"type": "LogicalVisibilityBinder", "DataKey": "Player.Level", "Operation": "GreaterThan", "ComparisonValue": 4}
//
// To support both variants, write a binder like this:
//
//     class GlowBinder : public FlagBinder {
//     protected:
//         void Apply() override { Glow(IsTrue()); }
//     };
//     class LogicalGlowBinder final : public Comparing<GlowBinder, int32_t> {…};
//     QZ_COMPONENT(LogicalGlowBinder, GlowBinder, Operation, ComparisonValue)
#include "screens/binding/SmartBinder.h"
#include "screens/binding/models/PrimitiveModel.h"

namespace Brackwen::Client {

class FlagBinder : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<FlagBinder>& type);

    bool Inverse = false;

protected:
    bool IsTrue() const { return EvaluateAsBool() != Inverse; }
    virtual bool EvaluateAsBool() const { return DataContext() && DataContext()->AsBool(); } // ignores `Inverse`
};

enum class ComparisonOperators : int32_t {
    Equals,
    NotEquals,
    LessThan,
    LessThanOrEqualTo,
    GreaterThan,
    GreaterThanOrEqualTo,
    AlwaysTrue,
    NeverTrue
};
void Describe(DescriptionOf<ComparisonOperators>& type);

// Returns the result of the comparison. If the operator is unknown, logs an error and returns false.
bool Compare(float value, ComparisonOperators operation, float other, const SmartBinderBase& binder);
bool Compare(int32_t value, ComparisonOperators operation, int32_t other, const SmartBinderBase& binder);

// A TBinder whose bool is the result of a comparison. Reads the model's value as an N. Derived classes have to describe
// both fields.
template<class TBinder, class N> class Comparing : public TBinder {
public:
    ComparisonOperators Operation = ComparisonOperators::Equals;
    N ComparisonValue = 0;

protected:
    bool EvaluateAsBool() const override {
        const Ref<PrimitiveModel> model = this->DataContext();
        if (!model) return false;
        if constexpr (std::floating_point<N>)
            return Compare(model->AsFloat(), Operation, ComparisonValue, *this);
        else
            return Compare(model->AsInt(), Operation, ComparisonValue, *this);
    }
};

} // namespace Brackwen::Client
