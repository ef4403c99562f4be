#include "content/patches/Manifest.h"

#include "runtime/Exception.h"

#include <gmock/gmock.h>

namespace DCC::Shared {
namespace {

using testing::ElementsAre;
using enum Manifest::Source;

const JsonObject cConfigs{{"rooms", "h1"}, {"quests", "h2"}, {"texts", "h3"}};

TEST(Manifest, IsStoredAsJson) {
    EXPECT_EQ(Manifest().ToString(), R"({"hash":"","source":"UNKNOWN","configs":{},"segments":[]})");

    Manifest manifest =
        Manifest::From(cConfigs, "v1", LATEST_ONLINE, {{"rooms", JsonArray{"b", "a \"quoted\\ one\""}}});
    manifest.configs["5\" of\nrain"] = "\\";
    EXPECT_EQ(manifest.GetSegmentInSerializeString(), R"(["b", "a \"quoted\\ one\""])");
    const std::optional<Manifest> read = Manifest::Deserialize(manifest.ToString());
    ASSERT_TRUE(read);
    EXPECT_EQ(read->configs, manifest.configs);
    EXPECT_EQ(read->hash, "v1");
    EXPECT_EQ(read->source, LATEST_ONLINE);
    EXPECT_EQ(read->segments, manifest.segments);
    EXPECT_TRUE(read->fileHashToSegment.IsEmpty());

    EXPECT_FALSE(Manifest::Deserialize(""));
    for (const char* damaged : {"[]", R"({"hash":"","source":"UNKNOWN","configs":{}})",
                                R"({"hash":"","source":"unknown","configs":{},"segments":[]})"})
        EXPECT_THROW(Manifest::Deserialize(damaged), Exception) << damaged;
}

TEST(Manifest, MapsFilesToTheirSegments) {
    const Manifest manifest = Manifest::From(
        cConfigs, "v1", FALLBACK, {{"texts", JsonArray{"a", "b"}}, {"rooms", JsonArray{}}, {"quests", JsonArray{"a"}}});
    EXPECT_EQ(manifest.GetSegmentInString(), "a,b");
    EXPECT_EQ(manifest.fileHashToSegment, (Manifest::Texts{{"h3", "a"}, {"h2", "a"}}));
    try {
        Manifest::From(cConfigs, "v1", FALLBACK, {{"shops", JsonArray{"a"}}});
        FAIL();
    } catch (const KeyNotFoundException& failure) {
        EXPECT_EQ(failure.Message(), "Missing shops in manifest response!");
    }
}

TEST(Manifest, FilterRemovesUnlistedFiles) {
    HashToConfigs configs{{"h2", {"an older name", "h2"}}, {"old", {"rooms", "old"}}, {"h1", {"rooms", "h1"}}};
    Filter(configs, Manifest::From(cConfigs, "v1", FALLBACK, {}));
    std::vector<std::string> remaining;
    for (const auto& [hash, config] : configs) remaining.push_back(hash);
    EXPECT_THAT(remaining, ElementsAre("h2", "h1"));
}

} // namespace
} // namespace DCC::Shared
