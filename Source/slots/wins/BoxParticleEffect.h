#pragma once
// Shows sparks that run around highlighted symbols.
//
//     "Sparks": {"Type": "BoxParticleEffect", "MetaData": {"SymbolNames": ["All"], "BoxWidth": 130, "BoxHeight": 130}},
//     "Symbols": {"Type": "SlotSymbolConfiguration", "Strategies": {"CommonSubStrategies": "Sparks"}}
//
// The template contains a BoxParticles or a BoxSparkleModule component (effects/BoxSparkles.h).
#include "slots/symbols/SlotSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

class BoxParticleEffect final : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<BoxParticleEffect>& type);
    void Init(SlotSymbolStrategy&) override;
    Routine ShowHighlight(SlotSymbolStrategy& symbol) override;
    Routine HideHighlight(SlotSymbolStrategy& symbol) override;
    void SwapEffect(const Words& words) override; // selects a template by the last part of its path in PathNameList
    void FieldsChanged() override;                // a script may select another template

private:
    using Effects = std::vector<Handle<SceneObject>>;
    Routine Load();
    Effects::iterator FindEffectOn(const SlotSymbolStrategy& symbol);

    std::string EffectName = "BoxParticleEffect"; // the name of the created object
    std::string BundleName = "_tolvanex/_common/zodaderira2", PathName = "Prefabs/Reels/Box_Sparkle_Normal";
    Words PathNameList; // the templates that SwapEffect can select
    Vec3 Offset{5, -5, -120};
    float BoxWidth = 0, BoxHeight = 0;

    bool _isLoading = false;
    Dictionary<std::string, Ref<SceneObject>> _templates; // by path
    Effects _shown;
};

} // namespace ZodaDerira2::Strategies
