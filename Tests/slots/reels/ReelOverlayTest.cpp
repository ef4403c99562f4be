#include "slots/events/AnalyticsEventData.h"
#include "slots/reels/ReelMachine.h"
#include "slots/reels/ReelOverlayAssets.h"
#include "slots/reels/ReelSubStrategies.h"

// Tests for overlays, which are objects that cover locked reels.
namespace ZodaDerira2::Testing {
namespace {

// Locks some of ten reels. `locked` contains the index and the multiplier of each locked reel. Returns the indexes of
// the visible overlays, followed by the sounds.
std::string LockReels(const std::string& metaData, const std::vector<std::pair<size_t, int32_t>>& locked,
                      const char* links = "") {
    ReelMachine machine(R"({"Strategies": {
        "Playfields": {"Type": "MultiSlotsReelSetUtilityStrategy", "Strategies": {"SceneObjectContainerList": "Two"}},
        "Two": {"Type": "SceneObjectListStrategy", "Tags": {"SceneObjects": ["Cell00", "Cell10"]}},
        "Objects": {"Type": "SceneObjectListStrategy"},
        "Covers": {"Type": "ReelOverlayAssetToggleSubStrategy", "MetaData": {)" +
                        metaData + R"(}, "Strategies": {"OverlayAssets": "Objects")" + links + "}}}}");
    machine.Play(0.3);
    machine.TakeEvents();
    machine.Get<Strategies::MultiSlotsReelSetUtilityStrategy>("Playfields").Init(10);
    auto& objects = machine.Get<Strategies::SceneObjectListStrategy>("Objects").SceneObjects;
    for (int i = 0; i < 10; ++i) objects.emplace_back(&machine.Add("Cover"));
    const auto locks = New<ModelStrategies::ReelColumnLockModelStrategy>();
    locks->PossibleColumnLocks.resize(10);
    for (const auto& [reel, number] : locked) locks->PossibleColumnLocks[reel] = {number};

    auto& covers = machine.Get<Strategies::ReelOverlayAssetToggleSubStrategy>("Covers");
    covers.StartRoutine(covers.Init(locks));
    machine.Play(0.2);
    std::string seen;
    for (size_t i = 0; i < objects.size(); ++i)
        if (objects[i]->IsActive()) seen += std::to_string(i);
    covers.StartRoutine(covers.Hide());
    for (const auto& object : objects) EXPECT_FALSE(object->IsActive());
    seen += " " + machine.TakeEvents();

    covers.StartRoutine(covers.Run(locks));
    machine.Play(0.2);
    const auto left = objects;
    machine.Api.DispatchEvent(CoreEvents::CHANGE_STAGE, Words{"Entry", "", "false"}); // "false" keeps the current art
    machine.Play(0.5);
    for (const auto& object : left) EXPECT_FALSE(object->IsActive());
    return seen;
}

TEST(ReelOverlayTest, LockedReelsShowTheirOverlay) {
    constexpr const char* cPlayfields = R"(, "MultiSlotsReelSetUtility": "Playfields")";
    EXPECT_EQ(LockReels(R"("SoundEventNameList": ["a", "b", "c"])", {{1, 0}, {2, 0}, {4, 0}}), "124 soundb soundc ");
    EXPECT_EQ(LockReels(R"("ReelsBundledAmount": 3)", {{0, 0}, {1, 0}, {2, 0}, {3, 0}}), "03 ");
    EXPECT_EQ(LockReels(R"("AssetEvaluationType": "ReelMultiplier")", {{1, 3}, {2, 99}}), "39 ");
    EXPECT_EQ(LockReels(R"("SoundEventNameList": ["a", "b"], "RepeatAudioOnSlamStop": false)", {{0, 0}, {1, 0}}),
              "01 sounda ");
    EXPECT_EQ(LockReels("", {{1, 0}, {6, 0}}, cPlayfields), "1 "); // reels 1 and 6 are in the same column
    EXPECT_EQ(LockReels("", {{6, 0}, {8, 0}}, cPlayfields), "13 ");
}

TEST(ReelOverlayTest, LockedReelsAnimateTheirOverlay) {
    ReelMachine machine(R"({"Strategies": {
        "Doors": {"Type": "AnimationControllerStrategy"}, "Cue": {"Type": "ReelColumnLockAnimationCondition"},
        "Covers": {"Type": "ReelOverlayAssetAnimationSubStrategy", "Strategies": {"AnimationControllerStrategy": "Doors"},
                   "MetaData": {"ShowAnimationName": "Close", "HideAnimationName": "Open", "ResolveAnimationName": "Stay",
                                "OutcomeIndexRange": [0, 1, 2]}},
        "Locks": {"Type": "ReelOverlayStrategy", "Strategies": {"ReelOverlaySubStrategies": "Covers"}}}})");
    machine.Play(0.3);
    const auto controller = New<AnimatorController>();
    controller->States = {{"Rest"}, {"Close"}, {"Open"}, {"Stay"}};
    auto& doors = machine.Get<Strategies::AnimationControllerStrategy>("Doors").AnimationObjectList;
    for (int i = 0; i < 5; ++i) {
        SceneObject& door = machine.Add("Door");
        door.Add<Animator>().SetController(controller);
        doors.emplace_back(&door);
    }
    const auto states = [&] {
        std::string all;
        for (const auto& door : doors) all += door->Get<Animator>()->State().substr(0, 1);
        return all;
    };
    machine.Game().Models.Configure({.ModelStrategies = {"ReelColumnLockModelStrategy"}});
    machine.Game().Models.Receive(
        JsonValue::Parse(R"({"PossibleColumnLocks": [[], [2], [3], [], [4]]})").As<JsonObject>(), "", {});
    auto& covers = machine.Get<Strategies::ReelOverlayAssetAnimationSubStrategy>("Covers");
    covers.StartRoutine(covers.Run(machine.Game().Models.Get<ModelStrategies::ReelColumnLockModelStrategy>()));
    machine.Play(0.2);
    EXPECT_EQ(states(), "RCCRR"); // the last reel is locked, too, but isn't in OutcomeIndexRange
    covers.StartRoutine(covers.Hide());
    machine.Play(0.2);
    EXPECT_EQ(states(), "ROORR");
    machine.Call("Locks Hide");
    machine.Play(0.2);
    machine.Call("Locks Run");
    machine.Play(0.2);
    for (const auto& [handler, shown] :
         {std::pair(AnalyticsEventHandler::LogManualSpin, "RCCRR"), {AnalyticsEventHandler::LogStopSpin, "RSSRR"}}) {
        machine.Api.DispatchEvent(CoreEvents::ANALYTICS_LOG_EVENT, AnalyticsEventData{handler});
        machine.Play(0.4);
        EXPECT_EQ(states(), shown); // only an early stop of the reels plays ResolveAnimationName
    }

    auto& cue = machine.Get<Strategies::ReelColumnLockAnimationCondition>("Cue");
    const std::pair<const char*, bool> cCuePoints[] = {{"Door_reel2", true}, {"Reel12", true}, {"Reel3", false},
                                                       {"Reel", false},      {"ReelX", false}, {"Door2", false}};
    for (const auto& [cuePoint, isHandled] : cCuePoints)
        EXPECT_EQ(cue.ShouldHandleCuePoint(cuePoint), isHandled) << cuePoint;

    const Handle<SceneObject> door = doors[1];
    machine.Api.DispatchEvent(CoreEvents::CHANGE_STAGE, Words{"Entry", "", "false"}); // "false" keeps the current art
    EXPECT_EQ(door->Get<Animator>()->State(), "Open");
}

} // namespace
} // namespace ZodaDerira2::Testing
