#pragma once
// Puts the marker of a jackpot on the symbols that a reply names, and now and then on symbols that pass by.
//
//     "Marker": {"Type": "ProgressiveOverlay", "Strategies": {"ProgressiveAdapter": "Jackpots"},
//                "MetaData": {"ReelSpinIgnoreSymbols": ["WILD"]}}                   one of a symbol's SubStrategies
//
// Each symbol has a marker of its own, made when the reels are initialised, so the jackpots must be loaded by then.
#include "slots/bonus/jackpots/AProgressiveAdapterStrategy.h"
#include "slots/reels/playfields/MultiSlotsReelSetUtilityStrategy.h"
#include "slots/symbols/SlotSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

class ProgressiveOverlay : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<ProgressiveOverlay>& type);
    void Init(SlotSymbolStrategy& symbol) override;
    void ShowSymbolOverlay(SlotSymbolStrategy& symbol) override;
    void HideSymbolOverlay(SlotSymbolStrategy& symbol) override;

protected:
    virtual bool MayHaveMarker(const SlotSymbolStrategy&) const { return true; }
    virtual SceneObject& PlaceOn(const SlotSymbolStrategy& symbol) const;
    virtual void Prepare(SceneObject& marker) const { marker.Place.turn = {}; }

private:
    Routine Build(Handle<SlotSymbolStrategy> symbol);
    bool IsIgnored(const SlotSymbolStrategy& symbol) const;

    Handle<AProgressiveAdapterStrategy> ProgressiveAdapter;
    std::string ProgressiveSymbolName = "ProgressiveSymbol"; // the name of the markers' objects
    Words ReelSpinIgnoreSymbols;                             // symbols without a marker while they pass by

    Dictionary<const SlotSymbolStrategy*, Handle<SceneObject>> _markers;
};

// For machines with several playfields: marks only symbols that may have an overlay.
class MultiSlotsProgressiveOverlay final : public ProgressiveOverlay {
public:
    static void Describe(DescriptionOf<MultiSlotsProgressiveOverlay>& type);

protected:
    bool MayHaveMarker(const SlotSymbolStrategy& symbol) const override {
        return MultiSlotsReelSetUtilityStrategy &&
               MultiSlotsReelSetUtilityStrategy->HasSymbolPlayfieldExtension(symbol);
    }
    SceneObject& PlaceOn(const SlotSymbolStrategy& symbol) const override { return *symbol.SlotSymbolObject; }
    void Prepare(SceneObject& marker) const override;

private:
    Handle<Strategies::MultiSlotsReelSetUtilityStrategy> MultiSlotsReelSetUtilityStrategy;
    Vec3 ProgressiveSymbolScale{1, 1, 1};
    float SymbolWidthMult = 1; // the scale if ProgressiveSymbolScale isn't set
};

} // namespace ZodaDerira2::Strategies
