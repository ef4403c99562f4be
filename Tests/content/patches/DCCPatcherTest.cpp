#include "content/ProtoDescription.h"
#include "content/compiler/ProtoIDGen.h"
#include "content/patches/DCCPatcher_Incremental.h"
#include "content/patches/DCCSegmentTracker.h"
#include "core/logging/BufferedChannelLogger.h"
#include "core/logging/QzLogger.h"
#include "expressions/CompiledExpression.h"
#include "expressions/ExpressionTypes.h"
#include "runtime/types/Types.h"

#include <gmock/gmock.h>

namespace DCC::Shared {
namespace PatcherTest {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::UnorderedElementsAre;
using Stage = DCCPatcher::Stage;

struct Dish : ProtoObject {
    int32_t Price = 0;
    ProtoRef<Dish> With;
    Ref<Express::CompiledExpression<Dish, int32_t>> Total;

    static void Describe(DescriptionOf<Dish>& type) {
        ProtoDescription b(type);
        b.Category("dishes").Instance("soup");
        QZ_KEY(Price, "price");
        QZ_KEY(With, "with");
        QZ_KEY(Total, "total");
    }
};

struct DCCPatcherTest : testing::Test {
    static void SetUpTestSuite() {
        Express::RegisterExpressionTypes();
        Types::Register("PatcherTest", {&TypeOf<Dish>(), &TypeOf<ProtoCollection<Dish>>()});
    }

    const ProtoTypeRegistry types{Types::In("PatcherTest")};
    const Ref<DCCParser> parser = New<DCCParser>(ProtoDataCompilerConfig(), types);
    Ref<ProtoDataRoot> root = Compile(R"({"soup": {"price": 1}, "dishes": {
        "rice": {"price": 2}, "fish": {"price": 9, "with": "dishes.rice", "total": "Price + @p{dishes.rice}.Price"}}})");

    Ref<ProtoDataRoot> Compile(std::string_view json) const {
        DCCParser base({}, types);
        base.AddJson(json, "base");
        return ProtoDataCompiler({}, types).Compile(base.GetAddedContent());
    }
    ProtoRef<Dish> RefOf(const char* path) const { return root->CreateProtoRef<Dish>(ProtoIDGen::FromPath(path)); }
    // Lists each dish with its price and the price of its `With` dish, then the names in the collection.
    std::string Menu() const {
        std::string menu;
        for (const Ref<ProtoIdentifiable>& proto : root->GetAllProtos())
            if (const auto dish = proto.As<Dish>())
                menu += Format("{0}={1}+{2} ", dish->ProtoPath(), dish->Price, dish->With ? dish->With->Price : 0);
        for (const Ref<Dish>& dish : *root->GetByID<ProtoCollection<Dish>>(ProtoIDGen::Of("dishes")))
            menu += Format("{0} ", dish->ProtoName());
        return menu;
    }
    static HashToConfigs Files(std::initializer_list<std::pair<const char*, const char*>> files) {
        HashToConfigs configs;
        for (const auto& [name, json] : files) {
            const std::string hash = TextOf(100 - configs.Count());
            configs.Add(hash, {name, hash, json});
        }
        return configs;
    }
    // Replaces the patch, as the client does whenever it finds a new one.
    void Update(DCCPatcher& patcher, const char* version, const HashToConfigs& configs) const {
        patcher.Initialize(parser, root);
        if (patcher.CanRevert().isYes) patcher.RevertAll();
        patcher.Apply(version, configs);
    }
};

// Each test runs three times: with newly compiled content, with fully loaded content, and with content that is unpacked
// on demand.
struct PatchedContentTest : DCCPatcherTest, testing::WithParamInterface<std::optional<LoadType>> {
    PatchedContentTest() {
        if (GetParam())
            root = ProtoDataRoot::LoadFromBinary(root->SaveToBinary(), New<Express::ContextResolver>(), *GetParam());
    }
};
INSTANTIATE_TEST_SUITE_P(All, PatchedContentTest, testing::Values(std::nullopt, LoadType::Direct, LoadType::Deferred));

