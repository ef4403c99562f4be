#include "slots/wins/BoxParticleEffect.h"

#include "slots/effects/BoxSparkles.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

// "MaterialPathName" is ignored, because the template defines the look of its particles.
QZ_STRATEGY(BoxParticleEffect, ASlotSymbolSubStrategy,
            (EffectName, BundleName, PathName, PathNameList, Offset, BoxWidth, BoxHeight), (), "MaterialPathName")

void BoxParticleEffect::Init(SlotSymbolStrategy&) {
    if (!std::exchange(_isLoading, true)) StartRoutine(Load());
}

void BoxParticleEffect::FieldsChanged() {
    ASlotSymbolSubStrategy::FieldsChanged();
    if (_isLoading) StartRoutine(Load());
}

Routine BoxParticleEffect::Load() {
    Words paths = PathNameList;
    paths.push_back(PathName);
    for (const std::string& path : paths) {
        if (_templates.Contains(path)) continue;
        Ref<SceneObject> effect;
        co_await Game().GetAsset(BundleName, path, effect);
        if (effect) _templates.TryAdd(path, effect);
    }
}

static SceneObject& ParentOf(const SlotSymbolStrategy& symbol) {
    return symbol.OverlayObject ? *symbol.OverlayObject : *symbol.SlotSymbolObject;
}

// Only finds effects that this strategy created. A symbol may have several effects with the same name.
BoxParticleEffect::Effects::iterator BoxParticleEffect::FindEffectOn(const SlotSymbolStrategy& symbol) {
    std::erase_if(_shown, [](const auto& effect) { return !effect; });
    return std::ranges::find(_shown, &ParentOf(symbol), [](const auto& effect) { return effect->Parent(); });
}

Routine BoxParticleEffect::ShowHighlight(SlotSymbolStrategy& symbol) {
    const auto* effectTemplate = _templates.Find(PathName);
    if (AppliesTo(symbol) && effectTemplate && FindEffectOn(symbol) == _shown.end()) {
        const Ref<SceneObject> effect = Build(*this, **effectTemplate, {.parent = &ParentOf(symbol), .offset = Offset});
        effect->Name = EffectName;
        _shown.emplace_back(effect.Get());
        if (auto* box = effect->Get<BoxParticles>()) {
            if (BoxWidth > 0) box->boxWidth = BoxWidth;
            if (BoxHeight > 0) box->boxHeight = BoxHeight;
        }
    }
    co_await NextFrame();
}

Routine BoxParticleEffect::HideHighlight(SlotSymbolStrategy& symbol) {
    if (const auto found = FindEffectOn(symbol); found != _shown.end()) {
        GetWorld().Destroy(**found);
        _shown.erase(found); // otherwise, FindEffectOn would find the object until the end of the frame
    }
    co_await NextFrame();
}

void BoxParticleEffect::SwapEffect(const Words& words) {
    if (words.empty()) return;
    for (const std::string& path : PathNameList)
        if (Split(path, '/').back() == words[0]) {
            PathName = path;
            return;
        }
}

} // namespace ZodaDerira2::Strategies
