#include "client/fixtures/BindingFixtures.h"
#include "runtime/tasks/UnseenFailures.h"
#include "screens/binding/models/ActionHandlingModels.h"
#include "screens/binding/models/ArrayModel.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace Brackwen::Client {

namespace {

class OfferModel final : public NamedModelCollection {
public:
    explicit OfferModel(const char* title) : Title(title) {}
    static void Describe(DescriptionOf<OfferModel>& type);

    Own<StringModel> Title;
    Own<IntModel> Price{100};
};

class PageProvider : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<PageProvider>& type);
    void Initialize(const Ref<IIntent>&) override {
        Offers->AddRange({New<OfferModel>("Chips"), New<OfferModel>("Diamonds")});
    }

    Own<StringModel> Header{"page"};
    Own<ArrayModel> Offers;
};

class OfferDataProvider final : public PageProvider, public IBackHandler {
public:
    static void Describe(DescriptionOf<OfferDataProvider>& type);
    void OnBackButtonPressed() override {}
    std::string ToString() const override { return "offers"; }

    Own<StringModel> Header{"offers"};
    Own<BoolModel> IsOpen{true};
    Own<BoolModel> Secret;
};

QZ_SCREEN_DATA(OfferModel, NamedModelCollection, Title, Price)
QZ_SCREEN_DATA(PageProvider, BrackwenDataProviderBase, Header, Offers)
QZ_SCREEN_DATA(OfferDataProvider, PageProvider, Header, IsOpen)

class DataProviders : public testing::Test {
protected:
    DataProviders() {
        offers->Initialize(nullptr);
        service->AddDataProvider(offers);
    }

    std::string TextAt(const DataKey& key) {
        const auto model = service->TryGetModel<StringModel>(key);
        return model ? model->Value() : "none";
    }

    Ref<DataProvidingService> service = New<DataProvidingService>();
    Ref<OfferDataProvider> offers = New<OfferDataProvider>();
    Ref<Listener> listener = New<Listener>();
};

} // namespace

TEST_F(DataProviders, PublishOnlyTheModelsThatTheyDescribe) {
    EXPECT_EQ(TextAt({"Offers", 1, "Title"}), "Diamonds");
    EXPECT_EQ(TextAt({"Header"}), "offers"); // the derived class's model, not the base's
    EXPECT_EQ(TextAt({"Secret"}), "none");
    EXPECT_EQ(TextAt({"Offers", 1, "Nothing"}), "none");
    EXPECT_EQ(TextAt({}), "none");

    LogWatch log;
    EXPECT_FALSE(service->TryGetModel<IntModel>(DataKey{"Header"}));
    EXPECT_THAT(
        log.Messages(),
        ElementsAre("Requested model of type IntModel but found model of type StringModel. Model name: Header"));
}

TEST_F(DataProviders, TheNewestProviderHidesModelsOfOlderOnes) {
    const auto page = New<PageProvider>();
    service->AddDataProvider(page);
    EXPECT_EQ(TextAt({"Header"}), "page");
    service->RemoveDataProvider(page);
    EXPECT_EQ(TextAt({"Header"}), "offers");
    EXPECT_FALSE(page->Header->OwningService());

    EXPECT_EQ(service->GetDataProvider<OfferDataProvider>(), offers);
    EXPECT_FALSE(service->HasDataProvider(TypeOf<PageProvider>())); // providers of derived types don't count
}

TEST_F(DataProviders, ClassesWithoutADescriptionAreRejected) {
    class Undescribed final : public PageProvider {};
    EXPECT_THROW(service->AddDataProvider(New<Undescribed>()), InvalidOperationException);
}

