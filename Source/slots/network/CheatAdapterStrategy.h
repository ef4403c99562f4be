#pragma once
// Fills the testers' cheat panel, if the program around the machine has one: with the cheats of the configuration, and
// with buttons that put together the outcome of the next spin.
//
//     "Cheats": {"Type": "CheatAdapterStrategy", "MetaData": {"CheatDefinitions": ["Big win,Win_500"]},
//                "Strategies": {"ReelSetStrategy": "Reels"}}
//     "call Cheats Init"
#include "slots/game/ICheatView.h"
#include "slots/reels/ReelSetStrategy.h"

namespace ZodaDerira2::Strategies {

class CheatAdapterStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<CheatAdapterStrategy>& type);
    void Destroyed() override;

private:
    void Init();
    // These choose what "CustomAppend" adds next.
    void CustomSymbolsCheat() { Choose("WantHaveSymbols", false); }
    void CustomSymbolsOnPaylineCheat();
    void CustomSymbolNameCheat();
    void CustomProgressiveSymbolCheat();

    void CustomAppendCheat();
    void CustomResetCheat();
    void AppendGameSpecificCheat(const std::string& text);
    void SendStringRequest(std::string text);

    int32_t ReelCount() const {
        return ReelSetStrategy ? static_cast<int32_t>(ReelSetStrategy->SlotReelStrategies.size()) : 0;
    }
    void Choose(std::string text, bool isSymbolName);
    void Show(const std::string& text) const;                      // shows the text in the panel, and stores it
    bool Label(const char* button, const std::string& text) const; // false if the panel has no such button

    Words CheatDefinitions;
    Handle<Strategies::ReelSetStrategy> ReelSetStrategy;
    Words SlotsSymbolsAvailable;

    Ref<ICheatView> _view;
    std::string _toAppend;
    bool _isSymbolName = false;
    int32_t _payline = -1, _progressiveSymbols = 0; // the tester's last choices
    size_t _symbol = 0;                             // the index of the next symbol to choose
};

} // namespace ZodaDerira2::Strategies
