#include "screens/binding/SmartControl.h"

#include "client/fixtures/BindingFixtures.h"
#include "core/injection/Container.h"
#include "engine/TestWorld.h"
#include "engine/scene/MethodCall.h"
#include "engine/ui/DescribeComponent.h"

using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

class ProbeBinder final : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<ProbeBinder>& type);
    Log shown;

protected:
    void Apply() override { shown.push_back(DataContext()->AsString()); }
};
QZ_COMPONENT(ProbeBinder, SmartBinder<PrimitiveModel>)

class ProbeControl final : public SmartControl<ModelBase> {
public:
    static void Describe(DescriptionOf<ProbeControl>& type);
    Log heard;

protected:
    void OnActionContextChanged(const Ref<ActionContext>& context) override { Hear("now", context); }
    void OnActionContextChangedDiffered(const Ref<ActionContext>& context) override { Hear("later", context); }

private:
    void Hear(const char* when, const Ref<ActionContext>& context) {
        heard.push_back(when + (" " + std::to_string(static_cast<int>(context->Context()))));
    }
};
QZ_COMPONENT(ProbeControl, SmartControl<ModelBase>)

class RoomModel final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<RoomModel>& type);
    explicit RoomModel(std::string name) : title(std::move(name)) {}
    Own<StringModel> title;
};
QZ_SCREEN_DATA(RoomModel, NamedModelCollection, title)

struct SmartBinderTest : testing::Test {
    Engine::Testing::TestWorld game;
    Ref<Container> container = New<Container>();
    Ref<DataProvidingService> service = New<DataProvidingService>();
    Ref<UIActionRegistry> registry = New<UIActionRegistry>();
    Ref<PlainProvider> provider = New<PlainProvider>();
    Ref<ArrayModel> rooms = New<ArrayModel>();
    SceneObject& list = game.Add("List");
    SceneObject& cell = game.Add("Cell", &list);
    SceneObject& element = game.Add("Element", &cell);

    SmartBinderTest() {
        container->AddInstance<IDataProvidingService>(service);
        container->AddInstance<UIActionRegistry>(registry);
        game.world.Inject = [this](Component& component) { container->Inject(component); };
        service->AddDataProvider(provider);
        provider->AddModel("rooms", rooms);
        for (const char* name : {"Lima", "Oslo", "Rome"}) rooms->Add(New<RoomModel>(name));
    }
    static RelativeBindingContainer& AddContainer(SceneObject& object, const char* key) {
        auto& container = object.Add<RelativeBindingContainer>();
        container.SetRelativeKeyPrefix(DataKeyRoot::Parse(key));
        return container;
    }
    template<class T> Ref<T> Bind(const char* key) {
        const Ref<T> made = New<T>();
        made->DataKey = DataKeyRoot::Parse(key);
        element.Add(made);
        return made;
    }
    void Frame() {
        game.Frame();
        registry->Update();
        service->Update();
    }
    Log Shown(const Ref<ProbeBinder>& binder) {
        Frame();
        return std::exchange(binder->shown, {});
    }
};

} // namespace

TEST_F(SmartBinderTest, ShowsEachChangeOnceAFrame) {
    const auto binder = Bind<ProbeBinder>("rooms[1].title");
    EXPECT_THAT(Shown(binder), ElementsAre("Oslo"));
    for (const char* name : {"a", "b", "c"}) rooms->At<RoomModel>(1)->title->Set(name);
    EXPECT_THAT(Shown(binder), ElementsAre("c"));
    game.world.DestroyNow(*binder);
    rooms->At<RoomModel>(1)->title->Set("d");
    EXPECT_THAT(Shown(binder), ElementsAre());
}

