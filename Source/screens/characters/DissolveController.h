#pragma once
// Makes a character burn away. Each character has one below it, made from the template "FX/FX_Placeholder".
//
//     {"type": "DissolveController", "tintColorGradient": [[0, "#ffffff"], [1, "#3a1a10"]],
//      "edgeGlowColorGradient": [[0, "#fff2a0"], [1, "#ff5a1f"]], "dissolveParticlesTemplate": "FX/Embers"}
//
//     co_await controller.Dissolve(model, 1.5f);
//     controller.ResetDissolve();                       // the character is whole again
#include "engine/frame/Tweens.h"
#include "engine/math/Gradient.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class DissolveController final : public Component {
public:
    static void Describe(DescriptionOf<DissolveController>& type);

    Gradient tintColorGradient;                 // for the whole character
    Gradient edgeGlowColorGradient;             // for the edges where it burns away
    Ref<SceneObject> dissolveParticlesTemplate; // fly off from where the character stood; may be null

    Task<> Dissolve(SceneObject& root, float seconds);
    void CancelDissolve(); // the character disappears immediately
    void ResetDissolve();

private:
    void Show(float t, float tint) const;

    Handle<SceneObject> _root;
    TweenId _dissolving;
};

} // namespace Brackwen::Client
