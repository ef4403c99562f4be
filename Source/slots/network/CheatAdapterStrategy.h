#pragma once
// Adds cheats to the host's cheat panel for testers, if there is one: the cheats of the configuration, and buttons that
// compose the outcome of the next spin.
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
    // The following four functions select the text that "CustomAppend" appends.
    void CustomSymbolsCheat() { SetTextToAppend("WantHaveSymbols", false); }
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
    void SetTextToAppend(std::string text, bool isSymbolName);
    void SetCheatText(const std::string& text) const; // shows the text in the panel, and stores it
    bool SetButtonLabel(const char* button, const std::string& text) const; // false if the panel has no such button

    Words CheatDefinitions;
    Handle<Strategies::ReelSetStrategy> ReelSetStrategy;
    Words SlotsSymbolsAvailable;

    Ref<ICheatView> _view;
    std::string _toAppend;
    bool _isSymbolName = false;
    int32_t _payline = -1, _progressiveSymbols = 0; // last selected payline and symbol count
    size_t _nextSymbol = 0;                         // index into SlotsSymbolsAvailable
};

} // namespace ZodaDerira2::Strategies
