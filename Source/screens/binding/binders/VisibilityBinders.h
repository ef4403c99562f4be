#pragma once
// Binders that show, hide or disable parts of a screen. Place a binder above the object that it hides, because binders
// on hidden objects don't start.
//
//     {"type": "VisibilityBinder", "DataKey": "Offer.IsNew", "Target": "Badge"}     // hidden if false, 0 or ""
//     {"type": "InteractivityBinder", "DataKey": "Offer.CanPay"}
//
// For conditions with several values, see KeyConditions.h.
#include "engine/animation/IParticles.h"
#include "engine/ui/Canvas.h"
#include "screens/binding/binders/FlagBinder.h"

namespace Brackwen::Client {

// Plays or stops the particle effects among these components.
void SetPlaying(const std::vector<Handle<Component>>& effects, bool isPlaying);

class VisibilityBinder : public FlagBinder {
public:
    static void Describe(DescriptionOf<VisibilityBinder>& type);

    Handle<SceneObject> Target;
    std::vector<Handle<Component>> TargetParticleSystems; // particles that play while the target is shown
    std::string Identifier;                               // note for template authors; has no effect

protected:
    void Apply() override { Show(IsTrue()); }
    void Show(bool isShown);
};

// Shows its target while the comparison is true. If there is no target, shows or hides its own object.
class LogicalVisibilityBinder final : public Comparing<VisibilityBinder, float> {
public:
    static void Describe(DescriptionOf<LogicalVisibilityBinder>& type);

protected:
    void Apply() override;
};

// Shows its target when the number becomes equal to ComparisonValue (`_setOnChangeToValue`), or different from it
// (`_setOnChangeFromValue`). Never hides it again. If `Inverse` is set, hides the target instead.
class ToggleVisibilityBinder final : public VisibilityBinder {
public:
    static void Describe(DescriptionOf<ToggleVisibilityBinder>& type);
    int32_t ComparisonValue = 0;
    bool _setOnChangeToValue = false, _setOnChangeFromValue = false;

protected:
    void Apply() override;

private:
    std::optional<int32_t> _previousValue;
};

// Shows its target while the model's resource has the content path `ProtoPath`.
class ProtoResourceVisibleBinder final : public VisibilityBinder {
public:
    static void Describe(DescriptionOf<ProtoResourceVisibleBinder>& type);
    std::string ProtoPath;

protected:
    const Type& WantedModelType() const override;
    bool EvaluateAsBool() const override;
};

struct VisibilityTarget {
    static void Describe(DescriptionOf<VisibilityTarget>& type);
    bool Inverse = false;
    Handle<SceneObject> Target;

    void Show(bool isShown) const {
        if (Target) Target->SetActive(isShown != Inverse);
    }
};

class MultiTargetVisibilityBinder final : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<MultiTargetVisibilityBinder>& type);
    std::vector<VisibilityTarget> Targets;
    std::string Identifier; // note for template authors; has no effect

protected:
    void Apply() override;
};

// Enables or disables a component instead of its object.
class ComponentVisibilityBinder : public FlagBinder {
public:
    static void Describe(DescriptionOf<ComponentVisibilityBinder>& type);
    Handle<Component> Target;

protected:
    void Apply() override;
};

class LogicalComponentVisibilityBinder final : public Comparing<ComponentVisibilityBinder, float> {
public:
    static void Describe(DescriptionOf<LogicalComponentVisibilityBinder>& type);
};

// Enables or disables input for the Selectable or Collider on its object. If there is neither, does so for its
// CanvasGroup and everything below it.
class InteractivityBinder : public FlagBinder {
public:
    static void Describe(DescriptionOf<InteractivityBinder>& type);

protected:
    void Apply() override;
};
// Returns false if the object has no Selectable, Collider or CanvasGroup.
bool SetInteractable(const SceneObject& object, bool isInteractable);

class LogicalInteractivityBinder final : public Comparing<InteractivityBinder, int32_t> {
public:
    static void Describe(DescriptionOf<LogicalInteractivityBinder>& type);
};

// Fades its target in and out. The first value after binding is applied without fading.
class VisibilityFadeBinder final : public FlagBinder {
public:
    static void Describe(DescriptionOf<VisibilityFadeBinder>& type);
    Handle<SceneObject> Target;
    float FadeTime = 0.3f;
    bool SetCanvasAlphaOnly = false; // if set, the target stays active while it is invisible
    std::string Identifier;          // note for template authors; has no effect

    void Enabled() override;
    void Destroyed() override;

protected:
    void OnDataContextSet() override;
    void Apply() override { SetVisibility(false); }

private:
    bool IsVisible() const;
    void SetVisibility(bool isInstant);

    Handle<CanvasGroup> _canvasGroup;
    TweenId _fade;
    bool _visible = false; // also true while the target fades in
};

} // namespace Brackwen::Client
