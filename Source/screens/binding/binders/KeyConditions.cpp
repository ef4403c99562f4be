#include "screens/binding/binders/KeyConditions.h"

#include "core/logging/QzLogger.h"
#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

void DataKeyDefinition::Describe(DescriptionOf<DataKeyDefinition>& type) {
    type.Field("Key", &DataKeyDefinition::Key);
    type.Field("Inverse", &DataKeyDefinition::Inverse);
    type.Implicit([](const std::string& text) { return DataKeyDefinition{DataKeyRoot::Parse(text)}; });
}
QZ_COMPONENT(KeyConditions, Component, DataKeys)
QZ_ENUMERATION(eLogicalType, AND, OR, XOR)
QZ_COMPONENT(MultiKeyVisibilityBinder, KeyConditions, LogicalOp, Target, TargetParticleSystems)
QZ_COMPONENT(MultiKeyInteractivityBinder, KeyConditions, Target)
QZ_COMPONENT(ComponentMultiKeyVisibilityBinder, KeyConditions, Target, ResultInverse)
QZ_COMPONENT(MultiKeyTargetVisibilityBinder, KeyConditions, Targets, Identifier)
QZ_COMPONENT(MultiKeyTargetDelayedVisibilityBinder, MultiKeyTargetVisibilityBinder, millisecondsDelay)

static bool AreSameKeys(const DataKeyRoot& a, const DataKeyRoot& b) {
    return a.IsRelative == b.IsRelative && DataKeyRoot(a.Segments) == DataKeyRoot(b.Segments);
}

static BoolBinder& GetOrAddBoolBinder(const DataKeyRoot& key, SceneObject& object) {
    for (const auto& component : object.Components())
        if (auto* binder = CastTo<BoolBinder>(component.Get()); binder && AreSameKeys(binder->DataKey, key))
            return *binder;
    const Ref<BoolBinder> binder = New<BoolBinder>();
    binder->DataKey = key;
    object.Add(binder);
    return *binder;
}

void KeyConditions::Created() {
    for (const DataKeyDefinition& each : DataKeys) {
        BoolBinder& binder = GetOrAddBoolBinder(each.Key, Owner());
        const auto handler = WeakDelegate(this, &KeyConditions::BinderValueChanged);
        if (!binder.ValueChanged.Contains(handler)) binder.ValueChanged.Add(handler);
        _binderList.emplace_back(&binder);
    }
}

void KeyConditions::Destroyed() {
    for (const auto& binder : std::exchange(_binderList, {}))
        if (binder) binder->ValueChanged.Remove(WeakDelegate(this, &KeyConditions::BinderValueChanged));
}

int32_t KeyConditions::CountTrue() const {
    int32_t count = 0;
    for (size_t i = 0; i < _binderList.size(); ++i)
        count += (_binderList[i] && _binderList[i]->Value) != DataKeys[i].Inverse;
    return count;
}

static constexpr std::string_view cNoTarget =
    "A VisibilityBinder does not have its target set. The VisibilityBinder should be placed on a parent of the target. "
    "{0}";

void MultiKeyVisibilityBinder::Apply() {
    if (!Target) {
        QzLogger::LogWarning("VisibilityBinder", cNoTarget, Owner().Name);
        Target = &Owner();
    }
    const bool isShown = LogicalOp == eLogicalType::AND  ? AllAreTrue()
                         : LogicalOp == eLogicalType::OR ? CountTrue() > 0
                                                         : CountTrue() == 1;
    Target->SetActive(isShown);
    SetPlaying(TargetParticleSystems, isShown);
}

void MultiKeyInteractivityBinder::Apply() {
    const SceneObject& target = Target ? *Target : Owner();
    if (!SetInteractable(target, AllAreTrue()))
        QzLogger::LogError("InteractivityBinder", "Could not find Selectable or Collider component on target: {0}",
                           target.Name);
}

void ComponentMultiKeyVisibilityBinder::Apply() {
    if (!Target) {
        QzLogger::LogWarning("VisibilityBinder", "A VisibilityBinder does not have its target set. {0}", Owner().Name);
        Target = this;
    }
    Target->SetEnabled(AllAreTrue() != ResultInverse);
}

void MultiKeyTargetVisibilityBinder::Apply() {
    if (Targets.empty()) QzLogger::LogWarning("VisibilityBinder", cNoTarget, Owner().Name);
    const bool isShown = AllAreTrue();
    for (const VisibilityTarget& target : std::vector(Targets)) Show(target, isShown);
}

void MultiKeyTargetDelayedVisibilityBinder::Show(const VisibilityTarget& target, bool isShown) {
    if (!target.Target) return;
    GetWorld().Animations.CallLater(target.Target.Get(), static_cast<float>(millisecondsDelay) / 1000,
                                    [target, isShown] { target.Show(isShown); });
}

} // namespace Brackwen::Client
