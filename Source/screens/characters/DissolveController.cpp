#include "screens/characters/DissolveController.h"

#include "engine/space/Solid.h"
#include "engine/ui/DescribeComponent.h"
#include "runtime/tasks/TaskCompletionSource.h"
#include "screens/assets/helpers/SceneHelpers.h"

namespace Brackwen::Client {

QZ_COMPONENT(DissolveController, Component, tintColorGradient, edgeGlowColorGradient, dissolveParticlesTemplate)

static constexpr float cTintSeconds = 0.4f; // time until the tint reaches its full strength
static constexpr float cParticleSeconds = 6;

Task<> DissolveController::Dissolve(SceneObject& root, float seconds) {
    CancelDissolve();
    _root = &root;
    const TaskCompletionSource<> gone;
    const auto show = [this, seconds](float t) { Show(t, std::min(1.0f, t * seconds / cTintSeconds)); };
    Tweens& tweens = GetWorld().Animations;
    _dissolving =
        tweens.Start({.target = &root, .seconds = seconds, .ease = Ease::Linear, .step = show, .done = [gone] {
                          gone.SetResult();
                      }});
    if (dissolveParticlesTemplate) {
        const Ref<SceneObject> particles = dissolveParticlesTemplate->Instantiate(root.Parent());
        particles->SetWorldPosition(root.WorldPosition());
        SetLayer(*particles, root.Layer, true); // visible to the same cameras
        tweens.CallLater(particles.Get(), cParticleSeconds,
                         [&world = GetWorld(), object = particles.Get()] { world.Destroy(*object); });
    }
    return gone.GetTask();
}

// Also ends the task that Dissolve returned.
void DissolveController::CancelDissolve() { GetWorld().Animations.Complete(_dissolving); }

void DissolveController::ResetDissolve() {
    CancelDissolve();
    Show(0, 0);
}

void DissolveController::Show(float t, float tint) const {
    if (!_root) return;
    for (Solid* part : _root->GetAllBelow<Solid>()) {
        part->_material._Dissolve = t;
        part->_material._DissolveGlowColor = edgeGlowColorGradient.At(t);
        part->_material._TintColor = tintColorGradient.At(t);
        part->_material._TintAmount = tint;
    }
}

} // namespace Brackwen::Client
