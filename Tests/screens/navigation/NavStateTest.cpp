#include "screens/navigation/NavState.h"

#include "client/fixtures/ClientFixtures.h"
#include "core/events/Subscriber.h"
#include "core/localization/LocalizedString.h"
#include "game/EventDomains.h"

using Qz::DeferredClient::Testing::Log;
using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

// A state that logs when it is entered, updated and left.
class LoggingState final : public NavState {
public:
    LoggingState(std::string name_, Log& log_, bool updateWithChild = false)
        : NavState(New<Container>()), name(std::move(name_)), log(log_) {
        _updateWithChild = updateWithChild;
    }
    std::string name;
    Log& log;
    std::function<void()> whenEntered;

protected:
    void OnEnter(const Ref<Object>& intent) override {
        const auto from = intent.As<LoggingState>();
        log.push_back(name + " entered" + (from ? " from " + from->name : intent ? " with an intent" : ""));
        if (whenEntered) whenEntered();
    }
    void OnLeave() override { log.push_back(name + " left"); }
    void OnUpdate(float) override { log.push_back(name + " updated"); }
};

struct NavStateTest : testing::Test {
    Log log;
    Ref<LoggingState> root = New<LoggingState>("root", log, true), login = New<LoggingState>("login", log),
                      lobby = New<LoggingState>("lobby", log), map = New<LoggingState>("map", log);
    NavStateTest() {
        root->AddTransition("enter_login", login);
        root->AddTransition("enter_lobby", lobby);
        lobby->SetDefaultTransition("show_map", map);
    }
    Log Update() {
        root->Update(0);
        return std::exchange(log, {});
    }
};

} // namespace

TEST_F(NavStateTest, EntersTheLastRequestedStateAndItsDefaultChild) {
    Subscriber subscriber;
    Log transitions;
    subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), [&](const NavStateTransitionEvent& event) {
        transitions.push_back(event.PreviousTransition + " > " + event.Transition);
    });
    root->DoTransition("enter_lobby");
    root->DoTransition("ENTER_LOGIN", LocalizedString::Empty());
    EXPECT_EQ(root->ActiveNavState(), root);
    EXPECT_THAT(Update(), ElementsAre("root entered", "login entered with an intent", "root updated", "login updated"));

    root->DoTransition("enter_lobby");
    EXPECT_THAT(Update(), ElementsAre("login left", "lobby entered from root", "root updated", "map entered from lobby",
                                      "map updated"));
    EXPECT_EQ(root->ActiveNavState(), map);
    root->DoTransition("enter_login");
    EXPECT_THAT(Update(),
                ElementsAre("map left", "lobby left", "login entered from root", "root updated", "login updated"));
    EXPECT_THAT(transitions,
                ElementsAre(" > ENTER_LOGIN", "ENTER_LOGIN > enter_lobby", " > default", "enter_lobby > enter_login"));
}

TEST_F(NavStateTest, TransitionsRequestedOnEnterReplaceTheDefault) {
    const auto quests = New<LoggingState>("quests", log);
    lobby->AddTransition("show_quests", quests);
    lobby->whenEntered = [&] { lobby->DoTransition("show_quests"); };
    root->DoTransition("enter_lobby");
    Update();
    EXPECT_EQ(root->ActiveNavState(), quests);
}

TEST_F(NavStateTest, RejectsUnknownAndDuplicateTransitionNames) {
    try {
        root->DoTransition("enter_shop");
        FAIL();
    } catch (const TransitionNotFoundException& e) {
        EXPECT_EQ(e.Message(), "Failed to find transition: enter_shop");
    }
    EXPECT_THROW(root->AddTransition("Enter_Login", map), ArgumentException);
}

} // namespace Brackwen::Client
