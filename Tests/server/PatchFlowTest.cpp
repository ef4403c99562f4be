#include "server/versions/PatchFlow.h"
#include "content/compiler/ProtoIDGen.h"
#include "game/powerups/GlobalPowerups.h"
#include "runtime/types/Types.h"
#include "server/GameContent.h"
#include "server/versions/SegmentedProtoResolver.h"

#include <gmock/gmock.h>

namespace DCC::Shared {
namespace {

struct PatchFlowTest : testing::Test {
    const Ref<ProtoDataRoot> root =
        ProtoDataRoot::LoadFromBinary(Server::CompiledContent(), New<Express::ContextResolver>(), LoadType::Deferred);
    const ProtoTypeRegistry types{Types::In("BrackwenSim")};
    const Ref<DCCParser> parser = New<DCCParser>(ProtoDataCompilerConfig(), types);
    const Ref<DCCSegmentedConfigLabeler> labeler = New<DCCSegmentedConfigLabeler>();

    static int32_t IdOf(std::string_view boost) {
        return ProtoIDGen::FromPath("global_powerups." + std::string(boost));
    }
    static DCCConfig File(const std::string& name, const std::string& hash, std::initializer_list<const char*> boosts) {
        JsonObject entries;
        for (const char* boost : boosts) entries.Set(boost, JsonObject{{"icon", hash}});
        return {name, hash, JsonValue(JsonObject{{"global_powerups", entries}}).ToJson()};
    }
    void Execute(PatchFlow& flow, std::initializer_list<DCCConfig> files) {
        HashToConfigs configs;
        for (const DCCConfig& file : files) configs.Add(file.hash, file);
        DCCSegmentTracker segments;
        flow.Execute("v" + std::to_string(++_versions), configs, segments);
    }
    // Returns, for each boost, the hash of the file that defines it, or "-" if the boost doesn't exist.
    std::string Boosts(std::initializer_list<std::string_view> names) const {
        std::string icons;
        for (std::string_view name : names) {
            const auto boost = root->GetOrDefaultByID<ProtoGlobalPowerup>(IdOf(name));
            icons += boost ? boost->Icon + ' ' : "- ";
        }
        return icons;
    }

private:
    int32_t _versions = 0;
};

TEST_F(PatchFlowTest, ReplacesThePreviousPatch) {
    DSCFlow flow(parser);
    Execute(flow, {File("a", "a1", {"moon"})});
    EXPECT_EQ(flow.Current(), PatchFlow::State::UNINITIALIZED);
    flow.Init(root);
    Execute(flow, {File("a", "a1", {"moon", "sun"})});
    Execute(flow, {File("a", "a2", {"sun"})});
    EXPECT_EQ(Boosts({"moon", "sun"}), "- a2 ");
    EXPECT_EQ(flow.GetDCCVersionHash(), "v3");
    Execute(flow, {});
    EXPECT_EQ(flow.Current(), PatchFlow::State::FAIL);
}

TEST_F(PatchFlowTest, AppliesOnlyChangedFiles) {
    DSCFlow_Incremental flow(parser, labeler);
    flow.Init(root);
    const DCCConfig same = File("b", "b1", {"star"});
    Execute(flow, {File("a", "a1", {"moon", "sun"}), same});
    Execute(flow, {File("a", "a1", {"moon", "sun"}), same});
    EXPECT_EQ(flow.GetDCCVersionHash(), "v1"); // the patch is the same, so it isn't applied again
    Execute(flow, {File("a", "a2", {"sun"}), same});
    EXPECT_EQ(Boosts({"moon", "sun", "star"}), "- a2 b1 ");
    EXPECT_EQ(flow.Current(), PatchFlow::State::SUCCESS);
}

TEST_F(PatchFlowTest, ShowsAPlayerTheContentOfTheirSegments) {
    DSCFlow_Incremental flow(parser, labeler);
    flow.Init(root);
    Execute(flow, {File("a", "a1", {"moon"}), File("b", "b1", {"star"})});
    const auto player = New<PlayerConfigHashes>();
    player->SetData("b1,c1");
    const auto content = New<SegmentedProtoResolver>(root, player, labeler);
    const auto forAll = New<SegmentedProtoResolver>(root, player, nullptr);
    const auto sees = [](IProtoResolver& resolver, std::string_view boost) {
        return static_cast<bool>(resolver.GetOrDefaultByID<ProtoGlobalPowerup>(IdOf(boost)));
    };
    EXPECT_TRUE(sees(*content, "star") && sees(*content, "auto_daub"));
    EXPECT_FALSE(sees(*content, "moon"));
    EXPECT_EQ(content->CreateProtoRef<ProtoGlobalPowerup>(IdOf("moon")).ProtoID(), IdOf("moon"));
    EXPECT_TRUE(sees(*forAll, "moon"));
    labeler->RemoveAll("b1");
    EXPECT_FALSE(sees(*content, "star"));
}

} // namespace
} // namespace DCC::Shared
