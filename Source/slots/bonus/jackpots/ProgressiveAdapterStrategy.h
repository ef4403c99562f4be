#pragma once
// Brings jackpots that open from a bet on into a machine: the panel above the reels, a spin button of another look
// while the bet may win one, and the celebration of a win.
//
//     "Jackpots": {"Type": "ProgressiveAdapterStrategy",
//                  "Strategies": {"SpinButtonStrategy": "Button", "ProgressiveSpinButtonStates": ["GoldSpin"]}}
//     "wait Jackpots Init", "wait Jackpots LoadAssets"               before the first spin
//     "wait Jackpots ProcessSpinEnd"                                 after each one: shows and pays what it has won
#include "slots/bonus/jackpots/ProgressiveContainerControllerMulti.h"
#include "slots/controls/spin/SpinButtonStrategy.h"

namespace ZodaDerira2::Strategies {

class ProgressiveAdapterStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ProgressiveAdapterStrategy>& type);

    Routine Init();
    Routine LoadAssets();
    bool GetProgressiveActiveOnGame() const;
    bool ProgressiveIsQualified() const; // the current bet may win one
    Routine ProcessSpinEnd();
    Routine ShowProgressiveWinCelebration(); // of "ProgressiveWinAmount", which it takes
    Routine WaitForProgressiveComplete();

private:
    Routine CreateProgressiveContainer();
    Routine BeginProgressiveWinCelebration(int64_t winTotal, std::string path);
    void BuildSpinButtonStates();
    void UpdateSpinButtonStates();
    void Handle_CHANGE_WAGER_COMPLETE(const Value& data);

    Handle<Strategies::SpinButtonStrategy> SpinButtonStrategy;
    std::vector<Handle<SpinButtonState>> ProgressiveSpinButtonStates;

    bool _isEnabled = false, _isCelebrating = false;
    int64_t _currentFullWager = 0;
    Handle<ProgressiveContainerControllerMulti> _panel;
    Dictionary<std::string, Handle<SpinButtonState>> _jackpotStates, _plainStates;
    std::optional<bool> _showsJackpotStates;
};

} // namespace ZodaDerira2::Strategies
