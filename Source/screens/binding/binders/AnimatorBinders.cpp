#include "screens/binding/binders/AnimatorBinders.h"

#include "engine/animation/Animator.h"
#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

QZ_COMPONENT(AnimatorBinder, FlagBinder, Operation, ComparisonValue, TriggerName, ForceAnimation)
QZ_COMPONENT(AnimatorIntParameterBinder, SmartBinder<IntModel>, ParameterName)
QZ_COMPONENT(AnimatorParameterBinder, SmartBinder<BoolModel>, ParameterName, TriggerOnEnable)

void AnimatorBinder::Apply() {
    auto* animator = Owner().Get<Animator>();
    if (!animator || !IsTrue()) return;
    if (ForceAnimation) animator->ResetTrigger(TriggerName);
    animator->SetTrigger(TriggerName);
}

void AnimatorIntParameterBinder::Apply() {
    if (auto* animator = Owner().Get<Animator>()) animator->SetInteger(ParameterName, DataContext()->Value());
}

void AnimatorParameterBinder::Enabled() {
    if (TriggerOnEnable && IsBound()) Apply();
}

void AnimatorParameterBinder::Apply() {
    auto* animator = Owner().Get<Animator>();
    if (!animator || !animator->Controller()) return;
    const bool value = DataContext()->Value();
    const auto& parameters = animator->Controller()->Parameters;
    const auto found = std::ranges::find(parameters, ParameterName, &AnimatorController::Parameter::name);
    if (found == parameters.end()) return;
    if (found->type == AnimatorParameterType::Bool) animator->SetBool(ParameterName, value);
    if (found->type == AnimatorParameterType::Trigger && value) animator->SetTrigger(ParameterName);
}

} // namespace Brackwen::Client
