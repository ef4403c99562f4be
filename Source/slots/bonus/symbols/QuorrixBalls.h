#pragma once
// Balls that stay in place while the reels spin again. Each ball is worth chips or a jackpot, and can cover several
// places.
//
//     "Balls": {"Type": "QuorrixStickySymbolStrategy", "Strategies": {"OverlayController": "Over", "ReelSetStrategy": "Reels"},
//               "MetaData": {"SymbolName": "BALL", "NumberOfReels": 5, "ActiveState": "Win", "IdleState": "Held"}}
//     "call Balls ShowBonusSymbol", …, "call Balls CleanUp"
//
//     "Values": {"Type": "QuorrixSlotSymbolValueStrategy",                  one of the symbols' SubStrategies
//                "MetaData": {"QuorrixSymbols": ["BALL", "BALLWILD"], "StripSymbolValues": ["0.5", "2", "MINOR"]}}
//
// For a ball that covers 2 x 2 places, the event "ScaleTo_2x2" is sent with the ball's reel and row, so that the
// machine can enlarge the ball. At the end of the feature, "ScaleTo_1x1" is sent for every symbol.
#include "slots/bonus/symbols/StickySymbolStrategies.h"
#include "slots/model/SymbolValueModels.h"

namespace ZodaDerira2::Strategies {

class QuorrixStickySymbolStrategy final : public StickySymbolBonusStrategy {
public:
    static void Describe(DescriptionOf<QuorrixStickySymbolStrategy>& type);
    QuorrixStickySymbolStrategy() { SymbolName = "BALL"; }
    void ShowBonusSymbol() override;
    void CleanUp() override;

private:
    // Returns the name of the ball's symbol, or an empty value if the ball doesn't stay.
    std::optional<std::string> NameOf(const ModelStrategies::QuorrixSymbolValues& ball) const;
    bool ShowBall(const ModelStrategies::QuorrixSymbolValues& ball);
    // Returns the name of the event, or an empty string if the size is invalid.
    std::string SendSizeEvent(const SlotSymbolStrategy& symbol, int32_t width, int32_t height) const;

    int32_t NumberOfRows = 3;
    bool ShowValues = true;
    std::string SymbolExpansionPrefix = "ScaleTo_", ActivationSoundName;
    float ActivationAudioVolume = 0.8f;
    Handle<Strategies::ReelSetStrategy> ReelSetStrategy;
};

// Shows the value of each ball on the ball itself. Balls on spinning reels show random values.
class QuorrixSlotSymbolValueStrategy final : public SlotSymbolValueStrategy {
public:
    static void Describe(DescriptionOf<QuorrixSlotSymbolValueStrategy>& type);
    void ShowSymbolOverlay(SlotSymbolStrategy& symbol) override;

    Words StripSymbolValues; // numbers are multiplied by the bet; other strings are shown unchanged

private:
    const ModelStrategies::QuorrixSymbolValues* FindValues(const SlotSymbolStrategy& symbol) const;
    std::string RandomStripValue() const;

    Words QuorrixSymbols;
    bool RemapSymbolPositionToDependent = false; // whether each place is a separate reel, with NumReels reels per row
    int32_t NumReels = 5;
};

} // namespace ZodaDerira2::Strategies
