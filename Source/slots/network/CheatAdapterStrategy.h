#pragma once
// Offers testers cheats, if the program around the machine has a panel for them: those of the configuration, and
// buttons that put together what the next spin will bring.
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
    void Show(const std::string& text) const;                      // in the panel, and remembers it
    bool Label(const char* button, const std::string& text) const; // false if the panel has no such button

    Words CheatDefinitions;
    Handle<Strategies::ReelSetStrategy> ReelSetStrategy;
    Words SlotsSymbolsAvailable;

    Ref<ICheatView> _view;
    std::string _toAppend;
    bool _isSymbolName = false;
    int32_t _payline = -1, _progressiveSymbols = 0; // chosen last
    size_t _symbol = 0;                             // the next one
};

} // namespace ZodaDerira2::Strategies