TEST_F(DataProviders, ModelsCanBeAddedRemovedAndReplaced) {
    offers->AddModel("Extra", New<StringModel>("more"));
    offers->AddModel("Extra", New<StringModel>("other"));
    EXPECT_EQ(TextAt({"Extra"}), "more");
    offers->RemoveModel("Extra");
    EXPECT_FALSE(offers->ContainsModel("Extra"));
    EXPECT_THROW(offers->RemoveModel("Extra"), ArgumentException);

    const Ref<StringModel> old = offers->Header;
    offers->Header = New<StringModel>("today's offers");
    EXPECT_EQ(TextAt({"Header"}), "offers");
    offers->AddModelData();
    EXPECT_EQ(TextAt({"Header"}), "today's offers");
    EXPECT_FALSE(old->OwningService());
}

TEST_F(DataProviders, ActionsReceiveModelsInPlaceOfKeys) {
    struct Heard {
        ActionParams params;
    };
    static Heard heard;
    offers->IsOpen->AddActionListener([](ModelBase&, const std::string&, const ActionParams& params) {
        heard.params = params;
        throw Exception("it has failed");
    });
    static std::string failure;
    SetUnseenFailureHandler([](const std::exception_ptr& unseen) { failure = MessageOf(unseen); });
    const DataKey header{"Header"}, nothing{"Nothing"};
    EXPECT_FALSE(service->HandleDataAction(DataKey{"IsOpen"}, "Unknown", {header, nothing, 5}));
    SetUnseenFailureHandler(nullptr);
    EXPECT_EQ(failure, "it has failed");
    ASSERT_EQ(heard.params.size(), 3u);
    EXPECT_EQ(heard.params[0].As<Ref<ModelBase>>(), offers->Header);
    EXPECT_EQ(heard.params[1].As<DataKey>(), nothing);
    heard = {};

    EXPECT_TRUE(service->HandleDataAction(DataKey{"IsOpen"}, "Set", {BoolParam{false}}));
    EXPECT_FALSE(offers->IsOpen->Value());
    EXPECT_FALSE(service->HandleDataAction(nothing, "Set", {BoolParam{false}}));
    heard = {};
}

