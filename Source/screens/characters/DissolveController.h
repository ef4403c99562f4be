#pragma once
// Lets a character burn away. Each has one below him, made from the template "FX/FX_Placeholder".
//
//     {"type": "DissolveController", "tintColorGradient": [[0, "#ffffff"], [1, "#3a1a10"]],
//      "edgeGlowColorGradient": [[0, "#fff2a0"], [1, "#ff5a1f"]], "dissolveParticlesTemplate": "FX/Embers"}
//
//     co_await controller.Dissolve(model, 1.5f);
//     controller.ResetDissolve();                       // he is whole again
#include "engine/frame/Tweens.h"
#include "engine/math/Gradient.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class DissolveController final : public Component {
public:
    static void Describe(DescriptionOf<DissolveController>& type);

    Gradient tintColorGradient;                 // of all of him
    Gradient edgeGlowColorGradient;             // of the edges where he goes
    Ref<SceneObject> dissolveParticlesTemplate; // flies off from where he stood; may be missing

    Task<> Dissolve(SceneObject& root, float seconds);
    void CancelDissolve(); // he is gone at once
    void ResetDissolve();

private:
    void Show(float t, float tint) const;

    Handle<SceneObject> _root;
    TweenId _dissolving;
};

} // namespace Brackwen::Client