TEST_P(PatchedContentTest, NewPatchReplacesTheOldAndRevertingRestoresTheContent) {
    const std::string before = Menu();
    const Ref<Dish> oldRice = RefOf("dishes.rice").Proto(), fish = RefOf("dishes.fish").Proto();
    const ProtoRef<Dish> rice = fish->With, cake = RefOf("dishes.cake"), soup = RefOf("soup");
    const auto patcher = New<DCCPatcher>();

    Update(*patcher, "v1",
           Files({{"a",
                   R"({"dishes": {"rice": {"price": 3}, "cake": {"price": 5, "with": "soup", "total": "Price * 2"}}})"},
                  {"b", R"({"soup": {"price": 4}})"}}));
    EXPECT_EQ(rice->Price, 3);
    EXPECT_EQ(cake->With, soup);
    EXPECT_EQ(cake->Total->Evaluate(cake.Proto()), 10);
    EXPECT_EQ(soup->Price, 4);
    EXPECT_EQ(fish->Total->Evaluate(fish), 12);

    Update(*patcher, "v2", Files({{"a", R"({"dishes": {"rice": {"price": 6}, "tea": {"price": 1}}})"}}));
    EXPECT_EQ(patcher->GetPatchedVersion(), "v2");
    EXPECT_EQ(rice->Price, 6);
    EXPECT_FALSE(cake);
    EXPECT_EQ(soup->Price, 1);
    EXPECT_TRUE(RefOf("dishes.tea"));

    patcher->RevertAll();
    EXPECT_EQ(rice.Proto(), oldRice);
    EXPECT_EQ(fish->Total->Evaluate(fish), 11);
    EXPECT_EQ(Menu(), before);
    EXPECT_EQ(patcher->GetPatchedVersion(), "");
}

TEST_F(DCCPatcherTest, InvalidEntriesAreSkippedAndOthersStillApply) {
    const auto patcher = New<DCCPatcher>();
    const auto log = New<Utils::BufferedChannelLogger>();
    const auto before = std::exchange(QzLogger::DefaultLogger, log);
    testing::internal::CaptureStdout();
    Update(*patcher, "v1",
           Files({{"a", R"({"dishes": {"rice": {"prise": 3}, "cake": {"total": "Cost"}, "tea": {"price": 1}}})"},
                  {"b", "{"},
                  {"c", R"({"soup": {"price": 4}, "nothing": {}, "dishes": 5})"}}));
    EXPECT_THAT(testing::internal::GetCapturedStdout(), HasSubstr("dishes.rice.prise"));
    QzLogger::DefaultLogger = before;
    // Operators search the log for this category.
    log->Foreach([](const auto& line) { EXPECT_EQ(line.Category, "DCC") << line.Message; });
    EXPECT_EQ(RefOf("dishes.rice")->Price, 2);
    EXPECT_FALSE(RefOf("dishes.cake"));
    EXPECT_EQ(RefOf("dishes.tea")->Price, 1);
    EXPECT_EQ(RefOf("soup")->Price, 4);
}

TEST_F(DCCPatcherTest, CompilesFilesInTheOrderOfTheirNames) {
    const auto files = Files(
        {{"b", R"({"dishes": {"1": {}}})"}, {"B", R"({"dishes": {"2": {}}})"}, {"a", R"({"dishes": {"3": {}}})"}});
    Update(*New<DCCPatcher>(), "v1", files);
    EXPECT_THAT(Menu(), HasSubstr("rice fish 2 3 1 "));
}

