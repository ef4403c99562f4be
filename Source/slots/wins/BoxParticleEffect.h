#pragma once
// Lets sparks run around symbols that are lit.
//
//     "Sparks": {"Type": "BoxParticleEffect", "MetaData": {"SymbolNames": ["All"], "BoxWidth": 130, "BoxHeight": 130}},
//     "Symbols": {"Type": "SlotSymbolConfiguration", "Strategies": {"CommonSubStrategies": "Sparks"}}
//
// The template has BoxParticles or a BoxSparkleModule (effects/BoxSparkles.h).
#include "slots/symbols/SlotSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

class BoxParticleEffect final : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<BoxParticleEffect>& type);
    void Init(SlotSymbolStrategy&) override;
    Routine ShowHighlight(SlotSymbolStrategy& symbol) override;
    Routine HideHighlight(SlotSymbolStrategy& symbol) override;
    void SwapEffect(const Words& words) override; // the word is the last part of a path in PathNameList
    void FieldsChanged() override;                // a script may name another template

private:
    using Effects = std::vector<Handle<SceneObject>>;
    Routine Load();
    Effects::iterator FindOn(const SlotSymbolStrategy& symbol);

    std::string EffectName = "BoxParticleEffect"; // the name of the object
    std::string BundleName = "_tolvanex/_common/zodaderira2", PathName = "Prefabs/Reels/Box_Sparkle_Normal";
    Words PathNameList; // the paths for SwapEffect
    Vec3 Offset{5, -5, -120};
    float BoxWidth = 0, BoxHeight = 0;

    bool _isLoading = false;
    Dictionary<std::string, Ref<SceneObject>> _templates; // by path
    Effects _shown;
};

} // namespace ZodaDerira2::Strategies
