#include "engine/ui/Image.h"
#include "slots/bonus/jackpots/ProgressiveAdapterStrategy.h"
#include "slots/bonus/jackpots/ProgressiveOverlay.h"
#include "slots/reels/ReelMachine.h"

// Tests the markers and outlines that jackpots add to the reels.
namespace ZodaDerira2::Testing {
namespace {

constexpr const char* cArt = "_tolvanex/_feature/classicprogressives/";

TEST(JackpotMarkersTest, MarkTheSymbolsInTheReply) {
    ReelMachine machine(R"({"Strategies": {
        "Jackpots": {"Type": "ProgressiveAdapterStrategy", "MetaData": {"SymbolHeight": 230}},
        "Marker": {"Type": "ProgressiveOverlay", "Strategies": {"ProgressiveAdapter": "Jackpots"},
                   "MetaData": {"ReelSpinIgnoreSymbols": ["A", "B", "C", "D", "E"]}},
        "Symbols": {"Strategies": {"CommonSubStrategies": "Marker"}}}})");
    const std::string common = "_common/zodaderira2/Config/";
    machine.Host->Files.Add(
        common + "ClassicProgressivesDisplay.json",
        R"({"ProgressiveGames": [{"ServerGameId": "test", "ProgressiveId": "Gold", "ProgressiveType": "Big"}]})");
    machine.Host->Files.Add(common + "BigProgressivesType.json",
                            R"({"Assets": {"ProgressiveFramePath": "Frame"}, "LevelsToDisplay": [{"Level": 1}]})");
    machine.Host->Templates.Add(std::string(cArt) + "Frame",
                                machine.ReadTemplate(R"({"name": "Frame", "place": {"size": [90, 50]},
        "components": [{"type": "Image"}, {"type": "ProgressiveSymbolFrame", "frameSprite": ":Image", "topArtAnchor": "Top"}],
        "children": [{"name": "Top"}]})"));
    machine.Play(0.3);
    auto& models = machine.Game().Models;
    models.AddModel("CommonModelStrategy");
    models.Receive(JsonValue::Parse(R"({"Common": {"Jackpots3": {"JackpotIDToWinEvents": {"7": {"Balance": 500}},
        "GameJackpots": [{"GameId": "gold", "CatIfSingle": [{"JackpotID": 7}]}]}}})")
                       .As<JsonObject>(),
                   "test/state", {});
    machine.Call("Jackpots Init");
    machine.Call("Jackpots LoadAssets");
    for (const auto& reel : machine.Reels().SlotReelStrategies)
        for (const auto& symbol : reel->SlotSymbolStrategies)
            machine.Get<Strategies::ProgressiveOverlay>("Marker").Init(*symbol);
    machine.Play(0.1);

    machine.Host->Replies["test/spin"] = R"({"ReelsBySymbolIndex": [[0, 1, 2], [1, 2, 3], [2, 3, 4]],
        "Progressive": [{"Active": [{"PerReelRowNumbersContainingSymbols": [[1], [], [0]]}]}]})";
    machine.Send("OnSpin");
    machine.Play(3);
    std::string marked;
    for (const auto& reel : machine.Reels().SlotReelStrategies)
        for (const auto& symbol : reel->SlotSymbolStrategies)
            if (symbol->SlotSymbolObject->Find("ProgressiveSymbol")->IsActive())
                marked += std::to_string(symbol->ReelIndex) + std::to_string(symbol->RowIndex) + " ";
    EXPECT_EQ(marked, "01 20 ");
    const SceneObject& frame =
        *machine.Reels().SlotReelStrategies[0]->GetSlotSymbol(1)->SlotSymbolObject->Find("ProgressiveSymbol");
    EXPECT_EQ(frame.Place.size.y, 50 + 180);
    EXPECT_EQ(frame.Find("Top")->Place.position.y, -4);
}

TEST(JackpotMarkersTest, AnOutlineSurroundsTheReelsOfEachLevel) {
    ReelMachine machine(
        R"({"Strategies": {"Outline": {"Type": "ProgressiveReelEffectStrategy", "Strategies": {"ReelSet": "Reels"},
        "MetaData": {"EffectBundleName": "test", "EffectPathName": "Line", "SymbolHoriz": 90, "SymbolVert": 100, "TopOffset": [5]}}}})");
    machine.Host->Templates.Add(
        "test/Line",
        machine.ReadTemplate(
            R"({"name": "Line", "place": {"size": [1, 4]}, "components": [{"type": "Image"}, {"type": "MultiObjectColorControl"}]})"));
    machine.Play(0.3);
    machine.Call("Outline Init");
    const SceneObject& owner = machine.Get<AViewStrategy>("Outline").Owner();
    const auto changeLevel = [&](int32_t level, int32_t reels) {
        machine.Api.DispatchEvent(CoreEvents::PROGRESSIVE_TIER_CHANGED,
                                  std::vector<Value>{level, reels, Color{1, 0.8f, 0, 1}, true});
        machine.Play(0.1);
    };
    changeLevel(1, 2);
    const SceneObject* first = owner.Find("ReelEffectLevel-1");
    ASSERT_TRUE(first);
    // On each side, one line per row. Above and below, one line per reel and one for the gap between the two reels.
    EXPECT_EQ(first->Children().size(), 3u + 3 + 4 + 2);
    EXPECT_EQ(first->Children()[0]->Get<Image>()->_color.b, 0);
    changeLevel(2, 3);
    EXPECT_FALSE(first->IsActive());
    EXPECT_TRUE(owner.Find("ReelEffectLevel-2")->IsActive());
    changeLevel(1, 3); // level 1 reuses its outline
    EXPECT_TRUE(first->IsActive());
    EXPECT_EQ(first->Children().size(), 12u);
}

} // namespace
} // namespace ZodaDerira2::Testing
