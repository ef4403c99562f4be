#pragma once
// A slot machine of three reels for tests: a window of three rows, and a symbol above and below it.
//
//     ReelMachine machine;
//     machine.Host->Replies["spin"] = R"({"ReelsBySymbolIndex": [[0, 1, 2], [3, 0, 1], [2, 2, 2]]})";
//     machine.Send("OnSpin");
//     machine.Play(2);
//     EXPECT_EQ(machine.Window(), "ABC DAB CCC");
//
// Its symbols are called A, B, C, D and E, and all reels have them in this order. `changes` are merged into the
// configuration of its stage. `reels` is the number of reels.
#include "slots/SlotStage.h"
#include "slots/reels/ReelSetStrategy.h"

namespace ZodaDerira2::Testing {

class ReelMachine : public SlotStage {
public:
    explicit ReelMachine(const std::string& changes = "{}", int32_t reels = 3);

    Strategies::ReelSetStrategy& Reels() const { return Get<Strategies::ReelSetStrategy>("Reels"); }
    void Send(const std::string& transition) { Api.DispatchEvent(CoreEvents::CHANGE_STATE, transition); }
    std::string Window() const;                                     // the reels from top to bottom
    std::string TakeEvents() { return std::exchange(_events, {}); } // "start0 land02 …": see the .cpp file

private:
    std::string _events;
};

} // namespace ZodaDerira2::Testing
