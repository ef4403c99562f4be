#pragma once
// Shows an effect that has its own template, such as sparks, and removes it again.
//
//     "Sparks": {"Type": "EffectPlayerStrategy", "MetaData": {"BundleName": "fruit", "PathName": "Effects/Sparks"}}
//     "wait Sparks BuildEffect", "wait Sparks Fade 0.5 1 0", "call Sparks ClearEffect"
//     "wait Sparks BuildAnchoredEffect"                           at the AnchorLocationName, such as "UpperLeft"
//     "call Sparks SetEmission false"                             particles that are already there fly on
#include "slots/scene/SceneObjects.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class EffectPlayerStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<EffectPlayerStrategy>& type);
    Routine BuildEffect() { return Build({.parent = ParentObject.Get(), .offset = Offset}); }
    Routine BuildAnchoredEffect() { return Build({.anchor = AnchorCalled(AnchorLocationName), .offset = Offset}); }
    void ClearEffect();

    Handle<SceneObject> EffectObject;

private:
    Routine Build(BuildOptions where);
    void SetVisibility(const Words& words);
    void SetEmission(const Words& words);
    Routine SetAlpha(Words words);
    Routine Fade(Words words); // seconds, from, to; affects all particles in it

    std::string BundleName = "main", PathName, AnchorLocationName;
    Handle<SceneObject> ParentObject; // null: the game's view
    Vec3 Offset;
    uint32_t _asked = 0; // counts requests: only the effect of the last one stays
};

} // namespace ZodaDerira2::Strategies
