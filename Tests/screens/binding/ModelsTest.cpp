#include "client/fixtures/BindingFixtures.h"
#include "core/stats/ClampedValue.h"
#include "game/settings/ConnectivityConfiguration.h"
#include "runtime/text/Culture.h"
#include "screens/binding/models/ArrayModel.h"
#include "screens/binding/models/DictionaryModel.h"
#include "screens/binding/models/InputModels.h"
#include "screens/binding/models/UIObject3DModel.h"
#include "screens/binding/models/ValueModels.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace Brackwen::Client {

namespace {

// Each test adds its models to a provider, so that the service reports their changes.
class Models : public testing::Test {
protected:
    Models() { service->AddDataProvider(provider); }

    template<class T, class... Args> Ref<T> Add(const std::string& name, Args&&... args) {
        auto model = New<T>(std::forward<Args>(args)...);
        provider->AddModel(name, model);
        listener->Watch(*model);
        return model;
    }
    Log TakeNotifications() {
        service->Update();
        return listener->Take();
    }

    Ref<DataProvidingService> service = New<DataProvidingService>();
    Ref<PlainProvider> provider = New<PlainProvider>();
    Ref<Listener> listener = New<Listener>();
};

Ref<FClamped> Bounded(double min, double max, double current) {
    return New<FClamped>(FixedPointNumber(min), FixedPointNumber(max), FixedPointNumber(current));
}

// A model that logs when it is added, removed and disposed.
class Witness final : public ModelBase {
public:
    explicit Witness(Log& log) : _log(log) {}
    static void Describe(DescriptionOf<Witness>& type) { type.Base<ModelBase>(); }
    void OnAdd() override { _log.push_back(OwningService() ? "joined" : "added"); }
    void OnRemove() override { _log.push_back("removed"); }
    void Dispose() override { _log.push_back(OwningService() ? "disposed too early" : "disposed"); }

private:
    Log& _log;
};

} // namespace

TEST_F(Models, PrimitivesConvertNewValuesOrKeepTheOld) {
    const CultureScope scope(FindCulture("en-US"));
    struct Case {
        Ref<PrimitiveModel> model;
        Value given;
        const char* text; // the model's value afterwards, as text
    };
    const auto flag = [] { return New<BoolModel>(); };
    const auto whole = [] { return New<IntModel>(9); };
    const auto fraction = [] { return New<FloatModel>(0.5f); };
    const auto text = [] { return New<StringModel>("old"); };
    const Case cases[] = {
        {flag(), " TRUE ", "true"},
        {flag(), "yes", "false"},
        {flag(), 1, "false"},
        {whole(), 2.9f, "2"},
        {whole(), -2.9f, "-2"},
        {whole(), true, "1"},
        {whole(), "12", "12"},
        {whole(), "12x", "9"},
        {whole(), int64_t{5}, "9"},
        {whole(), nullptr, "9"},
        {whole(), Bounded(0, 10, 2.5), "2"},
        {whole(), New<IClamped>(0, 10, 4), "4"},
        {New<LongModel>(), "4294967301", "4294967301"},
        {fraction(), "1,234.5", "1234.5"},
        {fraction(), 3, "3"},
        {text(), false, "false"},
        {text(), 1.5f, "1.5"},
        {text(), "", ""},
    };
    for (const Case& each : cases) {
        each.model->SetUntyped(each.given);
        EXPECT_EQ(each.model->AsString(), each.text) << each.given.ToString();
    }

    const CultureScope german(FindCulture("de-DE"));
    const auto price = fraction();
    price->SetUntyped("1.234,5");
    EXPECT_EQ(price->Value(), 1234.5f);
    EXPECT_EQ(price->AsString(), "1234,5");
}

