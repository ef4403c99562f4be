#pragma once
// Balls that stay while the reels spin again: each is worth chips or a jackpot, and may cover several places.
//
//     "Balls": {"Type": "QuorrixStickySymbolStrategy", "Strategies": {"OverlayController": "Over", "ReelSetStrategy": "Reels"},
//               "MetaData": {"SymbolName": "BALL", "NumberOfReels": 5, "ActiveState": "Win", "IdleState": "Held"}}
//     "call Balls ShowBonusSymbol", …, "call Balls CleanUp"
//
//     "Values": {"Type": "QuorrixSlotSymbolValueStrategy",                  one of the symbols' SubStrategies
//                "MetaData": {"QuorrixSymbols": ["BALL", "BALLWILD"], "StripSymbolValues": ["0.5", "2", "MINOR"]}}
//
// For a ball that covers 2 x 2 places, sends "ScaleTo_2x2" with its reel and row, so that the machine can enlarge it.
// When the feature is over, sends "ScaleTo_1x1" for every symbol.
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
    // The name of the ball's symbol; empty if the ball doesn't stay.
    std::optional<std::string> NameOf(const ModelStrategies::QuorrixSymbolValues& ball) const;
    bool Show(const ModelStrategies::QuorrixSymbolValues& ball);
    std::string TellSize(const SlotSymbolStrategy& symbol, int32_t width, int32_t height) const; // returns the event

    int32_t NumberOfRows = 3;
    bool ShowValues = true;
    std::string SymbolExpansionPrefix = "ScaleTo_", ActivationSoundName;
    float ActivationAudioVolume = 0.8f;
    Handle<Strategies::ReelSetStrategy> ReelSetStrategy;
};

// Writes on each ball what it is worth. Balls that pass by show a random value.
class QuorrixSlotSymbolValueStrategy final : public SlotSymbolValueStrategy {
public:
    static void Describe(DescriptionOf<QuorrixSlotSymbolValueStrategy>& type);
    void ShowSymbolOverlay(SlotSymbolStrategy& symbol) override;

    Words StripSymbolValues; // a number is multiplied by the bet; anything else is shown as it is

private:
    const ModelStrategies::QuorrixSymbolValues* Find(const SlotSymbolStrategy& symbol) const;
    std::string DrawValue() const;

    Words QuorrixSymbols;
    bool RemapSymbolPositionToDependent = false; // each place is a reel of its own; NumReels of them form a row
    int32_t NumReels = 5;
};

} // namespace ZodaDerira2::Strategies
