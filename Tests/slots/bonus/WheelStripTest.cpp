#include "slots/bonus/picks/WheelStripStrategy.h"
#include "slots/scripts/ScriptStage.h"

namespace ZodaDerira2::Testing {
namespace {

// A wheel with ten prizes and five visible cards. The prize on the second card wins.
constexpr const char* cScript = R"(
function Begin()
  for i = 0, 9 do Wheel.StripData:Add("Prize" .. i) end
  Wheel.OnCardDisplayedCallback = function(owner, before, card) owner.last, owner.before = card.StripIndex, before end
  Wheel:Setup(Me, Window, 100, 40, 5, 1, "Looks", true)
  for i = 0, 4 do Wheel:DisplayCardWithId(i, i, true) end
end
Me = {}
function Idle() Wheel:StartIdleSpin(-220) Wait(1) Wheel:StopIdleSpin() Wait(0.1) end
function Spin() -- the second StartSpin is ignored
  Wheel:StartIdleSpin(-220)
  for _ = 1, 2 do DontYieldIEnum(Wheel:StartSpin(-300, 0.5, -1000, 4)) end
end
function SpinLater() return Wheel:StartSpin(-300, 0.5, -1000, 4) end
function StopAtSeven() YieldIEnum(Wheel:StopAtIndex(7, 1, 0, 5, 1, 0)) end
function StopBackAtSeven() YieldIEnum(Wheel:StopAtIndex(7, 1, 1, 5, 1, 10)) end
function Last() return Me.last .. " after " .. Me.before.name end
function Won() return Wheel.Cards[Wheel.CardAtWinLocationIndex].StripIndex end
)";

TEST(WheelStripTest, StopsAtTheIndexThatAScriptChooses) {
    ScriptStage stage(cScript, R"(, "Strategies": {"Wheel": {"Type": "WheelStripStrategy"}})", "", [](SlotStage& s) {
        std::string looks;
        for (int32_t i = 0; i < 9; ++i)
            looks += Format(R"({0}{{"name": "Prize{1}"}})", i ? "," : "", i); // the last prize has no template
        s.ReadTemplate(R"({"name": "Art", "children": [{"name": "Window"},
            {"name": "Looks", "components": [{"type": "TagComponent", "Tag": "Looks"}], "children": [)" +
                       looks + "]}]}")
            ->Instantiate(s.Host->Templates.At("_common/zodaderira2/Prefabs/GameRoot").Get());
    });
    SceneObject& window = *stage.View().Owner().Find("Art/Window");
    const auto shown = [&] { // returns the offset of the first card, and the prizes from left to right
        std::vector<std::pair<float, std::string>> cards;
        for (const auto& card : window.Children()) {
            const bool isEmpty = card->Children().empty() || !card->Children()[0]->IsActive();
            cards.emplace_back(card->Place.position.x, isEmpty ? "-" : card->Children()[0]->Name.substr(5));
        }
        std::ranges::sort(cards);
        std::string all = Format("{0:0}:", cards[0].first);
        for (const auto& card : cards) all += " " + card.second;
        return all;
    };
    stage.Script()->SetGlobal("Window", RefTo(&window));
    stage.Run("Begin");
    EXPECT_EQ(shown(), "0: 0 1 2 3 4");
    stage.Run("StopAtSeven");
    EXPECT_EQ(shown(), "0: 6 7 8 - 0");
    stage.Run("StopBackAtSeven");
    EXPECT_EQ(shown(), "10: 6 7 8 - 0");
    EXPECT_EQ(stage.Ask("Won"), "7");
    EXPECT_EQ(stage.Ask("Last"), "6 after Prize1");

    stage.Run("Idle");
    EXPECT_TRUE(shown().ends_with("8 - 0 1 2")) << shown();
    stage.Run("Spin");
    stage.Play(2);
    EXPECT_NEAR(stage.Run("StopAtSeven"), 1, 0.1);
    EXPECT_EQ(shown(), "0: 6 7 8 - 0");

    // If the routine is stopped while the strip accelerates, the strip stops.
    const RoutineId spin = stage.Api.StartRoutine(stage.Script()->Call("SpinLater").As<Ref<PendingRoutine>>()->Take());
    stage.Play(0.2);
    stage.world.Routines.Stop(spin);
    EXPECT_NEAR(stage.Run("StopAtSeven"), 1, 0.1);
    EXPECT_EQ(stage.Take(), "");
}

} // namespace
} // namespace ZodaDerira2::Testing
