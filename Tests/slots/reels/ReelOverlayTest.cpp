#include "slots/reels/ReelMachine.h"
#include "slots/reels/ReelOverlayAssets.h"

// Objects that stand on locked reels.
namespace ZodaDerira2::Testing {
namespace {

// What is shown on ten reels, of which some are locked, and what is heard. A lock may have a number of its own.
std::string Covered(const std::string& metaData, const std::vector<std::pair<size_t, int32_t>>& locked,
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
    return seen + " " + machine.TakeEvents();
}

TEST(ReelOverlayTest, LockedReelsHaveTheirObject) {
    constexpr const char* cPlayfields = R"(, "MultiSlotsReelSetUtility": "Playfields")";
    EXPECT_EQ(Covered(R"("SoundEventNameList": ["a", "b", "c"])", {{1, 0}, {2, 0}, {4, 0}}), "124 soundb soundc ");
    EXPECT_EQ(Covered(R"("ReelsBundledAmount": 3)", {{0, 0}, {1, 0}, {2, 0}, {3, 0}}), "03 ");
    EXPECT_EQ(Covered(R"("AssetEvaluationType": "ReelMultiplier")", {{1, 3}, {2, 99}}), "39 ");
    EXPECT_EQ(Covered(R"("SoundEventNameList": ["a", "b"], "RepeatAudioOnSlamStop": false)", {{0, 0}, {1, 0}}),
              "01 sounda ");
    EXPECT_EQ(Covered("", {{1, 0}, {6, 0}}, cPlayfields), "1 "); // one overlay covers the column in both playfields
    EXPECT_EQ(Covered("", {{6, 0}, {8, 0}}, cPlayfields), "13 ");
}

} // namespace
} // namespace ZodaDerira2::Testing
