#include "slots/wins/BrisvaneDiamonds.h"

#include "engine/animation/Animator.h"
#include "slots/reels/ReelMachine.h"

namespace ZodaDerira2::Testing {
namespace {

constexpr const char* cDiamonds = R"("BrisvanePlusOneSymbol": "A", "BrisvanePlusTwoSymbol": "B",
                                     "BrisvanePlusThreeSymbol": "C", "FinalReelSlotIndex": 2)";

// Returns an object whose animator has a state for each message.
Ref<SceneObject> MakeMessages() {
    const auto messages = New<SceneObject>();
    messages->Add<TagComponent>().Tag = "Messages";
    const auto controller = New<AnimatorController>();
    controller->States.push_back({"Rest"});
    for (const char* name : {"SmokingHot", "OnFire", "YouGotIt", "Return"}) {
        controller->Transitions.push_back({"", name, {{controller->Parameters.size()}}});
        controller->Parameters.push_back({name, AnimatorParameterType::Trigger});
        controller->States.push_back({name});
    }
    messages->Add<Animator>().SetController(controller);
    return messages;
}

struct StateLog final : Object {
    void Add(Ref<Animator> animator) { (seen += animator->State()) += ' '; }
    std::string seen;
};

TEST(BrisvaneDiamondsTest, MessagesDependOnTheDiamondCount) {
    struct Case {
        const char* reels; // A, B and C count as one, two and three diamonds
        const char* messages;
        float stoppedAfter = 0; // seconds until the player stops the reels; 0 if never
    };
    static constexpr Case cCases[] = {
        {"[[1, 3, 3], [2, 3, 3], [0, 3, 3]]", "SmokingHot Return "},
        {"[[3, 2, 3], [3, 2, 3], [3, 2, 3]]", "SmokingHot YouGotIt "},
        {"[[3, 2, 2], [3, 2, 3], [3, 3, 3]]", "SmokingHot OnFire YouGotIt "},
        {"[[3, 3, 3], [3, 3, 3], [2, 2, 2]]", "YouGotIt "},
        {"[[1, 3, 3], [3, 3, 3], [0, 3, 3]]", ""},
        {"[[1, 3, 3], [2, 3, 3], [0, 3, 3]]", "", 0.5f},
        {"[[3, 3, 3], [2, 2, 2], [3, 3, 3]]", "YouGotIt ", 0.5f},
        {"[[3, 3, 3], [2, 2, 2], [3, 3, 3]]", "YouGotIt ", 0.1f}, // the player stops the reels before they turn
    };
    const std::string counts = std::string(R"({"Type": "BrisvaneDiamondsReelSubStrategy",
                                               "Tags": {"Animator": "Messages"}, "MetaData": {)") +
                               cDiamonds + "}}";
    for (const Case& c : cCases) {
        std::string changes = R"({"Strategies": {)";
        if (c.stoppedAfter > 0) // lets the last reel land first
            changes += R"("Quick": {"Type": "ReelSpinConfiguration", "MetaData": {
                              "BeginningSpinTime": 0.2, "MiddleSpinTime": 0.05, "EndingDelayTime": 0.05}},
                          "Spin2": {"Strategies": {"ConfigurationData": "Quick"}}, )";
        for (const std::string reel : {"0", "1", "2"})
            changes += "\"Count" + reel + "\": " + counts + ", \"Reel" + reel +
                       R"(": {"Strategies": {"SlotReelSubStrategies": "Count)" + reel + "\"}}" +
                       (reel == "2" ? "}}" : ", ");
        ReelMachine machine(changes);
        MakeMessages()->SetParent(machine.Host->Templates.At("_common/zodaderira2/Prefabs/GameRoot").Get());
        machine.Play(0.3);
        const auto log = New<StateLog>();
        machine.Game().Tags.Get("Messages")->Get<Animator>()->StateEntered.Add({log.Get(), &StateLog::Add});
        machine.Host->Replies["test/spin"] = R"({"ReelsBySymbolIndex": )" + std::string(c.reels) + "}";
        machine.Send("OnSpin");
        machine.Play(c.stoppedAfter);
        if (c.stoppedAfter > 0) machine.Reels().ForceSlamStop();
        machine.Play(5);
        EXPECT_EQ(log->seen, c.messages) << c.reels;
    }
}

TEST(BrisvaneDiamondsTest, DiamondsDelayTheLastReel) {
    ReelMachine machine(std::string(R"({"Strategies": {"Hope": {"Type": "BrisvaneDiamondsReelSetAnticipationStrategy",
                                                                "MetaData": {)") +
                        cDiamonds + "}}}}");
    machine.Host->Replies["test/state"] = R"({"SymbolsAtIndexPosition": ["A", "B", "C", "D"], "ValidPaylineWagers": [1],
                                              "ReelsBySymbolIndex": [[0, 3, 3], [3, 3, 1], [3, 3, 3]]})";
    machine.Play(0.3);
    auto& hope = machine.Get<Strategies::BrisvaneDiamondsReelSetAnticipationStrategy>("Hope");
    EXPECT_EQ(hope.GetNextStopDelayTime(0.25f, machine.Reels(), 0), 0.25f);
    EXPECT_EQ(hope.GetNextStopDelayTime(0.25f, machine.Reels(), 1), 2.25f);
}

} // namespace
} // namespace ZodaDerira2::Testing
