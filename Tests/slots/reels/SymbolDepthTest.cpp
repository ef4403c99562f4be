#include "engine/ui/Image.h"
#include "slots/reels/ReelMachine.h"

// When symbols overlap, their depths determine which one is on top.
namespace ZodaDerira2::Testing {
namespace {

std::string Depths(const ReelMachine& machine, size_t reel) {
    std::string depths;
    for (const auto& symbol : machine.Reels().SlotReelStrategies[reel]->SlotSymbolStrategies)
        depths += Format("{0} ", static_cast<int32_t>(symbol->LocalPosition().z));
    return depths;
}

void Spin(ReelMachine& machine, const char* reply, double seconds = 3) {
    machine.Play(0.3);
    machine.Host->Replies["test/spin"] = reply;
    machine.Send("OnSpin");
    machine.Play(seconds);
}

TEST(SymbolDepthTest, LowerSymbolsAreInFrontOfHigherOnes) {
    ReelMachine machine(R"({"Strategies": {
        "Stack": {"Type": "AdjustSlotSymbolDepthStrategy"},
        "Some": {"Type": "ZanbaraAdjustSlotSymbolDepthStrategy",
                 "MetaData": {"SymbolNames": ["A", "B"], "InitialZOffset": -5, "FinalDelay": 0.2, "FinalZOffset": -50}},
        "Spin0": {"Strategies": {"SubStrategies": "Stack"}}, "Spin1": {"Strategies": {"SubStrategies": "Some"}}}})");
    constexpr const char* cReply = R"({"ReelsBySymbolIndex": [[2, 1, 0], [0, 1, 0], [0, 0, 0]],
        "SpinResultPaddingBefore": [[0], [0], [0]], "SpinResultPaddingAfter": [[0], [0], [0]]})";
    Spin(machine, cReply, 0.5);
    EXPECT_EQ(Depths(machine, 0), "0 -1 -2 -3 -4 "); // the reel is still turning
    machine.Play(3);
    EXPECT_EQ(Depths(machine, 0), "0 -1 -2 -3 -4 ");
    EXPECT_EQ(Depths(machine, 1), "0 -51 -52 -53 -4 "); // the visible symbols have moved forward
    machine.Send("OnSpin");
    machine.Play(0.02);
    EXPECT_EQ(Depths(machine, 1), "0 -1 -2 -3 -4 ");
    machine.Play(3);
    machine.Api.DispatchEvent(CoreEvents::CHANGE_STAGE, Words{"Entry", "", "false"}); // "false" keeps the current art
    machine.Play(0.5);
    EXPECT_EQ(Depths(machine, 0), "0 -1 -2 -3 -4 ");
    EXPECT_EQ(Depths(machine, 1), "0 0 0 0 0 "); // the depths of this reel aren't set until the next spin
}

TEST(SymbolDepthTest, LargeSymbolsComeForwardUntilTheNextSpin) {
    ReelMachine machine(R"({"Strategies": {
        "Lion": {"Type": "OversizedSymbolStrategy", "MetaData": {"SymbolNames": ["B"]}},
        "Tower": {"Type": "TallSymbolReorderStrategy", "MetaData": {"SymbolNames": ["T"], "BundleName": "test",
                  "EffectPathName": "Border", "BottomBorderYOffset": -9}},
        "Symbols": {"MetaData": {"AdditionalSymbolNames": ["T_0", "T_1"]}},
        "Reels": {"Strategies": {"ReelLandingStrategies": ["Lion", "Tower"]}}}})");
    machine.Host->Templates.Add("test/Border", New<SceneObject>());
    machine.Host->Replies["test/state"] =
        R"({"SymbolsAtIndexPosition": ["A", "B", "T"], "ReelsBySymbolIndex": [[0, 0, 0], [0, 0, 0], [0, 0, 0]]})";
    Spin(machine, R"({"ReelsBySymbolIndex": [[0, 1, 0], [2, 2, 0], [0, 0, 0]]})");
    EXPECT_EQ(Depths(machine, 0), "0 0 -200 0 0 ");
    EXPECT_EQ(machine.Window(), "ABA T_0T_1A AAA");
    const SceneObject* lowest = machine.Reels().SlotReelStrategies[1]->GetSlotSymbol(1)->SlotSymbolObject.Get();
    const SceneObject* border = lowest->Find("BottomBorder");
    ASSERT_TRUE(border);
    EXPECT_TRUE(border->IsActive());
    EXPECT_EQ(border->Place.position.y, -9);
    machine.Send("OnSpin");
    machine.Play(0.02);
    EXPECT_EQ(Depths(machine, 0), "0 0 0 0 0 ");
    EXPECT_FALSE(lowest->Find("BottomBorder"));
    machine.Play(3);
    EXPECT_EQ(Depths(machine, 0), "0 0 -200 0 0 ");
    machine.View().RemoveStrategy("Lion"); // simulates a change of stage
    machine.Play(0.01);
    EXPECT_EQ(Depths(machine, 0), "0 0 0 0 0 ");
}

TEST(SymbolDepthTest, TheLowerOfTwoRaisedSymbolsIsOnTop) {
    ReelMachine machine(R"({"Strategies": {
        "Raise": {"Type": "AdjustSymbolsOrderInLayerStrategy", "MetaData": {"SymbolName": "B"},
                  "Strategies": {"ReelSetStrategy": "Reels"}},
        "Raise0": {"Type": "AdjustSymbolOrderInLayerReelSubStrategy", "Strategies": {"AdjustSymbolsOrderInLayerStrategy": "Raise"}},
        "Reel0": {"Strategies": {"SlotReelSubStrategies": "Raise0"}}},
        "States": {"Spin": {"EnterSequence": ["call Reels StartSpin", "wait Network Spin", "wait Reels StopSpin",
                                              "call Raise AdjustSymbolInReelSetOrderInLayer"]}}})");
    const auto orders = [&](size_t reel) {
        std::string orders;
        for (int32_t row = 0; row < 3; ++row) {
            const auto* symbol = machine.Reels().SlotReelStrategies[reel]->GetSlotSymbol(row);
            const SceneObject* look = symbol->SlotSymbolObject->Find(symbol->CurrentSymbolName);
            orders += Format("{0} ", look->Get<Image>()->_order);
        }
        return orders;
    };
    Spin(machine, R"({"ReelsBySymbolIndex": [[1, 0, 1], [0, 1, 0], [0, 0, 0]]})");
    EXPECT_EQ(orders(0), "5 0 10 "); // Raise and Raise0 both affect this reel, but its symbols are only raised once
    EXPECT_EQ(orders(1), "0 5 0 ");
    machine.Send("OnSpin");
    machine.Play(3);
    EXPECT_EQ(orders(0), "5 0 10 ");
    machine.View().RemoveStrategy("Raise"); // simulates a change of stage
    machine.Play(0.01);
    EXPECT_EQ(orders(0), "0 0 0 ");
}

} // namespace
} // namespace ZodaDerira2::Testing
