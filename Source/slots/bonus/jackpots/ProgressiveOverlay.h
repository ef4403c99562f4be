#pragma once
// Puts jackpot markers on the symbols specified by the replies, and occasionally on symbols of spinning reels.
//
//     "Marker": {"Type": "ProgressiveOverlay", "Strategies": {"ProgressiveAdapter": "Jackpots"},
//                "MetaData": {"ReelSpinIgnoreSymbols": ["WILD"]}}                   one of a symbol's SubStrategies
//
// Each symbol has its own marker. The markers are created when the reels are initialized, so the jackpots must be
// loaded first.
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
    virtual SceneObject& MarkerParentOf(const SlotSymbolStrategy& symbol) const;
    virtual void PrepareMarker(SceneObject& marker) const { marker.Place.turn = {}; }

private:
    Routine BuildMarker(Handle<SlotSymbolStrategy> symbol);
    bool IsIgnored(const SlotSymbolStrategy& symbol) const;

    Handle<AProgressiveAdapterStrategy> ProgressiveAdapter;
    std::string ProgressiveSymbolName = "ProgressiveSymbol"; // name of the marker objects
    Words ReelSpinIgnoreSymbols;                             // symbols without a marker while the reels spin

    Dictionary<const SlotSymbolStrategy*, Handle<SceneObject>> _markers;
};

// A ProgressiveOverlay for machines with several playfields. It marks only symbols that can have an overlay.
class MultiSlotsProgressiveOverlay final : public ProgressiveOverlay {
public:
    static void Describe(DescriptionOf<MultiSlotsProgressiveOverlay>& type);

protected:
    bool MayHaveMarker(const SlotSymbolStrategy& symbol) const override {
        return MultiSlotsReelSetUtilityStrategy &&
               MultiSlotsReelSetUtilityStrategy->HasSymbolPlayfieldExtension(symbol);
    }
    SceneObject& MarkerParentOf(const SlotSymbolStrategy& symbol) const override { return *symbol.SlotSymbolObject; }
    void PrepareMarker(SceneObject& marker) const override;

private:
    Handle<Strategies::MultiSlotsReelSetUtilityStrategy> MultiSlotsReelSetUtilityStrategy;
    Vec3 ProgressiveSymbolScale{1, 1, 1};
    float SymbolWidthMult = 1; // the scale if ProgressiveSymbolScale isn't set
};

} // namespace ZodaDerira2::Strategies