TEST_F(DataProviders, ControlsTriggerNamedActions) {
    const auto registry = New<UIActionRegistry>();
    static Value heard;
    registry->AddActionListener("pick", [](const std::string&, const Value& param) { heard = param; });
    service->HandleAction(*registry, "pick", {DataKey{"Header"}, "text"});
    EXPECT_EQ(heard.As<ActionParams>()[0].As<Ref<ModelBase>>(), offers->Header);
    service->HandleAction(*registry, "pick", {});
    EXPECT_TRUE(heard.IsEmpty());

    registry->AddActionListener("buy", WeakDelegate(listener, &Listener::OnAction));
    offers->AddModel("Id", New<IdActionHandlingModel>(5'000'000'042, registry));
    EXPECT_TRUE(service->HandleDataAction(DataKey{"Id"}, "buy", {}));
    EXPECT_FALSE(service->HandleDataAction(DataKey{"Id"}, "sell", {}));
    EXPECT_THAT(listener->Take(), ElementsAre("buy:5000000042"));
}

TEST_F(DataProviders, BackHandlersAreListedFromOldestToNewest) {
    class Panel final : public Object, public IBackHandler {
        void OnBackButtonPressed() override {}
    };
    auto panel = New<Panel>();
    const auto keys = [&] {
        std::vector<std::string> all;
        for (const auto& [key, handler] : service->GetActiveBackHandlers()) all.push_back(key);
        return all;
    };
    service->AddActiveBackHandler("panel", panel);
    EXPECT_THAT(keys(), ElementsAre("offers", "panel"));
    service->AddActiveBackHandler("offers", offers); // moves the handler to the end
    EXPECT_THAT(keys(), ElementsAre("panel", "offers"));
    service->RemoveDataProvider(offers);
    EXPECT_THAT(keys(), ElementsAre("panel"));
    panel = nullptr;
    EXPECT_TRUE(service->GetActiveBackHandlers().IsEmpty());
}

TEST_F(DataProviders, ChangesAreReportedOnceAFrame) {
    listener->Watch(*offers->IsOpen);
    listener->Watch(*offers->Offers);
    for (int i = 0; i < 5; ++i) offers->IsOpen->Set(i % 2);
    offers->Offers->Add(New<OfferModel>("Tickets"));
    EXPECT_THAT(listener->Take(), IsEmpty());
    service->Update();
    EXPECT_THAT(listener->Take(), ElementsAre("value", "value"));
    service->Update();
    EXPECT_THAT(listener->Take(), IsEmpty());

    service->RemoveDataProvider(offers);
    offers->IsOpen->Set(true);
    service->Update();
    EXPECT_THAT(listener->Take(), IsEmpty());
    service->AddDataProvider(offers); // the next update reports the change made in the meantime
    service->Update();
    EXPECT_THAT(listener->Take(), ElementsAre("value"));
}

TEST_F(DataProviders, ChangesDuringANotificationAreReported) {
    const auto model = New<PlainModel>();
    offers->AddModel("Plain", model);
    listener->Watch(*model);
    model->PropertyChanged.Add([](ModelBase& changed, const std::string& name) {
        auto& plain = static_cast<PlainModel&>(changed);
        if (name == "First") {
            plain.OnPropertyChanged("Second"); // reported by the current update
            plain.OnPropertyChanged("First");  // reported by the next update
            plain.PropertyChanged = {};
        }
    });
    listener->Watch(*model);
    model->OnPropertyChanged("First");
    service->Update();
    EXPECT_THAT(listener->Take(), ElementsAre("First", "First"));
    listener->Watch(*model);
    service->Update();
    EXPECT_THAT(listener->Take(), ElementsAre("First"));
}

TEST_F(DataProviders, AllListenersAreNotifiedIfOneThrows) {
    class Counter final : public ModelBase, public IPerFrameDataModelUpdate {
    public:
        static void Describe(DescriptionOf<Counter>& type) { type.Base<ModelBase>(); }
        void Update() override {
            ++updates;
            throw Exception("the first");
        }
        int updates = 0;
    };
    const auto counter = New<Counter>();
    offers->AddModel("Counter", counter);
    offers->Header->PropertyChanged.Add([](ModelBase&, const std::string&) { throw Exception("the second"); });
    listener->Watch(*offers->Header);
    listener->Watch(*offers->IsOpen);
    offers->Header->Set("new");
    offers->IsOpen->Set(false);
    EXPECT_EQ(FailureOf([&] { service->Update(); }), "the first");
    EXPECT_THAT(listener->Take(), ElementsAre("value", "value"));

    offers->RemoveModel("Counter");
    service->Update();
    EXPECT_EQ(counter->updates, 1);
}

TEST_F(DataProviders, ActionContextsReportTheirChanges) {
    const auto context = service->TryGetActionContext(DataKey{"Header"}, "open");
    EXPECT_EQ(context->Context(), ActionContextValue::Valid);
    static int deferred, immediate;
    deferred = immediate = 0;
    context->ContextChanged.Add([](const Ref<ActionContext>&) { ++immediate; });
    context->ContextChangedDeferred.Add([](const Ref<ActionContext>& changed) {
        if (++deferred == 2) changed->SetContext(ActionContextValue::Blocked); // reported by the next update
    });
    service->Update();
    EXPECT_EQ(deferred, 1);
    for (const auto value : {ActionContextValue::Valid, ActionContextValue::Valid, ActionContextValue::Invalid})
        offers->Header->SetActionContextValue("open", value);
    service->Update();
    EXPECT_EQ(deferred, 2);
    EXPECT_EQ(immediate, 4);
    service->Update();
    EXPECT_EQ(deferred, 3);
    EXPECT_FALSE(service->TryGetActionContext(DataKey{"Nothing"}, "open"));

    const auto other = New<StringModel>();
    other->CopyActionContextsFrom(*offers->Header);
    EXPECT_EQ(other->TryGetOwnActionContext("open")->Context(), ActionContextValue::Blocked);
}

} // namespace Brackwen::Client
