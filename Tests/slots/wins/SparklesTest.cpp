#include "engine/ui/Particles.h"
#include "runtime/text/Format.h"
#include "slots/reels/ReelMachine.h"
#include "slots/wins/BoxParticleEffect.h"

namespace ZodaDerira2::Testing {
namespace {

TEST(SparklesTest, SurroundTheirObjectWhileItIsActive) {
    SlotStage stage("{}");
    stage.Player().Play(0.1);
    for (const char* type : {"BoxSparkleModule", "SquareHighlightSparkleModule", "GridHighlightModule"}) {
        const auto framed =
            stage.ReadTemplate(R"({"name": "Framed", "components": [{"type": ")" + std::string(type) + R"("}]})")
                ->Instantiate(&stage.View().Owner());
        const auto flying = [&] {
            size_t count = 0;
            for (const Particles* sparks : framed->GetAllBelow<Particles>()) count += sparks->Living.size();
            return count;
        };
        stage.Player().Play(0.3);
        EXPECT_GT(flying(), 3u) << type;
        framed->SetActive(false);
        stage.Player().Play(0.1);
        EXPECT_TRUE(framed->Children().empty()) << type;
        framed->SetActive(true);
        // The other types may stop emitting sparks earlier.
        stage.Player().Play(std::string_view(type) == "BoxSparkleModule" ? 16 : 0.3);
        EXPECT_GT(flying(), 3u) << type;
    }
}

TEST(SparklesTest, MoveAroundHighlightedSymbols) {
    ReelMachine machine(R"({"Strategies": {
        "Sparks": {"Type": "BoxParticleEffect", "MetaData": {"BundleName": "test", "PathName": "Sparks/Plain",
                   "PathNameList": ["Sparks/Gold"], "SymbolNames": ["A"], "BoxWidth": 80, "BoxHeight": 60, "Offset": "0,0,-1"}},
        "Symbols": {"Strategies": {"CommonSubStrategies": "Sparks"}}}})");
    for (const char* name : {"Plain", "Gold", "Late"})
        machine.Host->Templates.Add(
            std::string("test/Sparks/") + name,
            machine.ReadTemplate(Format(R"({{"name": "{0}", "components": [{{"type": "BoxParticles"}}],
                                                            "children": [{{"name": "{0}"}}]}})",
                                        name)));
    machine.Play(0.3);
    auto& symbol = *machine.Reels().SlotReelStrategies[0]->GetSlotSymbol(0);
    const auto shown = [&] { return symbol.SlotSymbolObject->Find("BoxParticleEffect"); };
    symbol.ShowHighlight();
    ASSERT_TRUE(shown());
    EXPECT_TRUE(shown()->Find("Plain"));
    Vec2 min, max;
    for (int32_t i = 0; i < 130; ++i) {
        machine.Play(0.01);
        const Vec2 at = shown()->Place.position;
        min = {std::min(min.x, at.x), std::min(min.y, at.y)};
        max = {std::max(max.x, at.x), std::max(max.y, at.y)};
    }
    EXPECT_NEAR(max.x - min.x, 80, 0.1);
    EXPECT_NEAR(max.y - min.y, 60, 0.1);
    symbol.HideHighlight();
    machine.Play(0.05);
    EXPECT_FALSE(shown());
    auto& sparks = machine.Get<Strategies::BoxParticleEffect>("Sparks");
    sparks.SwapEffect({"Gold"});
    symbol.ShowHighlight();
    EXPECT_TRUE(shown()->Find("Gold"));
    symbol.HideHighlight();
    sparks.GetType().FindField("PathName")->Write(Place(sparks), std::string("Sparks/Late")); // as a script does
    sparks.FieldsChanged();
    machine.Play(0.05);
    symbol.ShowHighlight();
    ASSERT_TRUE(shown());
    EXPECT_TRUE(shown()->Find("Late"));
}

} // namespace
} // namespace ZodaDerira2::Testing
