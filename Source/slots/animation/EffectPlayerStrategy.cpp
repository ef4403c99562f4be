#include "slots/animation/EffectPlayerStrategy.h"

#include "engine/ui/Particles.h"

#include <cmath>

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(EffectPlayerStrategy, AViewStrategy,
            (BundleName, PathName, AnchorLocationName, ParentObject, Offset, EffectObject),
            (BuildEffect, BuildAnchoredEffect, ClearEffect, SetVisibility, SetEmission, SetAlpha, Fade))

void EffectPlayerStrategy::ClearEffect() {
    ++_requestCount;
    if (EffectObject) GetWorld().Destroy(*EffectObject);
    EffectObject = nullptr;
}

Routine EffectPlayerStrategy::Build(BuildOptions where) {
    ClearEffect();
    const uint32_t ownRequest = _requestCount;
    Ref<SceneObject> built;
    co_await BuildSceneObject(*this, BundleName, PathName, built, where);
    if (!built) co_return;
    if (ownRequest == _requestCount)
        EffectObject = built.Get();
    else
        GetWorld().Destroy(*built);
}

void EffectPlayerStrategy::SetVisibility(const Words& words) {
    if (EffectObject) EffectObject->SetActive(Word(words, 0) == "true");
}

void EffectPlayerStrategy::SetEmission(const Words& words) {
    auto* particles = EffectObject ? EffectObject->Get<Particles>() : nullptr;
    if (particles) particles->_emits = Word(words, 0) == "true";
}

// Also affects particles that have already been emitted.
static void SetParticleAlpha(const Handle<SceneObject>& effect, float alpha) {
    if (!effect) return;
    for (auto* particles : effect->GetAllBelow<Particles>()) particles->Tint = {1, 1, 1, alpha};
}

Routine EffectPlayerStrategy::SetAlpha(Words words) {
    if (!EffectObject) co_return;
    SetParticleAlpha(EffectObject, Word(words, 0, 0.f));
    co_await NextFrame();
}

Routine EffectPlayerStrategy::Fade(Words words) {
    if (!EffectObject) co_return;
    const float seconds = Word(words, 0, 0.f), from = Word(words, 1, 0.f), to = Word(words, 2, 1.f);
    const Handle<SceneObject> effect = EffectObject;
    for (float passed = 0; passed < seconds; passed += GetWorld().FrameSeconds()) {
        SetParticleAlpha(effect, std::lerp(from, to, passed / seconds));
        co_await NextFrame();
    }
    SetParticleAlpha(effect, to);
}

} // namespace ZodaDerira2::Strategies
