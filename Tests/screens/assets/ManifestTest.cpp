#include "runtime/json/JsonValue.h"
#include "screens/assets/manifest/AssetManifest.h"
#include "screens/assets/manifest/VersionMapping.h"

#include <gmock/gmock.h>

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;

constexpr const char* cText = R"({"version": 3,
    "streamingFiles": [{"key": "rules", "sourcePath": "a/rules.txt", "targetPath": "rules.txt", "size": 7}],
    "bundles": [{"name": "UI", "hash": "u1", "size": 10, "assets": ["Lobby", "UI/Card"], "dependencies": ["alpha"]},
                {"name": "alpha", "hash": "a1", "size": 20, "packed": false, "compression": "2"}],
    "dynamicBundles": [{"name": "room", "hash": "r1", "size": 40}],
    "packages": [{"name": "all", "hash": "p1", "size": 35, "compression": "Package", "bundles": ["UI", "none"],
                  "files": [{"key": "bank", "path": "sounds\\x.bank", "size": 5}]}],
    "groups": {"Init": {"bundles": ["UI", "none", "alpha"], "packages": ["all", "none"]}}})";

TEST(AssetManifestTest, FindsEntriesByNameHashAndAsset) {
    const Ref<AssetManifest> manifest = AssetManifest::Create(cText);
    const Ref<BundleEntry> ui = manifest->GetBundleByName("ui"), alpha = manifest->GetBundleByName("ALPHA");
    EXPECT_EQ(ui, manifest->GetBundleContainingAsset("UI/Card"));
    EXPECT_EQ(ui, manifest->GetBundleEndingWithAsset("Card"));
    EXPECT_FALSE(manifest->GetBundleContainingAsset("Card"));
    EXPECT_EQ(manifest->GetDownloadEntryByHash("r1"), manifest->GetBundleByName("room"));
    EXPECT_THAT(alpha->assets, ElementsAre("alpha"));
    EXPECT_TRUE(ui->packed);
    EXPECT_FALSE(alpha->packed);
    EXPECT_EQ(manifest->CalculateTotalSize(), 30);
    EXPECT_EQ(manifest->NumAssets(), 3);
    const Ref<PackageEntry> package = manifest->GetPackageByName("all");
    EXPECT_THAT(package->bundles, ElementsAre(ui, nullptr)); // null for a bundle that isn't in the manifest
    EXPECT_EQ(manifest->GetPackageContainingBundle(ui), package);
    EXPECT_EQ(package->files[0].path, "sounds/x.bank"); // written with a backslash

    const Ref<AssetGroup> everything = manifest->GetDownloadGroupByName("All");
    EXPECT_EQ(everything->dynamicBundles.size(), 1);
    const Ref<AssetGroup> init = manifest->GetDownloadGroupByName("Init");
    EXPECT_THAT(init->bundles, ElementsAre(ui, alpha));
    EXPECT_THAT(init->FindDownloadEntries(), ElementsAre(package, alpha));
    EXPECT_THAT(init->FindDownloadEntries([](const DownloadEntry& entry) { return entry.size < 30; }),
                ElementsAre(ui, alpha));
}

TEST(AssetManifestTest, IsTheSameAfterSavingAndLoading) {
    const Ref<AssetManifest> manifest = AssetManifest::Create(cText);
    const std::string saved = manifest->Save(manifest->DynamicBundles());
    EXPECT_EQ(manifest->Bundles()[0]->name, "alpha");
    const JsonValue json = JsonValue::Parse(saved);
    EXPECT_EQ(json["bundles"].As<JsonArray>()[0]["name"].As<std::string>(), "alpha");
    EXPECT_EQ(json["bundles"].As<JsonArray>()[0]["compression"], "LZ4");
    EXPECT_TRUE(json["bundles"].As<JsonArray>()[0]["assets"].IsNull());
    EXPECT_TRUE(json["bundles"].As<JsonArray>()[1]["packed"].IsNull());
    EXPECT_FALSE(json["groups"].As<JsonObject>().Contains("All"));
    const Ref<AssetManifest> again = AssetManifest::Create(saved);
    EXPECT_EQ(again->Save(again->DynamicBundles()), saved);
}

TEST(AssetManifestTest, ThrowsIfTheTextIsIncomplete) {
    EXPECT_TRUE(AssetManifest::Create(" ")->Bundles().empty());
    EXPECT_THROW(AssetManifest::Create(R"({"bundles": []})"), Exception);
    EXPECT_THROW(AssetManifest::Create("{"), FormatException);
}

TEST(VersionMappingTest, IgnoresTheCaseOfFieldNames) {
    const auto mapping = VersionMapping::Parse(
        R"({"VersionManifestMappingDataCollection": {"0.1": {"stablemanifest": "s", "LIVEOPSMANIFEST": "l"}}})");
    EXPECT_EQ(mapping.Find("0.1")->StableManifest, "s");
    EXPECT_EQ(mapping.Find("0.1")->LiveopsManifest, "l");
    EXPECT_FALSE(mapping.Find("0.2"));
    EXPECT_THROW(VersionMapping::Parse("[]"), Exception);
    EXPECT_EQ(VersionMapping::FileName("0.1"), "version_mapping_android_0.1.txt");
}

} // namespace
} // namespace Brackwen::Client
