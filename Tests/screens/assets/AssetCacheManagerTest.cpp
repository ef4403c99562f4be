#include "screens/assets/AssetCacheManager.h"
#include "SharedManualClock.h"
#include "client/fixtures/ClientFixtures.h"
#include "engine/ui/Label.h"

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;

// A loader that names each asset after its path. It has no assets for paths that begin with "none", and never finishes
// loading paths that end with "slow".
struct NamedAssets final : Object, IAssetLoader {
    Ref<Object> Load(const Type& type, const std::string& path) override {
        if (path.starts_with("none")) return nullptr;
        auto asset = New<SceneObject>();
        asset->Name = path;
        asset->Add<Label>();
        return asset;
    }
    void Load(const Type& type, const std::string& path, const Ref<Object>&, Callback callback) override {
        if (!path.ends_with("slow")) callback(Load(type, path));
    }
    void CancelCallbacks(const Ref<Object>&) override {}
};

struct AssetCacheManagerTest : testing::Test {
    SynchronizationContext main;
    const SynchronizationContext::Scope scope{main};
    const Ref<SharedManualClock> clock = New<SharedManualClock>();
    const Ref<AssetCacheManager> assets = New<AssetCacheManager>(New<NamedAssets>(), clock);
    std::string LoadAndGetName(const std::string& path, AssetCacheKey key = AssetCacheKey::UISprite) {
        std::string name = "nothing";
        assets->Load<SceneObject>(
            path, assets, [&](const Ref<SceneObject>& asset) { name = asset ? asset->Name : "missing"; }, key);
        return name;
    }
};

TEST_F(AssetCacheManagerTest, LoadsAssetsFromTheFolderOfTheirCache) {
    const DeferredClient::Testing::LogWatch log;
    assets->CreateCache(AssetCacheKey::UISprite, "\\UI\\", "Icons/none");
    EXPECT_EQ(LoadAndGetName("Icons/star"), "UI/Icons/star");
    EXPECT_EQ(LoadAndGetName("/Icons/star"), "Icons/star");
    EXPECT_EQ(LoadAndGetName(""), "Icons/none");
    EXPECT_EQ(LoadAndGetName("/Icons/star", AssetCacheKey::None), "Icons/star");
    EXPECT_EQ(LoadAndGetName("", AssetCacheKey::None), "missing");
    EXPECT_TRUE(assets->LoadImmediate<Label>("Sign"));
    EXPECT_FALSE(assets->LoadImmediate<SceneObject>("/"));
    EXPECT_THAT(log.Messages(), ElementsAre("Load<SceneObject>() called with an invalid asset path",
                                            "LoadImmediate<SceneObject>() called with a null or empty asset path"));
}

TEST_F(AssetCacheManagerTest, ShowsADefaultForMissingAssets) {
    const DeferredClient::Testing::LogWatch log;
    assets->CreateMissingHandler<SceneObject>(
        [&](const auto& use) { use(assets->LoadImmediate<SceneObject>("default")); });
    assets->CreateAssetHandler<SceneObject, SceneObject>(
        [](const Ref<SceneObject>& asset, SceneObject& object) { object.Name = asset->Name; });
    const auto shown = New<SceneObject>();
    assets->LoadInto<SceneObject>("sign", shown);
    EXPECT_EQ(shown->Name, "sign");
    assets->LoadInto<SceneObject>("none/1", shown);
    EXPECT_EQ(shown->Name, "default");
    EXPECT_FALSE(assets->LoadAsync<SceneObject>("none/2").Result());
    assets->CreateAssetHandler<SceneObject, SceneObject>(nullptr);
    assets->LoadInto<SceneObject>("sign", shown);
    EXPECT_EQ(shown->Name, "default");
    assets->CreateMissingHandler<SceneObject>(nullptr);
    EXPECT_EQ(LoadAndGetName("none/3"), "missing");
}

TEST_F(AssetCacheManagerTest, AsyncLoadsEndAfterTheTimeout) {
    const DeferredClient::Testing::LogWatch log;
    EXPECT_EQ(assets->LoadAsync<SceneObject>("fast").Result()->Name, "fast");
    assets->DefaultAsyncTimeout = TimeSpan::FromSeconds(1);
    const auto slow = assets->LoadAsync<SceneObject>("slow");
    main.Pump();
    EXPECT_FALSE(slow.HasEnded());
    clock->Advance(TimeSpan::FromSeconds(2));
    while (!slow.HasEnded()) main.Pump();
    EXPECT_FALSE(slow.Result());
    EXPECT_THAT(log.Messages(), ElementsAre("Timeout attempting to load asset: slow"));
}

} // namespace
} // namespace Brackwen::Client