TEST_F(Models, PrimitivesCanBeReadAsOtherTypes) {
    EXPECT_EQ(New<LongModel>(4'294'967'301)->AsInt(), 5);
    EXPECT_FALSE(New<FloatModel>(1e-11f)->AsBool());
    EXPECT_TRUE(New<FloatModel>(-1e-9f)->AsBool());
    EXPECT_EQ(New<FloatModel>(-2.9f)->AsLong(), -2);
    EXPECT_FALSE(New<StringModel>("")->AsBool());
    LogWatch log;
    EXPECT_EQ(New<StringModel>("5")->AsInt(), 0);
    New<BoolModel>()->SetUntyped(1);
    New<IntModel>()->SetUntyped(int64_t{1});
    EXPECT_THAT(log.Messages(), ElementsAre("Attempting to access as an int isn't supported.",
                                            "Attempting to set as a int isn't supported.",
                                            "Attempting to set as a System.Int64 isn't supported."));
}

TEST_F(Models, PrimitivesReportOnlyRealChanges) {
    const auto number = Add<FloatModel>("Number", NAN);
    EXPECT_FALSE(number->Set(NAN));
    EXPECT_THAT(TakeNotifications(), IsEmpty());
    EXPECT_TRUE(service->HandleDataAction(DataKey{"Number"}, "Set", {StringParam{"7"}}));
    EXPECT_EQ(number->Value(), 7);
    EXPECT_FALSE(service->HandleDataAction(DataKey{"Number"}, "Set", {}));
    EXPECT_THAT(TakeNotifications(), ElementsAre("value"));
}

TEST_F(Models, EnumsAcceptNamesAndNumbers) {
    using enum Sim::Proto::ConnectionPresentationState;
    const auto state = Add<EnumModel<ConnectionPresentationState>>("State", Init);
    state->SetUntyped(2);
    EXPECT_EQ(state->Value(), LostConnection);
    state->Set(9);
    state->Set("connected");
    EXPECT_EQ(state->Value(), LostConnection);
    state->SetUntyped("Connected");
    EXPECT_EQ(state->Value(), Connected);
    state->SetUntyped(FoundConnection);
    EXPECT_EQ(state->Value(), FoundConnection);
}

TEST_F(Models, PointsReportOneChangeForBothCoordinates) {
    const auto point = Add<Vector2Model>("Point", 3.0f, 4.0f);
    point->Set(1, 2);
    EXPECT_EQ(point->Value(), Vector2<float>(1, 2));
    EXPECT_THAT(TakeNotifications(), ElementsAre("value"));
    EXPECT_EQ(service->TryGetModel<FloatModel>(DataKey{"Point", "X"})->Value(), 3);

    const auto hero = Add<UIObject3DCharacterUXModel>("Hero");
    hero->SetPerformanceOptions(false, true, 60);
    EXPECT_EQ(hero->FrameRateLimit->Value(), 30);
    EXPECT_THAT(TakeNotifications(), ElementsAre("RenderConstantly", "LimitFrameRate", "FrameRateLimit"));
    hero->SetPerformanceOptions(true, true, 60);
    EXPECT_EQ(service->TryGetModel<IntModel>(DataKey{"Hero", "FrameRateLimit"})->Value(), 60);
}

TEST_F(Models, ListsOwnTheirElements) {
    Log life;
    const auto list = Add<ArrayModel>("List");
    const auto count = service->TryGetModel<IntModel>(DataKey{"List", "countModel"});
    list->Add(New<Witness>(life));
    list->Insert(5, New<Witness>(life));
    list->Insert(-1, New<Witness>(life));
    EXPECT_EQ(count->Value(), 2);
    EXPECT_THAT(TakeNotifications(), ElementsAre("value"));

    list->Set(1, New<StringModel>("text"));
    list->RemoveAt(7);
    list->RemoveAt(0);
    EXPECT_THAT(std::exchange(life, {}), ElementsAre("joined", "joined", "removed", "removed", "disposed"));
    list->Add(New<Witness>(life));
    list->Clear();
    list->Clear();
    EXPECT_THAT(life, ElementsAre("joined", "removed", "disposed"));
    EXPECT_EQ(count->Value(), 0);
    EXPECT_THROW(list->At(0), ArgumentOutOfRangeException);
    EXPECT_EQ(ArrayModel::Filled<IntModel>(3)->Count(), 3);
}

TEST_F(Models, ListsLogKeysThatLeadToNoElement) {
    const auto list = Add<ArrayModel>("List");
    LogWatch log;
    EXPECT_FALSE(service->TryGetModel(DataKey{"List", 0}));
    list->Add(New<StringModel>());
    EXPECT_FALSE(service->TryGetModel(DataKey{"List", 1}));
    EXPECT_FALSE(service->TryGetModel<IntModel>(DataKey{"List", 0}));
    EXPECT_FALSE(service->TryGetModel<IntModel>(DataKey{"List", "other"}));
    EXPECT_THAT(log.Messages(),
                ElementsAre("Attempted to access ArrayModel with no elements at DataKey address: [0]",
                            "Attempted to access ArrayModel element that is out of range: DataKey address: [1]",
                            "[0] - Could not cast object type (StringModel) to exected type (IntModel)"));
}

TEST_F(Models, ListsUpdateTheIndexesOfTheirContainers) {
    struct Container final : Object, IArrayElementContainer {
        void UpdateIndex(int32_t newIndex) override { index = newIndex; }
        int32_t index = -1;
    };
    const auto list = ArrayModel::Filled<IntModel>(3);
    const Ref<Container> containers[] = {New<Container>(), New<Container>(), New<Container>()};
    for (int32_t i = 0; i < 3; ++i) list->RegisterArrayDataKeyBinder(i, containers[i]);
    list->RemoveAt(2);
    list->RemoveAt(0);
    EXPECT_EQ(containers[0]->index, -1);
    EXPECT_EQ(containers[1]->index, 0);
    EXPECT_EQ(containers[2]->index, -1);
}

TEST_F(Models, ListsTrackTheRangesOnScreen) {
    const auto list = Add<ArrayModel>("List");
    const DataKey key{"List"};
    EXPECT_TRUE(service->HandleDataAction(key, "SetRange", {IntParams{{1, 2}}}));
    EXPECT_FALSE(list->HasActivelyViewedRanges());
    service->HandleDataAction(key, "SetRange", {IntParams{{10, 19, 1}}});
    service->HandleDataAction(key, "SetRange", {IntParams{{12, 21, 1}}});
    ASSERT_EQ(list->GetActivelyViewedRanges().size(), 1u);
    EXPECT_EQ(list->GetActivelyViewedRanges()[0].IndexHigh, 21);
    service->HandleDataAction(key, "ClearRange", {IntParam{1}});
    EXPECT_THAT(list->GetActivelyViewedRanges(), IsEmpty());
}

TEST_F(Models, DictionariesFindTheirModelsByKey) {
    const auto texts = Add<DictionaryModel<StringModel>>("Texts");
    const auto gold = New<StringModel>("gold");
    texts->Add("gold", gold);
    EXPECT_EQ(service->TryGetModel(DataKey{"Texts", "gold"}), gold);
    EXPECT_EQ(service->TryGetModel<IntModel>(DataKey{"Texts", "countModel"})->Value(), 1);
    EXPECT_THAT(TakeNotifications(), ElementsAre("value"));
    EXPECT_THROW(texts->Add("gold", gold), ArgumentException);

    texts->Set("gold", New<StringModel>("more"));
    EXPECT_FALSE(gold->OwningService());
    EXPECT_EQ(texts->At("gold")->Value(), "more");
    EXPECT_THAT(TakeNotifications(), IsEmpty());

    EXPECT_FALSE(texts->Remove("countModel"));
    EXPECT_FALSE(texts->TryGetValue("countModel"));
    EXPECT_THROW(texts->At("silver"), KeyNotFoundException);
    texts->Clear();
    EXPECT_EQ(texts->Count(), 0);
    EXPECT_EQ(service->TryGetModel<IntModel>(DataKey{"Texts", "countModel"})->Value(), 0);
}

TEST_F(Models, BoundedNumbersCanBeSteppedUpAndDown) {
    struct Case {
        int32_t min, max, current;
        const char* action;
        int32_t result;
    };
    for (const Case& each : {Case{0, 3, 3, "Add", 3},
                             {0, 3, 5, "Add", 3},
                             {0, 3, 1, "Add", 2},
                             {2, 9, 0, "Subtract", 0},
                             {2, 9, 1, "Subtract", 0}}) {
        const auto number = New<BoundedNumberModel>(each.min, each.max, each.current);
        EXPECT_TRUE(number->TryDefaultActionHandling(each.action, {}));
        EXPECT_EQ(number->Current->AsInt(), each.result);
    }
    const auto volume = Add<BoundedNumberModel>("Volume", 0.0f, 200.0f, 199.0f);
    service->HandleDataAction(DataKey{"Volume"}, "Add", {});
    EXPECT_EQ(volume->Current->AsFloat(), 201);
    EXPECT_FALSE(service->HandleDataAction(DataKey{"Volume"}, "Set", {StringParam{"5"}}));
    TakeNotifications();
    TakeNotifications();

    volume->SetUntyped(Bounded(1, 10, 2.5));
    EXPECT_EQ(volume->Current->AsFloat(), 2.5f);
    EXPECT_THAT(TakeNotifications(), IsEmpty()); // `volume` reports changes to its three numbers one update later
    EXPECT_THAT(TakeNotifications(), ElementsAre("Min", "Max", "Current"));
}

TEST_F(Models, TextFieldsReportEditsAndSubmissions) {
    const auto name = Add<InputModel>("Name", "abc", true);
    static Log entered;
    entered = {};
    name->OnValueSubmit.Add([](const std::string& text) { entered.push_back("submitted " + text); });
    name->OnValueChanged.Add([](const std::string& text) { entered.push_back("changed " + text); });
    const auto send = [&](const char* action, const char* text) {
        return service->HandleDataAction(DataKey{"Name"}, action, {StringParam{text}});
    };
    EXPECT_TRUE(send("Set", "abc"));
    EXPECT_TRUE(send("Set", "abd"));
    EXPECT_TRUE(send("Changed", "abd"));
    EXPECT_TRUE(send("Changed", "ab"));
    EXPECT_FALSE(send("Submit", "x"));
    EXPECT_THAT(entered, ElementsAre("submitted abd", "changed ab"));
    EXPECT_THAT(TakeNotifications(), IsEmpty()); // a change that comes from the text field isn't reported back to it
    name->Set("new");
    EXPECT_THAT(TakeNotifications(), ElementsAre("value"));
}

TEST_F(Models, TogglesReportOnlyNewStates) {
    const auto music = Add<ToggleModel>("Music");
    static int toggled;
    toggled = 0;
    music->OnToggle.Add([](bool isOn) { toggled += isOn ? 1 : 100; });
    for (const bool isOn : {true, true, false})
        EXPECT_TRUE(service->HandleDataAction(DataKey{"Music"}, "Toggle", {BoolParam{isOn}}));
    EXPECT_EQ(toggled, 101);
}

TEST_F(Models, ChoicesShowTheChosenText) {
    const auto stake = Add<ChoiceModel>("Stake", std::vector<std::string>{"low", "mid", "high", "mid"});
    EXPECT_EQ(stake->Value->Value(), "low");
    stake->InitFromValue("mid");
    EXPECT_EQ(stake->Index(), 3);
    service->HandleDataAction(DataKey{"Stake", "_index"}, "Add", {});
    EXPECT_EQ(stake->Index(), 3);
    TakeNotifications();
    EXPECT_EQ(stake->Value->Value(), "mid");
    EXPECT_THAT(TakeNotifications(), ElementsAre("value"));
    stake->SetIndex(2);
    EXPECT_EQ(stake->Value->Value(), "high");
    EXPECT_THAT(TakeNotifications(), ElementsAre("value"));
    stake->Values()->At<StringModel>(2)->Set("highest");
    stake->SetIndex(2);
    EXPECT_EQ(stake->Value->Value(), "highest");
}

} // namespace Brackwen::Client
