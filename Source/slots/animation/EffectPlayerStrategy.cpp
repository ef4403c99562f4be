#include "slots/animation/EffectPlayerStrategy.h"

#include "engine/ui/Particles.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(EffectPlayerStrategy, AViewStrategy,
            (BundleName, PathName, AnchorLocationName, ParentObject, Offset, EffectObject),
            (BuildEffect, BuildAnchoredEffect, ClearEffect, SetVisibility, SetEmission, SetAlpha, Fade))

void EffectPlayerStrategy::ClearEffect() {
    ++_asked;
    if (EffectObject) GetWorld().Destroy(*EffectObject);
    EffectObject = nullptr;
}

Routine EffectPlayerStrategy::Build(Standing where) {
    ClearEffect();
    const uint32_t mine = _asked;
    Ref<SceneObject> built;
    co_await BuildSceneObject(*this, BundleName, PathName, built, where);
    if (!built) co_return;
    if (mine == _asked)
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

Routine EffectPlayerStrategy::SetAlpha(Words words) {
    if (!EffectObject) co_return;
    for (auto* particles : EffectObject->GetAllBelow<Particles>()) particles->_color.a = Word(words, 0, 0.f);
    co_await NextFrame();
}

Routine EffectPlayerStrategy::Fade(Words words) {
    if (!EffectObject) co_return;
    const float seconds = Word(words, 0, 0.f), from = Word(words, 1, 0.f), to = Word(words, 2, 1.f);
    std::vector<RoutineId> fading;
    for (const auto* particles : EffectObject->GetAllBelow<Particles>())
        fading.push_back(StartRoutine(FadeOwn(particles->Owner(), seconds, from, to)));
    co_await TimeSpan::FromSeconds(seconds);
    for (const RoutineId each : fading) co_await Game().WhenEnded(each);
}

} // namespace ZodaDerira2::Strategies
