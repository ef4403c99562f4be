#include "screens/binding/models/AssetModel.h"
#include "client/fixtures/BindingFixtures.h"

using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

struct Picture final : Object {
    explicit Picture(std::string name) : Name(std::move(name)) {}
    std::string Name;
};

// A loader that answers each request only when the test calls Answer(), unless `isFast` is set.
class SlowLoader final : public Object, public IAssetLoader {
public:
    Ref<Object> Load(const Type&, const std::string& path) override { return New<Picture>(path); }
    void Load(const Type&, const std::string& path, const Ref<Object>&, Callback callback) override {
        asked.push_back(path);
        callbacks.push_back(std::move(callback));
        if (isFast) Answer(asked.size() - 1);
    }
    void CancelCallbacks(const Ref<Object>&) override {
        callbacks.assign(callbacks.size(), [](const auto&) {});
    }
    void Answer(size_t request) { callbacks[request](New<Picture>(asked[request])); }

    bool isFast = false;
    Log asked;
    std::vector<Callback> callbacks;
};

class Assets : public testing::Test {
protected:
    Assets() {
        provider->AddModel("Icon", icon);
        service->AddDataProvider(provider);
        icon->AssetUpdated.Add(WeakDelegate(this->counter, &Counter::OnUpdated));
    }
    std::string Shown() const { return icon->Asset() ? icon->Asset()->Name : icon->IsLoadingModel->Value() ? "…" : ""; }
    void Set(const char* path) {
        icon->Set(path);
        service->Update();
    }

    struct Counter final : Object {
        void OnUpdated(AnyAssetModel&) { ++updates; }
        int updates = 0;
    };
    Ref<Counter> counter = New<Counter>();
    Ref<SlowLoader> loader = New<SlowLoader>();
    Ref<DataProvidingService> service = New<DataProvidingService>();
    Ref<PlainProvider> provider = New<PlainProvider>();
    Ref<AssetModel<Picture>> icon = New<AssetModel<Picture>>("a");
};

} // namespace

TEST_F(Assets, WaitForALoader) {
    EXPECT_EQ(Shown(), "…");
    icon->SetAssetLoader(loader, false);
    EXPECT_EQ(Shown(), "…");
    loader->Answer(0);
    EXPECT_EQ(Shown(), "a");
    EXPECT_EQ(counter->updates, 2);
    loader->isFast = true;
    Set("b");
    EXPECT_EQ(Shown(), "b");
    EXPECT_EQ(counter->updates, 3);
    Set("b");
    Set("");
    EXPECT_EQ(Shown(), "");
    EXPECT_THAT(loader->asked, ElementsAre("a", "b"));
}

TEST_F(Assets, IgnoreLateAnswersForEarlierPaths) {
    icon->SetAssetLoader(loader, false);
    Set("b");
    loader->Answer(1);
    loader->Answer(0); // a late answer to an earlier request
    EXPECT_EQ(Shown(), "b");

    Set("c");
    icon->Set("d");
    loader->Answer(2); // answers the request for "c" after "d" was set, but before "d" is requested
    EXPECT_EQ(Shown(), "…");
    icon->Set("c");
    service->Update();
    loader->Answer(3);
    EXPECT_EQ(Shown(), "c");
    EXPECT_THAT(loader->asked, ElementsAre("a", "b", "c", "c"));
}

TEST_F(Assets, CanBeSetWithoutAPath) {
    icon->SetAssetLoader(loader, false);
    icon->Set(New<Picture>("Chips"));
    loader->Answer(0);
    service->Update();
    EXPECT_EQ(Shown(), "Chips");
    EXPECT_EQ(icon->ResourceIDModel->Value(), "Chips");
    icon->Set(New<Picture>("Chips")); // another image with the same name; the next path must still be loaded
    Set("e");
    EXPECT_THAT(loader->asked, ElementsAre("a", "e"));
}

} // namespace Brackwen::Client
