#pragma once
// A machine that has what the game's own two lack: bets in tiers with a boost, chests that hide free spins, and
// jackpots. It consists of a configuration and its art, in the folder `fair`, and of what all machines share.
//
//     FairMachine fair;
//     fair.Answer(R"({"TotalWin": 500, "PLW": [3, 500, 31]})");       // the answer to all spins from now on
//     fair.Player().Tap(FairMachine::cSpin);
//
// Its symbols are cherry, lemon, plum, bell, clover and chest, with numbers from 0. Bets are 100, 200, 500, 1,000,
// 2,000 and 5,000 chips, and tiers begin at 100, 500, 1,000 and 5,000.
#include "slots/SlotStage.h"

namespace ZodaDerira2::Testing {

class FairMachine final : public SlotStage {
public:
    static constexpr const char* cPlainReels =
        R"("ReelsBySymbolIndex": [[0, 1, 2], [1, 2, 3], [2, 3, 0], [3, 0, 1], [0, 1, 2]])";
    static constexpr const char *cSpin = "Panel/GameRoot/StrategyNode/SpinButton",
                                *cBet = "Panel/GameRoot/StrategyNode/Betsicle";

    // `prepare` may change what the host has before the machine begins.
    explicit FairMachine(const std::function<void(SlotStage&)>& prepare = {});

    void Answer(const std::string& members, const std::string& reels = cPlainReels); // sets the answer to spins
    SceneObject& Find(const std::string& path);                                      // searches the machine's art
    std::string TextAt(const std::string& path); // the label's text; empty if the label is hidden or missing
    bool Shows(const std::string& path, const std::string& text); // waits for the text
    bool Reaches(const std::string& state);                       // waits for the state
    std::string Bet();
    void Tap(const std::string& path);
};

} // namespace ZodaDerira2::Testing
