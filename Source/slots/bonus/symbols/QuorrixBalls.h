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
// A ball that is larger than others sends "ScaleTo_2x2" with its reel and row, and "ScaleTo_1x1" when it is over: the
// machine says what follows.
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
    std::optional<std::string> NameOf(const ModelStrategies::QuorrixSymbolValues& ball) const; // none: it isn't held
    bool Show(const ModelStrategies::QuorrixSymbolValues& ball);
    std::string TellSize(const SlotSymbolStrategy& symbol, int32_t width, int32_t height) const; // gives the event

    int32_t NumberOfRows = 3;
    bool ShowValues = true;
    std::string SymbolExpansionPrefix = "ScaleTo_", ActivationSoundName;
    float ActivationAudioVolume = 0.8f;
    Handle<Strategies::ReelSetStrategy> ReelSetStrategy;
};

// Writes on each ball what it is worth. Those that pass by show a value that might come.
class QuorrixSlotSymbolValueStrategy final : public SlotSymbolValueStrategy {
public:
    static void Describe(DescriptionOf<QuorrixSlotSymbolValueStrategy>& type);
    void ShowSymbolOverlay(SlotSymbolStrategy& symbol) override;

    Words StripSymbolValues; // a number counts by the bet; anything else is shown as it stands

private:
    const ModelStrategies::QuorrixSymbolValues* Find(const SlotSymbolStrategy& symbol) const;
    std::string DrawValue() const;

    Words QuorrixSymbols;
    bool RemapSymbolPositionToDependent = false; // each place spins on its own: a row of NumReels after the other
    int32_t NumReels = 5;
};

} // namespace ZodaDerira2::Strategies
