#pragma once
// Builds an effect, such as sparks, from a template and removes it again.
//
//     "Sparks": {"Type": "EffectPlayerStrategy", "MetaData": {"BundleName": "fruit", "PathName": "Effects/Sparks"}}
//     "wait Sparks BuildEffect", "wait Sparks Fade 0.5 1 0", "call Sparks ClearEffect"
//     "wait Sparks BuildAnchoredEffect"                           at the AnchorLocationName, such as "UpperLeft"
//     "call Sparks SetEmission false"                             existing particles aren't removed
#include "slots/scene/SceneObjects.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class EffectPlayerStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<EffectPlayerStrategy>& type);
    Routine BuildEffect() { return Build({.parent = ParentObject.Get(), .offset = Offset}); }
    Routine BuildAnchoredEffect() { return Build({.anchor = ParseAnchor(AnchorLocationName), .offset = Offset}); }
    void ClearEffect();

    Handle<SceneObject> EffectObject;

private:
    Routine Build(BuildOptions where);
    void SetVisibility(const Words& words);
    void SetEmission(const Words& words);
    Routine SetAlpha(Words words);
    Routine Fade(Words words); // seconds, initial alpha, final alpha

    std::string BundleName = "main", PathName, AnchorLocationName;
    Handle<SceneObject> ParentObject; // null: the game's view
    Vec3 Offset;
    uint32_t _requestCount = 0; // identifies the latest request; effects of earlier requests are destroyed
};

} // namespace ZodaDerira2::Strategies
