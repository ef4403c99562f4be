#include "engine/ui/Image.h"
#include "slots/reels/ReelMachine.h"
#include "slots/reels/playfields/MultiSlotsReelSetUtilityStrategy.h"

// Tests for playfields: several reel sets that spin together.
namespace ZodaDerira2::Testing {
namespace {

constexpr const char* cPlayfields = R"(
    "Objects": {"Type": "SceneObjectListStrategy", "Tags": {"SceneObjects": ["Cell02", "Cell12", "Cell22"]}},
    "Playfields": {"Type": "MultiSlotsReelSetUtilityStrategy", "Strategies": {"SceneObjectContainerList": "Objects"}})";

TEST(PlayfieldsTest, FindsThePlayfieldOfEachReelAndPayline) {
    ReelMachine machine(std::string(R"({"MetaData": {"Paylines": {"Paylines": ["1", "0"]}}, "Strategies": {
        "Lines0": {"Type": "MultiSlotsPaylineContainerUtilityStrategy", "MetaData": {"Paylines": ["0", "1", "2"]}},
        "Lines1": {"Type": "MultiSlotsPaylineContainerUtilityStrategy", "MetaData": {"Paylines": ["0"]}},
        "Own": {"Type": "MultiSlotsReelSetUtilityStrategy", "Strategies": {
                "SceneObjectContainerList": "Objects", "PaylineContainerUtility": ["Lines0", "Lines1", "Lines0"]}},)") +
                        cPlayfields + "}}");
    machine.Play(0.1);
    const auto placesIn = [&](const char* name) {
        auto& playfields = machine.Get<Strategies::MultiSlotsReelSetUtilityStrategy>(name);
        playfields.Init(15);
        EXPECT_EQ(playfields.TotalReelsPerReelSet(), 5);
        EXPECT_EQ(playfields.GetPlayfieldIndexFromReelIndex(7), 1);
        std::string places;
        for (int32_t line = 0; line < 6; ++line) {
            const int32_t playfield = playfields.ActivePlayfieldIndexFromPaylineIndex(line);
            places += Format("{0}.{1} ", playfield, playfields.GetSinglePaylineIndex(playfield, line));
        }
        return places;
    };
    EXPECT_EQ(placesIn("Playfields"), "0.0 0.1 1.0 1.1 2.0 2.1 "); // each playfield has the stage's two paylines
    EXPECT_EQ(placesIn("Own"), "0.0 0.1 0.2 1.0 2.0 2.1 ");
}

TEST(PlayfieldsTest, SymbolsTransferToOtherPlayfieldsAndExpand) {
    ReelMachine machine(std::string(R"({"Strategies": {
        "Reels": {"Type": "MultiSlotsReelSetStrategy", "Strategies": {"ReelsLockedStrategies": ["Transfer", "Expand"]}},
        "Transfer": {"Type": "ReelsLockedAnimationStrategy",
                     "Strategies": {"MultiSlotsReelSetUtilityStrategy": "Playfields", "ReelLockOverlayList": "Objects"},
                     "MetaData": {"BundleName": "test", "StaticReelEffectPaths": ["Cover"], "DynamicReelEffectPaths": ["Flying"],
                                  "EffectIndexToReelSetAudioCue": ["a,b,c"]}},
        "Expand": {"Type": "ExpandSymbolInReelStrategy", "MetaData": {"ExpandSymbolName": "B"},
                   "Strategies": {"MultiSlotsReelSetUtilityStrategy": "Playfields",
                                  "InitialExpandSymbolInReelSubStrategies": "Big"}},
        "Big": {"Type": "ExpandSymbolInReelObjectToggleSubStrategy", "MetaData": {"ValidTriggeringPlayFields": [0, 1]},
                "Strategies": {"ExpandSceneObjectController": "BigOnes"}},
        "BigOnes": {"Type": "SceneObjectListStrategy"},)") +
                        cPlayfields + "}}");
    for (const char* name : {"Cover", "Flying"}) {
        const auto look = New<SceneObject>();
        look->Name = name;
        machine.Host->Templates.Add(std::string("test/") + name, look);
    }
    machine.Play(0.3);
    machine.Game().Models.Configure({.ModelStrategies = {"SpinModelStrategy", "SymbolTransferModelStrategy"}});
    const auto picture =
        New<Picture>("E", "E.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>)");
    for (const auto& symbol : machine.Reels().SlotReelStrategies[0]->SlotSymbolStrategies)
        symbol->SlotSymbolObject->Find("E")->Get<Image>()->SetPicture(picture);
    auto& bigOnes = machine.Get<Strategies::SceneObjectListStrategy>("BigOnes").SceneObjects;
    for (size_t i = 0; i < 3; ++i) {
        bigOnes.emplace_back(&machine.Add("Big"));
        bigOnes[i]->SetActive(false);
    }
    const auto overlays = [&] {
        std::string all;
        for (int32_t i = 0; i < 3; ++i) {
            if (bigOnes[static_cast<size_t>(i)]->IsActive()) all += Format("big{0} ", i);
            const auto* cover = machine.Game().Tags.Get(Format("Cell{0}2", i))->Find("Cover");
            if (cover) all += Format(cover->IsActive() ? "cover{0} " : "hidden{0} ", i);
        }
        return all;
    };
    machine.Host->Replies["test/spin"] =
        R"({"ReelsBySymbolIndex": [[4, 1, 0], [0, 1, 4], [4, 4, 4]], "ColumnLocks": [[4], [4], [4]]})";
    machine.Send("OnSpin");
    machine.Play(1);
    std::string events;
    while (events.find("sounda") == std::string::npos) {
        machine.Frame();
        events += machine.TakeEvents();
    }
    Dictionary<std::string, double> startTimes; // seconds between "sounda" and each event
    for (int frame = 0; frame < 200; ++frame, machine.Frame()) {
        const std::string seen = machine.TakeEvents() + overlays();
        for (const std::string_view what : Split(seen, ' ')) startTimes.TryAdd(std::string(what), frame * 0.01);
    }
    const std::pair<const char*, double> cExpected[] = {
        {"cover0", 0},   {"stop1", 0.25}, {"stop2", 0.5}, {"big1", 0.5}, {"soundb", 0.6}, {"cover1", 0.8},
        {"soundc", 1.1}, {"cover2", 1.3}, {"stop0", 1.4}, {"end", 1.4},  {"hidden2", 1.4}};
    for (const auto& [what, time] : cExpected)
        EXPECT_NEAR(startTimes.Find(what) ? startTimes.At(what) : -1, time, 0.1) << what;
    EXPECT_EQ(overlays(), "hidden0 big1 hidden1 hidden2 ");
    machine.Send("OnSpin");
    machine.Play(0.1);
    EXPECT_EQ(overlays(), "");
    machine.Play(6);
    const Handle<SceneObject> big = bigOnes[1];
    EXPECT_TRUE(big->IsActive());
    machine.Api.DispatchEvent(CoreEvents::CHANGE_STAGE, Words{"Entry", "", "false"}); // "false" keeps the current art
    machine.Play(0.5);
    EXPECT_FALSE(big->IsActive());
}

} // namespace
} // namespace ZodaDerira2::Testing
