#pragma once
// A slot machine with features that the two shipped machines lack: boosted bet tiers, chests that hide free spins, and
// jackpots. Its configuration and art are in the folder `fair`.
//
//     FairMachine fair;
//     fair.SetSpinReply(R"("TotalWin": 500, "PLW": [3, 500, 31])"); // the reply to all further spins
//     fair.Player().Tap(FairMachine::cSpin);
//
// The symbols 0 to 5 are cherry, lemon, plum, bell, clover and chest. The bets are 100, 200, 500, 1,000, 2,000 and
// 5,000 chips, and the bet tiers start at 100, 500, 1,000 and 5,000 chips.
#include "slots/SlotStage.h"

namespace ZodaDerira2::Testing {

class FairMachine final : public SlotStage {
public:
    static constexpr const char* cPlainReels =
        R"("ReelsBySymbolIndex": [[0, 1, 2], [1, 2, 3], [2, 3, 0], [3, 0, 1], [0, 1, 2]])";
    static constexpr const char *cSpin = "Panel/GameRoot/StrategyNode/SpinButton",
                                *cBet = "Panel/GameRoot/StrategyNode/Betsicle";

    // `prepare` can change the host's files and replies before the machine starts.
    explicit FairMachine(const std::function<void(SlotStage&)>& prepare = {});

    void SetSpinReply(const std::string& members, const std::string& reels = cPlainReels);
    SceneObject& Find(const std::string& path);  // returns an object in the machine's art
    std::string TextAt(const std::string& path); // the label's text; empty if the label is hidden or missing
    bool WaitForText(const std::string& path, const std::string& text); // returns false on timeout, after 30 seconds
    bool WaitForState(const std::string& state);                        // returns false on timeout, after 30 seconds
    std::string Bet();
    void Tap(const std::string& path);
};

} // namespace ZodaDerira2::Testing