TEST_F(DCCPatcherTest, RejectsCallsInTheWrongStage) {
    const auto patcher = New<DCCPatcher>();
    const auto messageOf = [](const auto& action) -> std::string {
        try {
            action();
        } catch (const Exception& failure) {
            return failure.Message();
        }
        return {};
    };
    EXPECT_EQ(messageOf([&] { patcher->Apply("v1", {}); }), "The patcher is not initialized yet");
    EXPECT_EQ(messageOf([&] { patcher->RevertAll(); }), "The patcher is not initialized yet");
    patcher->Initialize(parser, root);
    patcher->RevertAll();
    EXPECT_THROW(patcher->Apply("v1", Files({{"a", "[]"}})), InvalidCastException);
    EXPECT_EQ(patcher->CurrentStage(), Stage::IDLE);

    // An empty patch is valid, but leaves nothing to revert.
    patcher->Apply("v1", {});
    EXPECT_EQ(patcher->GetPatchedVersion(), "v1");
    EXPECT_EQ(messageOf([&] { patcher->Apply("v2", {}); }), "The patched data needs to be reverted first");
    EXPECT_FALSE(patcher->CanRevert().isYes || patcher->CanRevert().isError);
    patcher->RevertAll();
    EXPECT_EQ(patcher->CurrentStage(), Stage::COMPLETE_REVERTING);
}

TEST_F(DCCPatcherTest, IncrementalPatcherRevertsSingleObjects) {
    const std::string before = Menu();
    const auto patcher = New<DCCPatcher_Incremental>();
    patcher->Initialize(parser, root);
    const auto apply = [&](const char* version, const HashToConfigs& configs) {
        NameToMetaData metaData;
        for (const auto& [hash, config] : configs) metaData.Add(config.name, *DCCMetaData::From(config, types));
        patcher->Apply(version, configs, metaData);
    };
    const int32_t riceID = ProtoIDGen::Of("dishes.rice"), teaID = ProtoIDGen::Of("dishes.tea"),
                  soupID = ProtoIDGen::Of("soup");
    apply("v1", Files({{"a", R"({"dishes": {"rice": {"price": 3}, "tea": {"price": 1}}, "nothing": {}})"},
                       {"b", R"({"soup": {"price": 4}})"}}));
    EXPECT_THAT(patcher->GetPatchedMetaData().GatherProtoIds(), UnorderedElementsAre(riceID, teaID, soupID));

    patcher->Revert({riceID, teaID});
    EXPECT_EQ(RefOf("dishes.rice")->Price, 2);
    EXPECT_EQ(RefOf("soup")->Price, 4);
    apply("v2", Files({{"a", R"({"dishes": {"rice": {"price": 7}}})"}}));
    EXPECT_EQ(RefOf("dishes.rice")->Price, 7);
    EXPECT_THAT(patcher->GetPatchedMetaData().GatherProtoIds(), UnorderedElementsAre(riceID, soupID));
    // New content can be applied without reverting anything first.
    apply("v3", Files({{"c", R"({"dishes": {"cake": {"price": 5}}})"}}));
    EXPECT_EQ(RefOf("dishes.cake")->Price, 5);
    EXPECT_EQ(RefOf("dishes.rice")->Price, 7);

    patcher->Revert({riceID, soupID, ProtoIDGen::Of("dishes.cake")});
    EXPECT_EQ(Menu(), before);
}

TEST_F(DCCPatcherTest, ContentBelongsToTheSegmentOfItsFile) {
    const auto patcher = New<DCCPatcher>();
    Update(*patcher, "v1",
           Files({{"a", R"({"dishes": {"rice": {}}})"}, {"b", R"({"soup": {}})"}})); // file hashes: 100 and 99
    DCCSegmentTracker tracker({{"100", "whales"}});
    tracker.TrackDynamicProto(parser->GetAddedContent());
    EXPECT_EQ(tracker.GetTrackingProtoPathCounter(), 2);

    std::optional<std::string> version;
    const auto trackers = New<DCCSegmentTracker_Multi>([&] { return version; });
    trackers->Add("v1", tracker);
    trackers->Add("v1", DCCSegmentTracker()); // ignored, because v1 already has a tracker
    const int32_t riceID = ProtoIDGen::Of("dishes.rice");
    EXPECT_EQ(trackers->TryGetSegmentOwner(riceID), "");
    version = "v1";
    EXPECT_EQ(trackers->TryGetSegmentOwner(riceID), "whales");
    EXPECT_EQ(trackers->TryGetSegmentOwner(ProtoIDGen::Of("soup")), "");
    trackers->Remove("v1");
    EXPECT_EQ(trackers->TryGetSegmentOwner(riceID), "");
}

} // namespace PatcherTest
} // namespace DCC::Shared
