#include "engine/device/Files.h"
#include "runtime/time/ManualClock.h"
#include "screens/assets/Pref.h"
#include "screens/assets/StreamingAssets.h"

#include <gtest/gtest.h>

namespace Brackwen::Client {
namespace {

TEST(StreamingAssetsTest, ReadsFilesAsBytesAndAsText) {
    const std::string folder = testing::TempDir() + "streaming";
    Engine::WriteFileWhole(folder + "/rules.txt", "Früh \xFF");
    const StreamingAssets files(folder);
    const Ref<DataAsset> rules = files.LoadStreamingAsset("rules.txt");
    EXPECT_EQ(rules->text(), "Früh \uFFFD");
    rules->bytes.clear();
    EXPECT_EQ(rules->text(), "Früh \uFFFD");
    EXPECT_EQ(DataAsset().text(), "");
    EXPECT_EQ(files.LoadStreamingAssetBytes("rules.txt").size(), 7);
    EXPECT_THROW(files.LoadStreamingAssetText("none.txt"), IOException);
}

TEST(PrefTest, CachesTheValueThatWasLastRead) {
    ManualClock clock;
    SynchronizationContext main;
    const auto store = New<Engine::Preferences>(testing::TempDir() + "prefs.json", clock, main);
    store->DeleteAll();
    Engine::PlayerPrefBool isOn(store, "is_on", true);
    Engine::PlayerPrefInt number(store, "is_on", 7);
    EXPECT_TRUE(isOn);
    EXPECT_FALSE(isOn.Value()); // nothing is stored, and Value() doesn't use the default
    EXPECT_FALSE(isOn);
    isOn.Set(true);
    EXPECT_EQ(number, 7);
    EXPECT_EQ(number.Value(), 1);
    Engine::PlayerPrefString name(store, "name", "Ann");
    EXPECT_EQ(name.CachedValue(), "Ann");
    EXPECT_FALSE(store->Has("name"));
}

} // namespace
} // namespace Brackwen::Client
