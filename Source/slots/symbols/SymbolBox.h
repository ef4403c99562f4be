#pragma once
// Shows a box around highlighted symbols. A symbol's box is copied from a template once, and then reused.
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
    virtual Words TemplatePaths() const { return {PaylineBoxAsset}; }
    virtual std::string TemplatePathFor(const SlotSymbolStrategy&) const { return PaylineBoxAsset; }

private:
    Routine Load();
    SceneObject* MakeBox(const SlotSymbolStrategy& symbol);

    std::string PaylineBoxAsset = "prefabs/ZodaDerira2/PaylineBox/PaylineBox";
    std::string PaylineBoxBundle = "main", BoxName = "SymbolBox";
    Vec3 Offset{0, 0, -100};

    bool _isLoading = false;
    Dictionary<std::string, Ref<SceneObject>> _templates;
};

// Uses a separate box template for each playfield.
class MultiReelSetSymbolBox final : public SymbolBox {
public:
    static void Describe(DescriptionOf<MultiReelSetSymbolBox>& type);

protected:
    Words TemplatePaths() const override;
    std::string TemplatePathFor(const SlotSymbolStrategy& symbol) const override;

private:
    Words PlayFieldPaylineBoxAssets; // one per playfield; further playfields use the last one
    Handle<Strategies::MultiSlotsReelSetUtilityStrategy> MultiSlotsReelSetUtilityStrategy;
};

} // namespace ZodaDerira2::Strategies
