#pragma once
// Shows a box around highlighted symbols. Each symbol keeps the box that it first got, a copy of one template.
//
//     "Box": {"Type": "SymbolBox", "MetaData": {"SymbolNames": ["All"], "PaylineBoxBundle": "fruit",
//             "PaylineBoxAsset": "Prefabs/Box"}}
#include "slots/reels/playfields/MultiSlotsReelSetUtilityStrategy.h"
#include "slots/symbols/SlotSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

class SymbolBox : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<SymbolBox>& type);
    void Init(SlotSymbolStrategy&) override;
    Routine ShowHighlight(SlotSymbolStrategy& symbol) override;
    Routine HideHighlight(SlotSymbolStrategy& symbol) override;

protected:
    virtual Words Templates() const { return {PaylineBoxAsset}; } // their paths
    virtual std::string TemplateFor(const SlotSymbolStrategy&) const { return PaylineBoxAsset; }

private:
    Routine Load();
    SceneObject* MakeBox(const SlotSymbolStrategy& symbol);

    std::string PaylineBoxAsset = "prefabs/ZodaDerira2/PaylineBox/PaylineBox";
    std::string PaylineBoxBundle = "main", BoxName = "SymbolBox";
    Vec3 Offset{0, 0, -100};

    bool _isLoading = false;
    Dictionary<std::string, Ref<SceneObject>> _templates;
};

// Gives the boxes of each playfield a template of their own.
class MultiReelSetSymbolBox final : public SymbolBox {
public:
    static void Describe(DescriptionOf<MultiReelSetSymbolBox>& type);

protected:
    Words Templates() const override;
    std::string TemplateFor(const SlotSymbolStrategy& symbol) const override;

private:
    Words PlayFieldPaylineBoxAssets; // playfields beyond these have the last one
    Handle<Strategies::MultiSlotsReelSetUtilityStrategy> MultiSlotsReelSetUtilityStrategy;
};

} // namespace ZodaDerira2::Strategies
