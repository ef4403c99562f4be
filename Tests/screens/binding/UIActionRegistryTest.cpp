#include "client/fixtures/BindingFixtures.h"
#include "runtime/tasks/UnseenFailures.h"
#include "screens/ui/actions/ActionSubscriber.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace Brackwen::Client {

namespace {

class Actions : public testing::Test {
protected:
    // A listener that runs a function.
    class Script final : public Object {
    public:
        explicit Script(std::function<void()> script) : _script(std::move(script)) {}
        void Run(const std::string&, const Value&) { _script(); }

    private:
        std::function<void()> _script;
    };

    void Listen(const Ref<Listener>& listener) {
        registry->AddActionListener("go", WeakDelegate(listener, &Listener::OnAction));
    }

    Ref<UIActionRegistry> registry = New<UIActionRegistry>();
    Ref<Listener> first = New<Listener>(), second = New<Listener>();
};

} // namespace

TEST_F(Actions, CallTheListenersOfTheirName) {
    EXPECT_FALSE(registry->TryTriggerAction("go"));
    Listen(first);
    Listen(first); // ignored, because `first` is already registered
    Listen(second);
    registry->TriggerAction("go", IntParam{5});
    EXPECT_THAT(first->Take(), ElementsAre("go:5"));
    registry->RemoveActionListeners("go", first);
    second = nullptr; // the registry doesn't keep listeners alive
    EXPECT_TRUE(registry->TryTriggerAction("go"));
    EXPECT_THAT(first->Take(), IsEmpty());

    LogWatch log;
    registry->TriggerAction("come");
    EXPECT_EQ(registry->GetActionContext("come")->Context(), ActionContextValue::Valid);
    registry->GetActionContext("come");
    EXPECT_THAT(log.Messages(), ElementsAre("Failed to find entry for action named come",
                                            "Failed to find entry for action named come. Creating one now."));
}

TEST_F(Actions, ListenerChangesTakeEffectNextTime) {
    std::vector<std::string> failures;
    SetUnseenFailureHandler([&](const std::exception_ptr& failure) { failures.push_back(MessageOf(failure)); });
    int depth = 0;
    const auto script = New<Script>([&] {
        if (depth++ == 0) registry->TriggerAction("go", IntParam{2}); // triggers the same action recursively
        registry->RemoveActionListeners("go", first);
        Listen(second);
        for (int i = 0; i < 100; ++i) registry->SetActionContext(std::to_string(i), ActionContextValue::Valid);
        throw Exception("it has failed");
    });
    registry->AddActionListener("go", WeakDelegate(script, &Script::Run));
    Listen(first);
    registry->TriggerAction("go", IntParam{1});
    EXPECT_THAT(first->Take(), ElementsAre("go:2", "go:1"));
    EXPECT_THAT(second->Take(), IsEmpty());
    registry->TriggerAction("go", IntParam{3});
    EXPECT_THAT(first->Take(), IsEmpty());
    EXPECT_THAT(second->Take(), ElementsAre("go:3"));
    SetUnseenFailureHandler(nullptr);
    EXPECT_THAT(failures, ElementsAre("it has failed", "it has failed", "it has failed"));
}

TEST_F(Actions, CallHandlersThatAcceptTheirParameters) {
    struct Hud final : Object {
        void Show(const Ref<UIActionRegistry>& registry) {
            actions.On(registry, this,
                       {{"go", &Hud::OnGo},
                        {"go", [](Hud& self) { self.heard.push_back("anything"); }},
                        {"go", [](Hud& self, const std::string& text) { self.heard.push_back(text); }},
                        {"go", [](Hud& self, const std::string& action, const Value& param) {
                             self.heard.push_back(action + (param.IsEmpty() ? "" : " with it"));
                         }}});
            for (const int bonus : {10, 20}) // adds two separate handlers
                actions.On(registry, "win", this, [bonus](Hud& self, int won) { self.OnGo(won + bonus); });
        }
        void OnGo(int number) { heard.push_back(std::to_string(number)); }

        ActionSubscriber actions;
        std::vector<std::string> heard;
    };
    const auto hud = New<Hud>();
    const auto trigger = [&](const char* action, const Value& param = {}) {
        registry->TriggerAction(action, param);
        return std::exchange(hud->heard, {});
    };
    hud->Show(registry);
    EXPECT_THAT(trigger("go"), ElementsAre("anything", "go"));
    EXPECT_THAT(trigger("go", std::string("home")), ElementsAre("anything", "home", "go with it"));
    EXPECT_THAT(trigger("go", ActionParams{5, std::string("steps")}), ElementsAre("5", "anything", "go with it"));
    EXPECT_THAT(trigger("win", 1), ElementsAre("11", "21"));
    hud->Show(registry); // listeners that are already registered aren't added again
    EXPECT_THAT(trigger("go", 7), ElementsAre("7", "anything", "go with it"));
    hud->actions.UnsubscribeAll();
    EXPECT_THAT(trigger("go", 7), IsEmpty());
}

TEST_F(Actions, ReportTheirStateOnceAFrame) {
    static int deferred;
    deferred = 0;
    const auto context = registry->GetActionContext("go");
    context->ContextChangedDeferred.Add([](const Ref<ActionContext>& changed) {
        if (++deferred == 1) changed->SetContext(ActionContextValue::Valid);
    });
    for (int i = 0; i < 3; ++i) registry->SetActionContext("go", ActionContextValue::Spinning);
    registry->Update();
    EXPECT_EQ(deferred, 1);
    registry->Update(); // reports the change that was made during the first update
    registry->Update();
    EXPECT_EQ(deferred, 2);
}

TEST(ActionParams, ComputeTheProgressOfADungeon) {
    EXPECT_EQ((DungeonProgressParam{.TotalEncounters = 4}.Percent()), 0.25f);
    EXPECT_EQ(DungeonProgressParam().Percent(), 0);
    EXPECT_EQ(DungeonProgressParam{.CurrentDistance = 1}.PercentDistance(), 0);
    EXPECT_EQ(SpawnPowerupParam({1, 2, {}, 3}).ToString(), "CardIndex 1 :: Number 2 :: Powerup  :: OrderIndex :: 3");
}

} // namespace Brackwen::Client
