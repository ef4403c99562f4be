#include "engine/device/Files.h"
#include "runtime/io/Files.h"
#include "slots/FaultLog.h"
#include "slots/SlotStage.h"

namespace ZodaDerira2::Testing {
namespace {

std::string Read(const std::string& file) { return ReadTextFile(InProject("Tests/slots/scripts/course/" + file)); }

// A machine whose whole course is written in Lua: spin, pick, celebrate, back.
TEST(CourseTest, AScriptLeadsThePlayerThroughAMachine) {
    const FaultLog faults;
    SlotStage stage(Read("machine.json"), [](SlotStage& s) {
        s.Host->Files.Add("test/course.lua", Read("course.lua"));
        s.Host->Files.Add("_common/zodaderira2/config/reels5x3.json",
                          ReadTextFile(InProject("Data/Bundles/_zidor/_common/zodaderira2/config/reels5x3.json")));
        s.Host->Templates.Add(
            "test/Prefabs/Machine",
            RefTo(const_cast<SceneObject*>(&s.Screens.Get("Bundles/_zidor/_games/brisvanechips/Prefabs/Machine"))));
        s.Host->Templates.Add("test/Chest", s.Read(R"({"name": "Chest", "place": {"size": [190, 190]},
            "components": [{"type": "BaseButton"}, {"type": "Image", "_picture": "quests/chest_big"}],
            "children": [{"name": "Prize", "components": [{"type": "Label", "_size": 56, "_style": {"outline": 5}}]}]})"));
        const std::string reels = R"("ReelsBySymbolIndex": [[0, 1, 2], [0, 1, 2], [0, 1, 2], [0, 1, 2], [0, 1, 2]])";
        s.Host->Replies.Add("state", R"({"CostDescription": {"CostToPlay": 100}, "ValidPaylineWagers": [1, 2, 5],
            "SymbolsAtIndexPosition": ["cherry", "lemon", "plum"], )" +
                                         reels + "}");
        s.Host->Replies.Add("spin", R"({"TotalWin": 100, )" + reels + "}");
    });
    const auto playUntil = [&](const std::string& state) {
        for (int32_t i = 0; i < 1000 && stage.Game().CurrentState != state; ++i) stage.Player().Play(0.01);
        return stage.Game().CurrentState;
    };
    for (const auto& [chest, won] : {std::pair("Chest1", 500), {"Chest3", 600}}) {
        ASSERT_EQ(playUntil("Rest"), "Rest");
        stage.Player().Tap("Panel/GameRoot/StrategyNode/SpinButton");
        ASSERT_EQ(playUntil("Pick"), "Pick");
        stage.Player().Play(0.2);
        stage.Player().Tap(std::string("Panel/GameRoot/") + chest);
        ASSERT_EQ(playUntil("Rest"), "Rest");
        EXPECT_EQ(stage.Host->Claimed, won);
        stage.Play(0.1);
        EXPECT_FALSE(stage.View().Owner().Find("Chest2"));
    }
    EXPECT_EQ(faults.All(), "");
}

} // namespace
} // namespace ZodaDerira2::Testing
