#pragma once
// A slot machine for tests. Each reel has three visible symbols, and one more symbol above and below them.
//
//     ReelMachine machine;
//     machine.Host->Replies["spin"] = R"({"ReelsBySymbolIndex": [[0, 1, 2], [3, 0, 1], [2, 2, 2]]})";
//     machine.Send("OnSpin");
//     machine.Play(2);
//     EXPECT_EQ(machine.Window(), "ABC DAB CCC");
//
// The symbols are named A to E, and every reel strip has them in this order. `changes` is merged into the stage's
// configuration. `reels` is the number of reels.
#include "slots/SlotStage.h"
#include "slots/reels/ReelSetStrategy.h"

namespace ZodaDerira2::Testing {

class ReelMachine : public SlotStage {
public:
    explicit ReelMachine(const std::string& changes = "{}", int32_t reels = 3);

    Strategies::ReelSetStrategy& Reels() const { return Get<Strategies::ReelSetStrategy>("Reels"); }
    void Send(const std::string& transition) { Api.DispatchEvent(CoreEvents::CHANGE_STATE, transition); }
    std::string Window() const; // the visible symbols of each reel, from top to bottom
    // Returns the events since the last call, such as "start0 land02 ". The constructor defines their names.
    std::string TakeEvents() { return std::exchange(_events, {}); }

private:
    std::string _events;
};

} // namespace ZodaDerira2::Testing
