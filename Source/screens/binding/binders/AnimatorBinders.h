#pragma once
// Binders that control the Animator on the same object.
//
//     {"type": "AnimatorParameterBinder", "DataKey": ".IsOpen", "ParameterName": "Open"}
//     {"type": "AnimatorBinder", "DataKey": ".Count", "Operation": "GreaterThan", "ComparisonValue": 3,
//      "TriggerName": "Glow"}
#include "screens/binding/binders/FlagBinder.h"

namespace Brackwen::Client {

// Sets a trigger when the number changes or the object is enabled, if the comparison is true.
class AnimatorBinder final : public Comparing<FlagBinder, int32_t> {
public:
    static void Describe(DescriptionOf<AnimatorBinder>& type);
    std::string TriggerName;
    bool ForceAnimation = false; // resets a pending trigger first

    void Enabled() override { Apply(); }

protected:
    void Apply() override;
};

class AnimatorIntParameterBinder final : public SmartBinder<IntModel> {
public:
    static void Describe(DescriptionOf<AnimatorIntParameterBinder>& type);
    std::string ParameterName;

protected:
    void Apply() override;
};

// Sets a bool parameter to the value, or sets a trigger if the value is true.
class AnimatorParameterBinder final : public SmartBinder<BoolModel> {
public:
    static void Describe(DescriptionOf<AnimatorParameterBinder>& type);
    std::string ParameterName;
    bool TriggerOnEnable = false; // also applies the value when the object is enabled

    void Enabled() override;

protected:
    void Apply() override;
};

} // namespace Brackwen::Client
