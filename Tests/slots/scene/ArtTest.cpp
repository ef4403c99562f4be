#include "engine/ui/Image.h"
#include "slots/reels/ReelMachine.h"
#include "slots/scene/SpriteFades.h"
#include "slots/scene/TaggedObjects.h"

#include <cmath>

namespace ZodaDerira2::Testing {
namespace {

struct ArtTest : testing::Test {
    SlotStage stage{R"({"Stages": {"Entry": {"States": {"InitState": {}}}}})"};
    SceneObject& AddTaggedObject(const char* tag) {
        stage.Play(0.1);
        SceneObject& object = stage.Add(tag, &stage.Api.Owner());
        EXPECT_TRUE(AddTag(object, tag));
        return object;
    }
};

TEST_F(ArtTest, ObjectsAreFoundByTheirTags) {
    SlotGame& game = stage.Game();
    SceneObject &coin = AddTaggedObject("Coin"), &box = AddTaggedObject("Box");
    EXPECT_FALSE(AddTag(coin, "Other"));
    box.Place.position = {100, 0};
    SceneObject* copy = CloneWithTag(game, "Coin", "Copy");
    EXPECT_EQ(game.Tags.Get("Copy"), copy);
    EXPECT_EQ(game.Tags.Get("Coin"), &coin);
    EXPECT_EQ(SetParentByTag(game, "Copy", "Box"), copy);
    EXPECT_NEAR(copy->Place.position.x, -100, 0.01f);
    EXPECT_FALSE(SetActiveByTag(game, "Nobody", true));
    stage.world.DestroyNow(*coin.Get<TagComponent>());
    EXPECT_FALSE(game.Tags.Get("Coin"));
    coin.Add<TagComponent>().Tag = "Late";
    InitializeArt(coin);
    EXPECT_EQ(game.Tags.Get("Late"), &coin);

    bool isDone = false;
    stage.Api.StartRoutine(DestroyAfter(copy, 0.2f, [&] { isDone = true; }));
    stage.Play(0.15);
    EXPECT_TRUE(game.Tags.Get("Copy"));
    stage.Play(0.1);
    EXPECT_FALSE(game.Tags.Get("Copy"));
    EXPECT_TRUE(isDone);
}

// A symbol shows one of its looks and hides the others. Components of hidden looks must find their symbol, too.
TEST(SymbolArtTest, HiddenLooksFindTheirSymbol) {
    ReelMachine machine;
    SceneObject& root = *machine.Host->Templates.At("_common/zodaderira2/Prefabs/GameRoot");
    root.Find("Art/Looks/E")->Add<TagComponent>().Tag = "Crown";
    machine.Play(0.3);
    // Tags.Get() returns the newest object with the tag: the look in the last cell. This cell may show E by chance, so
    // the test makes it show A.
    machine.Reels().SlotReelStrategies.back()->SlotSymbolStrategies.back()->DisplaySymbol("A", -1, -1, false);
    const SceneObject* crown = machine.Game().Tags.Get("Crown");
    ASSERT_TRUE(crown);
    EXPECT_FALSE(crown->IsActive());
    const auto* place = crown->GetAbove<Strategies::SymbolOfArt>();
    ASSERT_TRUE(place && place->Symbol);
    EXPECT_EQ(place->Symbol->SymbolDictionary.At("E").Get(), crown);
}

TEST_F(ArtTest, FadesInSteps) {
    auto& lamp = AddTaggedObject("Lamp").Add<Image>();
    const auto seen = [&](int32_t target, int32_t steps, Steps time, double seconds) {
        std::string alphas;
        const RoutineId id = stage.Api.StartRoutine(FadeInSteps(lamp, target, 0.5f, steps, time));
        for (double now = 0; now < seconds && stage.world.Routines.IsRunning(id); now += 0.01) {
            const std::string alpha = std::to_string(static_cast<int32_t>(std::lround(lamp._color.a * 255))) + " ";
            if (!alphas.ends_with(alpha)) alphas += alpha;
            stage.Frame();
        }
        return alphas;
    };
    EXPECT_EQ(seen(0, 5, Steps::OfGameTime, 2), "255 204 153 102 51 0 ");
    EXPECT_EQ(seen(255, 1000, Steps::OfGameTime, 0.1).substr(0, 6), "0 1 2 "); // there are more steps than alpha values
    stage.world.GameTime.TimeScale = 0;
    lamp._color.a = 1;
    EXPECT_EQ(seen(0, 5, Steps::OfGameTime, 1), "255 ");
    EXPECT_EQ(lamp._color.a, 0);
}

} // namespace
} // namespace ZodaDerira2::Testing
