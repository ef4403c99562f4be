#include "client/fixtures/ClientFixtures.h"
#include "engine/device/Files.h"
#include "runtime/numbers/Decimal.h"
#include "session/delivery/configuration/CirraManifestLoader.h"
#include "session/delivery/configuration/JsonForms.h"
#include "session/delivery/configuration/SafeDictionary.h"

#include <filesystem>

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// A shop's items and its configuration. The fields of the configuration use different JSON formats.
struct Item : Object {
    static void Describe(DescriptionOf<Item>& type);
    std::string JsonId;
    int32_t Price = 0, Bonus = 0;
};
class ShopConfig final : public CirraConfig {
public:
    static void Describe(DescriptionOf<ShopConfig>& type);
    std::string Title;
    HashSet<std::string> Tags;
    Dictionary<std::string, Ref<Item>> Items;
    Dictionary<int32_t, Ref<Item>> Offers;
    Engine::Color Background;
    Engine::Vec3 Place;
    std::string Number;
    double Factor = 0;
    Decimal Share;
    SafeDictionary Settings;
};

void Item::Describe(DescriptionOf<Item>& type) {
    type.Base<Object>();
    type.Constructor<>({});
    type.Field("JsonId", &Item::JsonId);
    type.Field("Price", &Item::Price);
    type.Field("Bonus", &Item::Bonus);
}
void ShopConfig::Describe(DescriptionOf<ShopConfig>& type) {
    using Self = ShopConfig;
    type.Base<CirraConfig>();
    type.Constructor<>({});
    type.Field("Title", &Self::Title);
    type.Field("Tags", &Self::Tags).Mark(ArrayToHashSetSerializer<std::string>());
    type.Field("Items", &Self::Items).Mark(IdArrayToDictionarySerializer<Ref<Item>>());
    type.Field("Offers", &Self::Offers).Mark(KeyValueArrayToDictionarySerializer<int32_t, Ref<Item>>());
    type.Field("Background", &Self::Background).Mark(ColorSerializer());
    type.Field("Place", &Self::Place).Mark(Vector3Serializer());
    type.Field("Number", &Self::Number).Mark(StringToDecimalSerializer());
    type.Field("Factor", &Self::Factor).Mark(WholeNumberSerializer());
    type.Field("Share", &Self::Share).Mark(WholeNumberSerializer());
    type.Field("Settings", &Self::Settings).Mark(SafeDictionarySerializer());
}

