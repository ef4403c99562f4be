#include "engine/ui/Image.h"
#include "slots/SlotStage.h"
#include "slots/effects/AnticipationSparkleModule.h"

namespace ZodaDerira2::Testing {
namespace {

// Sparks run along the frame for two seconds, then its lines flash. Hiding the frame removes all of its effects.
TEST(LightFrameTest, AFrameHasSparksAndThenFlashes) {
    SlotStage stage(R"({"Stages": {"Entry": {"Strategies": {}, "States": {}}}})");
    stage.Add("Canvas").Add<Canvas>();
    SceneObject& frame = stage.Add("Frame", stage.world.Root().Children().back().Get());
    frame.Add<AnticipationSparkleModule>();
    const auto sparks = [&] {
        size_t count = 0;
        for (const Particles* particles : frame.GetAllBelow<Particles>()) count += particles->Living.size();
        return count;
    };
    const auto areLinesLit = [&] {
        return std::ranges::any_of(frame.GetAllBelow<Image>(), [](const Image* line) { return line->_color.a > 0; });
    };
    stage.Play(1);
    EXPECT_GT(sparks(), 30u);
    EXPECT_FALSE(areLinesLit());
    stage.Play(1.05);
    EXPECT_TRUE(areLinesLit());
    stage.Play(2);
    EXPECT_EQ(sparks(), 0u);
    EXPECT_FALSE(areLinesLit());
    frame.SetActive(false);
    stage.Frame();
    EXPECT_TRUE(frame.Children().empty());
}

} // namespace
} // namespace ZodaDerira2::Testing
