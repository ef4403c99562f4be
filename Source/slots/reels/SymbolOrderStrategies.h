#pragma once
// Raises certain landed symbols, including all of their graphics, above the others. If a reel has two such symbols, the
// lower one is on top. When any reel starts, all raised symbols are lowered again.
//
//     "Raise": {"Type": "AdjustSymbolsOrderInLayerStrategy", "MetaData": {"SymbolName": "WILD"}},
//     "Raise0": {"Type": "AdjustSymbolOrderInLayerReelSubStrategy",
//                "Strategies": {"AdjustSymbolsOrderInLayerStrategy": "Raise"}},
//     "Reel0": {"Type": "SlotReelStrategy", "Strategies": {"SlotReelSubStrategies": "Raise0", …}}
//     "call Raise UpdateTargetSymbolName BONUS", "call Raise AdjustSymbolInReelSetOrderInLayer"     works at any time
#include "slots/reels/ReelSetStrategy.h"

namespace ZodaDerira2::Strategies {

class AdjustSymbolsOrderInLayerStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AdjustSymbolsOrderInLayerStrategy>& type);
    void Destroyed() override { ResetAllSymbolOrderInLayer(); } // the next stage may reuse the symbols

    void AdjustSymbolInReelOrderInLayer(const SlotReelStrategy& reel);
    void ResetAllSymbolOrderInLayer();

private:
    void AdjustSymbolInReelSetOrderInLayer();
    void UpdateTargetSymbolName(const Words& words) { SymbolName = Word(words, 0, SymbolName); }
    bool ShouldRaise(const SlotSymbolStrategy& symbol) const;

    std::string SymbolName; // if empty, no symbol is raised
    int32_t OrderDelta = 5;
    bool IncludeInactiveComponents = false;
    Handle<Strategies::ReelSetStrategy> ReelSetStrategy;

    struct Raised {
        Handle<Graphic> graphic;
        int32_t by;
    };
    std::vector<Raised> _raised;
};

class AdjustSymbolOrderInLayerReelSubStrategy final : public ASlotReelSubStrategy {
public:
    static void Describe(DescriptionOf<AdjustSymbolOrderInLayerReelSubStrategy>& type);
    Routine OnReelStart() override;
    Routine OnReelStop() override;

private:
    Handle<Strategies::AdjustSymbolsOrderInLayerStrategy> AdjustSymbolsOrderInLayerStrategy;
};

} // namespace ZodaDerira2::Strategies