TEST(JsonFormsTest, AreReadAndWritten) {
    const std::string text =
        R"({"Title":"Shop","Tags":["new","sale"],"Items":[{"Price":5,"JsonId":"purse"}],)"
        R"("Offers":[{"Key":3,"Value":{"Bonus":1}}],"Background":"#FF7F00FF",)"
        R"("Place":{"x":1,"y":2.5,"z":0},"Number":12.5,"Factor":2,"Share":0.5,"Settings":{"a":1,"b":[2]}})";
    const auto shop = ParseRawConfig(TypeOf<ShopConfig>(), "shop", text).As<ShopConfig>();
    EXPECT_EQ(shop->Items.At("purse")->Price, 5);
    EXPECT_EQ(shop->Settings.GetInt("a"), 1);
    EXPECT_EQ(JsonValue(WriteFields(*shop)).ToJson(), text);
    shop->Number = "2e1"; // written as a string, because it isn't in the usual number format
    EXPECT_THAT(JsonValue(WriteFields(*shop)).ToJson(), HasSubstr(R"("Number":"2e1")"));

    const auto read = [](const char* json) { return ParseRawConfig(TypeOf<ShopConfig>(), "shop", json); };
    EXPECT_THROW(read(R"({"Background": "#FF7F00"})"), InvalidCastException);
    EXPECT_THROW(read(R"({"Items": [{"JsonId": "a"}, {"JsonId": "a"}]})"), ArgumentException);
}

TEST(SafeDictionaryTest, LogsUnknownKeysAndFailedConversions) {
    DeferredClient::Testing::LogWatch log;
    const SafeDictionary settings("Count", "many");
    EXPECT_EQ(settings.GetInt("Count"), 0);
    EXPECT_EQ(settings.GetInt("Size"), 0);
    EXPECT_EQ(settings.TryGetStringOrDefault("Title"), "");
    EXPECT_THAT(log.Messages(), ElementsAre(HasSubstr("Error converting key Count"), HasSubstr("key Size is unknown")));
}

struct FakeService final : Object, ICirraConfigApiController, ICirraManifestApiController {
    Task<JsonObject> LoadBatchConfig(CirraConfigBatchLoadInfo batch) override {
        requests.push_back(batch.size());
        JsonObject reply;
        for (const CirraConfigInfo& config : batch)
            if (config.ConfigId != "missing")
                reply.Set(config.ConfigId, JsonObject{{"Title", config.ManifestItem.CacheKey()}});
        co_await Yield();
        co_return reply;
    }
    Task<std::optional<CirraManifestResponse>> RefreshManifest() override {
        ++manifestRequests;
        return CompletedTask(manifest);
    }
    std::vector<size_t> requests;
    int32_t manifestRequests = 0;
    std::optional<CirraManifestResponse> manifest;
};

struct ConfigurationTest : testing::Test {
    const std::string folder = testing::TempDir() + "configuration";
    ManualClock clock;
    SynchronizationContext main;
    const SynchronizationContext::Scope scope{main};
    const Ref<ICirraLocal> local = New<CirraNotLocal>();
    const Ref<CirraModel> model = New<CirraModel>(local);
    const Ref<FakeService> service = New<FakeService>();
    const Ref<ICirraLogger> logger = New<EmptyCirraLogger>();
    Ref<CirraCaches> caches = New<CirraCaches>(folder);

    ConfigurationTest() { std::filesystem::remove_all(folder); }

    Ref<CirraConfigLoader> Loader() {
        return New<CirraConfigLoader>(CirraConfigLoader::Services{model, local, caches, service, logger});
    }
    std::string TitleOf(const std::string& id) {
        const Task<Ref<ShopConfig>> shop = Loader()->GetCirraConfig<ShopConfig>(id);
        while (!shop.HasEnded()) main.Pump();
        return shop.Result() ? shop.Result()->Title : "none";
    }
};

TEST_F(ConfigurationTest, WaitsForAManifestAndAsksInBatches) {
    CirraManifestAndAbTests manifest;
    std::vector<std::string> ids;
    for (int32_t i = 0; i < 25; ++i) ids.push_back("c" + std::to_string(i));
    for (const std::string& id : ids) manifest.CirraManifest.Add(id, {"1"});
    const auto loader = Loader();
    const Task<> loaded = loader->BatchLoadConfigs(ids);
    main.Pump();
    EXPECT_FALSE(loaded.HasEnded());
    service->BasePath = "";
    model->SetManifest(manifest);
    while (!loaded.HasEnded()) main.Pump();
    EXPECT_THAT(service->requests, ElementsAre(10, 10, 5));
}

TEST_F(ConfigurationTest, ReadsConfigsFromTheCacheUnlessDamaged) {
    service->BasePath = "";
    model->SetManifest({{{"shop", {"app", "4/a"}}, {"missing", {"1"}}}});
    EXPECT_EQ(TitleOf("Shop"), "app-4_a");
    EXPECT_TRUE(std::filesystem::exists(folder + "/cirra/cache/Shop--app-4_a.json"));
    EXPECT_EQ(TitleOf("missing"), "none");
    EXPECT_EQ(TitleOf("unknown"), "none");
    EXPECT_THAT(service->requests, ElementsAre(1, 1, 1, 1, 1, 1));

    // After a restart, the configuration must be read from the cache, unless the cached file is damaged.
    caches = New<CirraCaches>(folder);
    EXPECT_EQ(TitleOf("shop"), "app-4_a");
    EXPECT_EQ(service->requests.size(), 6u);
    Engine::WriteFileWhole(folder + "/cirra/cache/Shop--app-4_a.json", R"({"Title": "ap)");
    caches = New<CirraCaches>(folder);
    EXPECT_EQ(TitleOf("shop"), "app-4_a");
    EXPECT_EQ(service->requests.size(), 7u);
}

TEST_F(ConfigurationTest, ANewManifestReplacesCachedConfigs) {
    const auto loader =
        New<CirraManifestLoader>(CirraManifestLoader::Services{clock, model, caches, service, service, logger});
    const auto refresh = New<CirraManifestRefreshController>(loader, model, clock, TimeSpan::FromSeconds(60));
    const Task<> first = loader->LoadManifest();
    for (const int32_t seconds : {1, 2, 3}) {
        main.Pump();
        clock.Advance(TimeSpan::FromSeconds(seconds));
    }
    main.Pump();
    EXPECT_EQ(service->manifestRequests, 4);
    service->manifest = {"", {{{"shop", {"1"}}}}};
    clock.Advance(TimeSpan::FromSeconds(5));
    main.Pump();
    EXPECT_TRUE(first.HasSucceeded());
    EXPECT_EQ(TitleOf("shop"), "1");

    service->manifest = {"", {{{"shop", {"2"}}}}};
    int32_t refreshes = 0;
    const auto count = [&] { return ++refreshes, CompletedTask(); };
    EXPECT_FALSE(refresh->TryManualRefresh(count));
    clock.Advance(TimeSpan::FromSeconds(60));
    EXPECT_TRUE(refresh->TryManualRefresh(count));
    EXPECT_EQ(refreshes, 1);
    EXPECT_EQ(TitleOf("shop"), "2");
}

} // namespace
} // namespace Brackwen::Client
