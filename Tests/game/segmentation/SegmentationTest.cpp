#include "game/MetaWorld.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/segmentation/SegmentationManager.h"
#include "game/segmentation/SegmentationWalk.h"
#include "game/zidor/GameContent.h"

namespace Brackwen::Sim::MetaTest {
namespace {

constexpr std::string_view cContent = R"j({
    "segmentation_fields": {"level": {"type": "Number", "field_path": "Sim.Player.Level"},
                            "group": {"type": "Mod", "field_path": "Sim.Player.QzID"}},
    "segmentation_tactics": {"always": {"type": "Contextual", "expression": true},
                             "turns": {"type": "RotationSchedule", "expression": true, "loop": true}},
    "segmentation_offers": {
        "low": {"type": "ScriptValueInt", "script_value_name": "points", "int_value": 1},
        "high": {"type": "ScriptValueInt", "script_value_name": "points", "int_value": 5},
        "red": {"type": "ScriptValueString", "script_value_name": "color", "string_value": "red"},
        "blue": {"type": "ScriptValueString", "script_value_name": "color", "string_value": "blue"},
        "deal": {"type": "TacticalOffer", "script_value_name": "deal", "tactical_offer": "tactical_offers.ladder"}}
})j";

// Up to level 5, players whose id ends in 7, 8 or 9 get an offer. From level 6, all players get a value for `points`.
// The value of `color` changes every hour.
constexpr std::string_view cTrees = R"j({"first": {
    "tactics": [{"type": "turns", "enabled": true, "group": "color", "fields": {
        "start_datetime": 1614816000000, "end_datetime": 1646352000000,
        "interval": {"interval_value": "1h", "offer0": "red", "offer1": "gone", "offer2": "blue"}}}],
    "segmentation": {"type": "level", "children": [
        {"value": {"lte": "5"}, "segmentation": {"type": "group", "fields": {"mod": 10}, "children": [
            {"value": {"lte": "6"}},
            {"value": {"lte": "Infinity"}, "tactics": [
                {"type": "always", "enabled": true, "group": "offer", "fields": {"end_datetime": 1646352000000, "offers": "deal"}}]}]}},
        {"value": {"lte": "Infinity"}, "tactics": [
            {"type": "always", "enabled": true, "group": "points", "priority": 1,
             "fields": {"end_datetime": 1646352000000, "offers": ["low"]}},
            {"type": "always", "enabled": true, "group": "points", "priority": 2,
             "fields": {"end_datetime": 1646352000000, "offers": [null, "high"]}},
            {"type": "always", "enabled": true, "group": "points", "priority": 2, "fields": {"offers": ["low"]}}]}]}}})j";

TEST(SegmentationTest, TreesSelectValuesByLevelPlayerIdAndTime) {
    const CompileResult content = CompileGameContentWith(cContent);
    ASSERT_EQ(content.messages, "");
    MetaWorld world(content.root);
    const Ref<MetaSimulation> sim = world.NewPlayer(57);
    const Ref<SegmentationManager> segments = sim->SegmentationManager();
    const Ref<TacticalOfferManager> offers = sim->TacticalOfferManager();
    segments->BuildSegmentationTrees(JsonValue::Parse(cTrees).As<JsonObject>());
    const auto evaluate = [&](TimeSpan later) {
        world.clock.Advance(later);
        sim->UpdateTo(sim->CommandTime());
        sim->Process([&] { segments->EvaluateSegmentationTrees(); });
    };
    evaluate(TimeSpan::FromMinutes(30));
    EXPECT_EQ(segments->GetStringValue("color", ""), "red");
    EXPECT_EQ(segments->GetIntValue("points", 3), 3);
    const Ref<TacticalOffer> deal = offers->GetTacticalOffer(std::string("segmentation_offers.deal"));
    ASSERT_TRUE(deal);
    deal->IncreaseRollingOfferProgress();

    evaluate(TimeSpan::FromHours(1));
    EXPECT_EQ(segments->GetStringValue("color", ""), "blue");
    EXPECT_EQ(offers->GetTacticalOffer(std::string("segmentation_offers.deal")), deal); // the offer keeps its progress

    sim->Player()->SetLevel(6);
    evaluate(TimeSpan::FromHours(1));
    EXPECT_EQ(segments->GetStringValue("color", ""), "red");
    EXPECT_EQ(segments->GetIntValue("points", 3), 5);
    EXPECT_EQ(segments->GetIntValue("color", 3), 3); // `color` is a string
}

TEST(SegmentationTest, LargePlayerIdsBelongToTheLastGroup) {
    const CompileResult content = CompileGameContentWith(cContent);
    const MetaWorld world(content.root);
    const Ref<MetaSimulation> sim = world.NewPlayer(5'000'000'000);
    const auto trees = JsonValue::Parse(R"j({"a": {"segmentation": {"type": "group", "children": [
        {"value": {"lte": "6"}},
        {"value": {"lte": "Infinity"}, "tactics": [{"type": "always", "enabled": true, "fields": {
            "end_datetime": 9223372036854775807, "offers": "high"}}]}]}}})j");
    sim->SegmentationManager()->BuildSegmentationTrees(trees.As<JsonObject>());
    sim->Process([&] { sim->SegmentationManager()->EvaluateSegmentationTrees(); });
    EXPECT_EQ(sim->SegmentationManager()->GetIntValue("points", 3), 5);
}

TEST(SegmentationTest, ParseTimeSpanAddsUpDifferentUnits) {
    EXPECT_EQ(SegmentationWalk::ParseTimeSpan("1d,2h,30m"), TimeSpan::FromMinutes(1590));
    EXPECT_EQ(SegmentationWalk::ParseTimeSpan("1w,2d"), TimeSpan::FromDays(9));
    EXPECT_EQ(SegmentationWalk::ParseTimeSpan("3d,4d"), TimeSpan::FromDays(3));
    EXPECT_EQ(SegmentationWalk::ParseTimeSpan("90s"), TimeSpan());
    EXPECT_EQ(SegmentationWalk::ParseTimeSpan(""), TimeSpan());
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
