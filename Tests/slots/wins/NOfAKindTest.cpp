#include "slots/wins/NOfAKindStrategy.h"

#include "slots/reels/ReelMachine.h"

namespace ZodaDerira2::Testing {
namespace {

// The machine has three reels, and the bet is 50. Spins that win less than five times the bet aren't celebrated.
TEST(NOfAKindTest, FullPaylinesAreCelebrated) {
    struct Case {
        const char* wins;
        const char* lit; // reel and row of each symbol that has the effect
    };
    static constexpr Case cCases[] = {
        {"[0, 250, 7]", "00 10 20 "}, {"[0, 250, 7, 1, 9, 7]", "00 10 20 "},
        {"[0, 249, 7]", ""},          {"[0, 250, 3]", ""},
        {"[1, 250, 7]", ""},          {"[8, 250, 7]", ""},
    };
    for (const Case& c : cCases) {
        ReelMachine machine(R"({"MetaData": {"Paylines": {"Paylines": ["0,0,0", "1,1,1"]}}, "Strategies": {
            "Three": {"Type": "NOfAKindStrategy", "Strategies": {"SlotReelStrategies": ["Reel0", "Reel1", "Reel2"]},
                      "MetaData": {"PaylineMaskTemplate": 7, "SymbolNames": ["E"], "CelebrationEffectDuration": 0.5,
                                   "SymbolEffectDuration": 0.5, "CelebrationSoundNames": "Hooray"}}},
            "States": {"Begin": {"EnterSequence": ["wait Reels Init", "call Three Init"]},
                       "Spin": {"EnterSequence": ["call Reels StartSpin", "wait Network Spin", "wait Reels StopSpin",
                                                  "wait Three Play"]}}})");
        machine.Host->Templates.Add("_tolvanex/_games/commonzanbara/FX/FiveOfAKindEffect",
                                    machine.ReadTemplate(R"({"name": "Fireworks"})"));
        machine.Play(0.3);
        const auto lit = [&] {
            std::string places;
            for (const auto& reel : machine.Reels().SlotReelStrategies)
                for (const auto* symbol : reel->VisibleSymbols())
                    if (symbol->SlotSymbolObject->Find("FiveOfAKind")->IsActive())
                        places += std::to_string(symbol->ReelIndex) + std::to_string(symbol->RowIndex) + " ";
            return places;
        };
        for (const auto& reel : machine.Reels().SlotReelStrategies)
            for (const auto& symbol : reel->SlotSymbolStrategies) {
                const auto effect = New<SceneObject>();
                effect->Name = "FiveOfAKind";
                effect->SetActive(false);
                effect->SetParent(symbol->SlotSymbolObject.Get());
            }
        machine.Host->Replies["test/spin"] =
            R"({"ReelsBySymbolIndex": [[4, 0, 0], [4, 0, 0], [4, 0, 0]], "PLW": )" + std::string(c.wins) + "}";
        machine.Send("OnSpin");
        std::string seen;
        for (int32_t i = 0; i < 50 && seen.empty(); ++i) {
            machine.Play(0.1);
            seen = lit();
        }
        EXPECT_EQ(seen, c.lit) << c.wins;
        machine.Send("OnSkip");
        EXPECT_EQ(lit(), "");

        machine.Call("Three Reset");
        for (int32_t i = 0; i < 2; ++i) machine.Call("Three Play", 0.1);
        machine.TakeEvents();
        machine.Api.DispatchEvent(CoreEvents::UNLOAD_VIEW_ASSETS, false);
        EXPECT_EQ(machine.TakeEvents(), *c.lit ? "soundHooray sound " : "") << "the music continues in the next stage";
        machine.Play(0.1);
        EXPECT_FALSE(machine.View().Owner().Find("Fireworks"));
    }
}

} // namespace
} // namespace ZodaDerira2::Testing
