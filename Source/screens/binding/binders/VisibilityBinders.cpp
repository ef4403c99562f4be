#include "screens/binding/binders/VisibilityBinders.h"

#include "core/logging/QzLogger.h"
#include "engine/render/Collider.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Selectable.h"
#include "screens/binding/models/ResourceModels.h"

namespace Brackwen::Client {

QZ_COMPONENT(VisibilityBinder, FlagBinder, Target, TargetParticleSystems, Identifier)
QZ_COMPONENT(LogicalVisibilityBinder, VisibilityBinder, Operation, ComparisonValue)
QZ_COMPONENT(ToggleVisibilityBinder, VisibilityBinder, ComparisonValue, _setOnChangeToValue, _setOnChangeFromValue)
QZ_COMPONENT(ProtoResourceVisibleBinder, VisibilityBinder, ProtoPath)
QZ_RECORD(VisibilityTarget, Inverse, Target)
QZ_COMPONENT(MultiTargetVisibilityBinder, SmartBinder<PrimitiveModel>, Targets, Identifier)
QZ_COMPONENT(ComponentVisibilityBinder, FlagBinder, Target)
QZ_COMPONENT(LogicalComponentVisibilityBinder, ComponentVisibilityBinder, Operation, ComparisonValue)
QZ_COMPONENT(InteractivityBinder, FlagBinder)
QZ_COMPONENT(LogicalInteractivityBinder, InteractivityBinder, Operation, ComparisonValue)
QZ_COMPONENT(VisibilityFadeBinder, FlagBinder, Target, FadeTime, SetCanvasAlphaOnly, Identifier)

static void LogNoTarget(const SmartBinderBase& binder, std::string_view channel = "VisibilityBinder") {
    const std::string_view name = binder.GetType().Name();
    QzLogger::LogError(channel,
                       "A {0} ({1}) does not have its target set. The {0} should be placed on a parent of the target.  "
                       "GameObject: {2}",
                       name, binder.DataKey.GetFullKey().ToString(), binder.Owner().Name);
}

static void SetActive(SceneObject& object, bool isActive) {
    if (object.IsActiveSelf() != isActive) object.SetActive(isActive);
}

void SetPlaying(const std::vector<Handle<Component>>& effects, bool isPlaying) {
    for (const Handle<Component>& each : effects) {
        auto* particles = CastTo<IParticles>(each.Get());
        if (particles && particles->IsPlaying() != isPlaying) {
            if (isPlaying)
                particles->Play();
            else
                particles->Stop();
        }
    }
}

void VisibilityBinder::Show(bool isShown) {
    if (!Target && TargetParticleSystems.empty()) LogNoTarget(*this);
    SetPlaying(TargetParticleSystems, isShown);
    if (Target) SetActive(*Target, isShown);
}

void LogicalVisibilityBinder::Apply() {
    if (!Target) {
        QzLogger::LogWarning("LogicalVisibilityBinder",
                             "A VisibilityBinder ({0}) does not have its target set. The VisibilityBinder should be "
                             "placed on a parent of the target. {1}",
                             DataKey.GetFullKey().ToString(), Owner().Name);
    }
    SetActive(Target ? *Target : Owner(), IsTrue());
}

void ToggleVisibilityBinder::Apply() {
    const int32_t value = DataContext()->AsInt();
    const std::optional<int32_t> previous = std::exchange(_previousValue, value);
    const bool isEqual = value == ComparisonValue, wasEqual = previous == ComparisonValue;
    const bool becameEqual = isEqual && !wasEqual, becameDifferent = !isEqual && (wasEqual || !previous);
    if ((_setOnChangeToValue && becameEqual) || (_setOnChangeFromValue && becameDifferent)) Show(!Inverse);
}

const Type& ProtoResourceVisibleBinder::WantedModelType() const { return TypeOf<ProtoResourcesModel>(); }
bool ProtoResourceVisibleBinder::EvaluateAsBool() const {
    return !ProtoPath.empty() && DataContext()->AsString() == ProtoPath;
}

void MultiTargetVisibilityBinder::Apply() {
    if (Targets.empty()) LogNoTarget(*this);
    const bool isShown = DataContext()->AsBool();
    for (const VisibilityTarget& target : std::vector(Targets)) target.Show(isShown);
}

void ComponentVisibilityBinder::Apply() {
    if (!Target) {
        QzLogger::LogWarning("ComponentVisibilityBinder",
                             "A ComponentVisibilityBinder ({0}) does not have its target set. The "
                             "ComponentVisibilityBinder should not target itself. {1}",
                             DataKey.GetFullKey().ToString(), Owner().Name);
    } else if (Target->IsEnabled() != IsTrue()) {
        Target->SetEnabled(IsTrue());
    }
}

bool SetInteractable(const SceneObject& object, bool isInteractable) {
    if (auto* selectable = object.Get<Selectable>())
        selectable->Interactable = isInteractable;
    else if (auto* collider = object.Get<Engine::Collider>())
        collider->SetEnabled(isInteractable);
    else if (auto* group = object.Get<CanvasGroup>())
        group->Interactable = isInteractable;
    else
        return false;
    return true;
}

void InteractivityBinder::Apply() {
    if (!SetInteractable(Owner(), IsTrue()))
        QzLogger::LogError("InteractivityBinder", "No Collider, Selectable, or CanvasGroup found on: {0}",
                           Owner().Name);
}

bool VisibilityFadeBinder::IsVisible() const {
    if (!Target || !Target->IsActiveSelf()) return false;
    if (GetWorld().Animations.IsRunning(_fade)) return _visible;
    const auto* group = Target->Get<CanvasGroup>();
    return !group || group->Alpha > 0;
}

void VisibilityFadeBinder::Enabled() {
    if (IsBound()) _visible = IsVisible();
}

void VisibilityFadeBinder::Destroyed() {
    if (_canvasGroup) GetWorld().Animations.Stop(*_canvasGroup);
    FlagBinder::Destroyed();
}

void VisibilityFadeBinder::OnDataContextSet() {
    // A target that is transparent but active must be hidden, too. Otherwise, it would take taps.
    _visible = IsTrue() ? IsVisible() : Target && Target->IsActiveSelf();
    SetVisibility(true);
}

void VisibilityFadeBinder::SetVisibility(bool isInstant) {
    const bool isShown = IsTrue();
    if (!Target) return LogNoTarget(*this, "VisibilityFadeBinder");
    if (!_canvasGroup) _canvasGroup = Target->Get<CanvasGroup>();
    if (!_canvasGroup) _canvasGroup = &Target->Add<CanvasGroup>();
    if (std::exchange(_visible, isShown) == isShown) return;

    Tweens& tweens = GetWorld().Animations;
    tweens.Stop(*_canvasGroup);
    if (isShown && !Target->IsActiveSelf()) {
        _canvasGroup->Alpha = 0;
        if (!SetCanvasAlphaOnly) Target->SetActive(true);
    }
    Tween fade = Toward(*_canvasGroup, &CanvasGroup::Alpha, isShown ? 1 : 0, FadeTime);
    if (!isShown && !SetCanvasAlphaOnly)
        fade.done = [target = Target] {
            if (target) target->SetActive(false);
        };
    if (FadeTime > 0 && !isInstant) {
        _fade = tweens.Start(fade);
        return;
    }
    fade.step(1);
    if (fade.done) fade.done();
}

} // namespace Brackwen::Client
