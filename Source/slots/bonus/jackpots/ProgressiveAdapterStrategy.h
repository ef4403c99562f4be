#pragma once
// Adds jackpots that require a minimum bet to a slot machine: a panel above the reels, a different spin button while
// the bet can win a jackpot, jackpot markers on symbols (ProgressiveOverlay.h), and celebrations of wins.
//
//     "Jackpots": {"Type": "ProgressiveAdapterStrategy",
//                  "Strategies": {"SpinButtonStrategy": "Button", "ProgressiveSpinButtonStates": ["GoldSpin"]}}
//     "wait Jackpots Init", "wait Jackpots LoadAssets"               before the first spin
//     "wait Jackpots ProcessSpinEnd"                                 after each spin: shows and pays a jackpot win
#include "slots/bonus/jackpots/AProgressiveAdapterStrategy.h"
#include "slots/bonus/jackpots/ProgressiveContainerControllerMulti.h"
#include "slots/controls/spin/SpinButtonStrategy.h"

namespace ZodaDerira2::Strategies {

class ProgressiveAdapterStrategy final : public AProgressiveAdapterStrategy {
public:
    static void Describe(DescriptionOf<ProgressiveAdapterStrategy>& type);
    void Destroyed() override;

    Routine Init() override;
    Routine LoadAssets() override;
    Routine CreateProgressiveContainer() override;
    Routine ProcessSpinEnd() override;
    Routine ShowProgressiveWinCelebration(); // shows and pays "ProgressiveWinAmount", and clears it
    Routine WaitForProgressiveComplete() override;

    bool GetProgressiveActiveOnGame() const override;
    bool ProgressiveIsQualified() const override;
    bool ShouldShowSymbolAtIndex(int32_t reel, int32_t row) override;
    Routine CreateSymbol(SceneObject& symbol, Ref<SceneObject>& marker) override;
    void ShowSymbolEffect(const SceneObject& marker, int32_t reel) override;

private:
    Routine BeginProgressiveWinCelebration(int64_t winTotal, std::string path);
    void BuildSpinButtonStates();
    void UpdateSpinButtonStates();
    void Handle_CHANGE_WAGER_COMPLETE(const Value& data);

    Handle<Strategies::SpinButtonStrategy> SpinButtonStrategy;
    std::vector<Handle<SpinButtonState>> ProgressiveSpinButtonStates;
    Handle<ReelSpinConfiguration> ReelSpinConfigurationData; // its SymbolPositionDelta replaces SymbolHeight if not 0

    int32_t ReelSpinProgressiveSymbolOdds = 25; // on spinning reels, one in 24 symbols (not 25) has a marker
    int32_t SymbolHeight = 300;
    Vec3 SymbolScale{1, 1, 1};
    float ProgressiveSymbolZDepth = -10;
    int32_t ProgressiveSymbolLayerIndex = 0;
    bool UsingSortingGroup = false; // draws markers in SortingLayer, regardless of their depth
    std::string SortingLayer = "Default";
    int32_t SortingOrder = 0;

    bool _isEnabled = false, _isCelebrating = false;
    int64_t _currentFullWager = 0;
    Handle<ProgressiveContainerControllerMulti> _panel;
    Dictionary<std::string, Handle<SpinButtonState>> _jackpotStates, _plainStates;
    std::optional<bool> _showsJackpotStates;
};

} // namespace ZodaDerira2::Strategies