TEST_F(SmartBinderTest, RelativeKeysFollowTheContainersAbove) {
    AddContainer(game.world.Root(), "lobby"); // ignored, because the key of `list` isn't relative
    AddContainer(list, "rooms");
    RelativeBindingContainer& index = AddContainer(cell, ".[2]");
    const auto binder = Bind<ProbeBinder>(".title");
    EXPECT_THAT(Shown(binder), ElementsAre("Rome"));
    index.SetRelativeKeyPrefix(DataKeyRoot::Parse(".[7]"));
    EXPECT_FALSE(binder->IsBound());
    index.SetRelativeKeyPrefix(DataKeyRoot::Parse(".[0]"));
    EXPECT_THAT(Shown(binder), ElementsAre("Lima"))
        << "a binder without a model must search again when the key changes";
}

TEST_F(SmartBinderTest, ElementsOfAListFollowTheirModelWhenItMoves) {
    AddContainer(cell, "rooms[1]");
    const auto binder = Bind<ProbeBinder>(".title");
    EXPECT_THAT(Shown(binder), ElementsAre("Oslo"));
    rooms->RemoveAt(0);
    EXPECT_THAT(Shown(binder), ElementsAre("Oslo"));
    rooms->At<RoomModel>(0)->title->Set("Bern");
    EXPECT_THAT(Shown(binder), ElementsAre("Bern"));
}

TEST_F(SmartBinderTest, BindsWhileAllContainersPermit) {
    RelativeBindingContainer& outer = AddContainer(list, "rooms");
    RelativeBindingContainer& inner = AddContainer(cell, ".[0]");
    inner.SetBindingPermitted(false);
    const auto binder = Bind<ProbeBinder>(".title");
    EXPECT_THAT(Shown(binder), ElementsAre());
    outer.SetBindingPermitted(false);
    inner.SetBindingPermitted(true);
    EXPECT_FALSE(binder->IsBound());
    BroadcastMethod(list, "EnableBindings");
    EXPECT_TRUE(binder->IsBound());
    outer.SetBindingPermitted(false);
    EXPECT_FALSE(binder->IsBound());
}

TEST_F(SmartBinderTest, ControlsSendNamedActionsAndActionsForModels) {
    const auto listener = New<Listener>();
    registry->AddActionListener("claim", WeakDelegate(listener, &Listener::OnAction));
    const auto named = Bind<ProbeControl>("");
    named->ActionName = "claim";
    const auto forModel = Bind<ProbeControl>("rooms[0].title");
    forModel->ActionName = "Set";
    Frame();
    EXPECT_TRUE(named->TriggerAction(Value(IntParam{5})));
    EXPECT_THAT(listener->Take(), ElementsAre("claim:5"));
    EXPECT_TRUE(forModel->TriggerAction(Value(StringParam{"Nice"})));
    EXPECT_EQ(rooms->At<RoomModel>(0)->title->Value(), "Nice");
    forModel->ActionName = "Sell";
    EXPECT_FALSE(forModel->TriggerAction(Value(IntParam{5})));
}

TEST_F(SmartBinderTest, ControlsAreNotifiedOfTheirActionsState) {
    registry->SetActionContext("claim", ActionContextValue::Valid);
    registry->Update();
    RelativeBindingContainer& panel = AddContainer(cell, "rooms[0]");
    const auto control = Bind<ProbeControl>("");
    control->ActionName = "claim";
    Frame();
    EXPECT_THAT(std::exchange(control->heard, {}), ElementsAre("now 0", "later 0"));
    registry->SetActionContext("claim", ActionContextValue::Spinning);
    registry->SetActionContext("claim", ActionContextValue::Blocked);
    Frame();
    EXPECT_THAT(std::exchange(control->heard, {}), ElementsAre("now 2", "now 3", "later 3"));
    panel.SetBindingPermitted(false);
    registry->SetActionContext("claim", ActionContextValue::Valid);
    EXPECT_THAT(control->heard, ElementsAre());
    panel.SetBindingPermitted(true);
    EXPECT_THAT(std::exchange(control->heard, {}), ElementsAre("now 0", "later 0"));
    game.world.DestroyNow(*control);
    registry->SetActionContext("claim", ActionContextValue::Invalid);
    EXPECT_THAT(control->heard, ElementsAre());
}

} // namespace Brackwen::Client
