#pragma once
// Dissolves a character with a burning effect. Each character has a child object with a DissolveController, which is
// created from the template "FX/FX_Placeholder".
//
//     {"type": "DissolveController", "tintColorGradient": [[0, "#ffffff"], [1, "#3a1a10"]],
//      "edgeGlowColorGradient": [[0, "#fff2a0"], [1, "#ff5a1f"]], "dissolveParticlesTemplate": "FX/Embers"}
//
//     co_await controller.Dissolve(model, 1.5f);
//     controller.ResetDissolve();                       // makes the character fully visible again
#include "engine/frame/Tweens.h"
#include "engine/math/Gradient.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class DissolveController final : public Component {
public:
    static void Describe(DescriptionOf<DissolveController>& type);

    Gradient tintColorGradient;                 // tint of the whole character
    Gradient edgeGlowColorGradient;             // colour of the burning edges
    Ref<SceneObject> dissolveParticlesTemplate; // particles that start at the character's position; may be null

    Task<> Dissolve(SceneObject& root, float seconds);
    void CancelDissolve(); // skips to the end: the character disappears immediately
    void ResetDissolve();

private:
    void Show(float t, float tint) const;

    Handle<SceneObject> _root;
    TweenId _dissolving;
};

} // namespace Brackwen::Client
