#include "core/weak/WeakEvent.h"

#include "runtime/types/Delegate.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Qz::Core {
namespace {

using testing::ElementsAre;

// The calls that the listeners have received, in order.
std::vector<std::string> sHeard;

class Listener : public Object {
public:
    explicit Listener(std::string name) : _name(std::move(name)) {}
    void Hear(int number) { sHeard.push_back(_name + std::to_string(number)); }
    void Undo() { sHeard.push_back("undo " + _name); }

private:
    std::string _name;
};

class WeakEventTest : public testing::Test {
protected:
    WeakEventTest() { sHeard.clear(); }

    Ref<Listener> ann = New<Listener>("ann");
    Ref<Listener> bob = New<Listener>("bob");
    WeakEvent<int> event;
};

TEST_F(WeakEventTest, CallsListenersThatStillExist) {
    const WeakAction<int> annHears{ann, &Listener::Hear};
    event.Invoke(0);
    event.Add(annHears);
    event.Add({bob, [](Listener& self, int number) { self.Hear(number * 10); }});
    event.Add([](int number) { sHeard.push_back("all" + std::to_string(number)); });
    event.Add(annHears);
    event.Invoke(1);
    EXPECT_THAT(sHeard, ElementsAre("ann1", "bob10", "all1", "ann1"));

    sHeard.clear();
    bob = nullptr;
    EXPECT_TRUE(event.Remove(annHears));
    const WeakAction<int> another{ann, &Listener::Hear};
    EXPECT_FALSE(event.Remove(another));
    event.Invoke(2);
    EXPECT_THAT(sHeard, ElementsAre("all2", "ann2"));
    EXPECT_EQ(event.Count(), 2);
}

TEST_F(WeakEventTest, HandlersCanBeAddedAndRemovedDuringInvoke) {
    Ref<WeakToken> token = New<WeakToken>();
    event.Add(WeakAction<int>::Unsafe([&](int) {
                  token->Invoke(); // removes this handler and the next one
                  event.Add({bob, &Listener::Hear});
              }),
              token);
    event.Add([](int) { sHeard.push_back("removed"); }, token);
    event.Add({ann, &Listener::Hear});
    event.Invoke(1);
    EXPECT_THAT(sHeard, ElementsAre("ann1"));
    event.Invoke(2);
    EXPECT_THAT(sHeard, ElementsAre("ann1", "ann2", "bob2"));
}

TEST_F(WeakEventTest, EventCanBeDestroyedDuringInvoke) {
    struct Owner : Object {
        WeakEvent<std::string> event;
    };
    Ref<Owner> owner = New<Owner>();
    owner->event.Add(
        WeakAction<std::string>::Unsafe([&, own = std::string("own, long enough to be allocated")](std::string) {
            owner = nullptr;
            sHeard.push_back(own);
        }));
    owner->event.Add([](std::string text) { sHeard.push_back(text); });
    owner->event.Invoke("given, long enough to be allocated");
    EXPECT_THAT(sHeard, ElementsAre("own, long enough to be allocated", "given, long enough to be allocated"));
}

TEST_F(WeakEventTest, StopsAtTheFirstException) {
    event.Add([](int) { throw FormatException(); });
    event.Add({ann, &Listener::Hear});
    EXPECT_THROW(event.Invoke(1), FormatException);
    EXPECT_THAT(sHeard, ElementsAre());
}

TEST_F(WeakEventTest, RejectsNullActionsAndTargets) {
    const std::pair<std::string, std::function<void()>> cases[] = {
        {"action", [&] { event.Add({}); }},
        {"target", [] { WeakAction<int>(Ref<Listener>(), &Listener::Hear); }},
        {"action", [&] { WeakAction<int>(ann, static_cast<void (*)(Listener&, int)>(nullptr)); }},
        {"func", [&] { WeakFunc<int>(ann, static_cast<int (*)(Listener&)>(nullptr)); }},
        {"target2", [&] { WeakAction<>(ann, Ref<Listener>(), [](Listener&, Listener&) {}); }},
    };
    for (const auto& [name, attempt] : cases) {
        try {
            attempt();
            ADD_FAILURE() << name;
        } catch (const ArgumentNullException& failure) {
            EXPECT_EQ(failure.ParamName(), name);
        }
    }
    EXPECT_THROW(WeakAction<>(static_cast<void (*)()>(nullptr)), InvalidOperationException);
}

TEST_F(WeakEventTest, CallbackRunsOnlyIfAllItsTargetsExist) {
    const WeakFunc<int, int> sum{ann, bob, [extra = 3](Listener&, Listener&, int number) { return number + extra; }};
    EXPECT_EQ(sum.Invoke(4), 7);
    ann = nullptr;
    EXPECT_FALSE(sum.IsAlive());
    EXPECT_EQ(sum.Invoke(4), 0);
}

TEST_F(WeakEventTest, DropsADelegateWhenItsTargetIsDestroyed) {
    event.Add(WeakAction<int>::Unsafe(WeakDelegate(ann, &Listener::Hear)));
    event.Invoke(1);
    EXPECT_THAT(sHeard, ElementsAre("ann1"));
    ann = nullptr;
    EXPECT_EQ(event.Count(), 0);
}

TEST(WeakToken, RunsItsActionsOnceAndInOrder) {
    sHeard.clear();
    Ref<Listener> ann = New<Listener>("ann");
    Ref<WeakToken> token = New<WeakToken>();
    Ref<WeakToken> child = New<WeakToken>();
    Ref<WeakToken> deadChild = New<WeakToken>();
    child->Add([] { sHeard.push_back("child"); });
    deadChild->Add([] { sHeard.push_back("dead child"); });
    token->Add(child);
    token->Add(deadChild);
    deadChild = nullptr;
    token->Add({ann, &Listener::Undo});
    child->Add(token); // the tokens contain each other
    token->Invoke();
    token->Invoke();
    child->Invoke();
    EXPECT_THAT(sHeard, ElementsAre("child", "undo ann"));
}

TEST(WeakToken, KeepsTheRemainingActionsAfterAnException) {
    sHeard.clear();
    static bool sFails;
    sFails = true;
    Ref<WeakToken> token = New<WeakToken>();
    token->Add([] { sHeard.push_back("first"); });
    token->Add([] {
        if (sFails) throw FormatException();
        sHeard.push_back("second");
    });
    token->Add(WeakAction<>::Unsafe([&] { token->Add([] { sHeard.push_back("added"); }); }));
    EXPECT_THROW(token->Invoke(), FormatException);
    sFails = false;
    token->Invoke();
    EXPECT_THAT(sHeard, ElementsAre("first", "second"));
    token->Invoke();
    EXPECT_THAT(sHeard, ElementsAre("first", "second", "added"));
}

TEST(WeakRefCollection, DropsDestroyedElements) {
    using Listeners = WeakRefCollection<WeakRef<Listener>>;
    Ref<Listeners> listeners = New<Listeners>();
    Ref<WeakToken> token = New<WeakToken>();
    Ref<Listener> all[] = {New<Listener>("0"), New<Listener>("1"), New<Listener>("2"), New<Listener>("3")};
    for (const auto& each : all) listeners->Add(each);
    listeners->Add(all[2], token);
    EXPECT_EQ(listeners->Count(), 5);

    all[1] = nullptr;
    EXPECT_EQ(listeners->Count(), 4);
    EXPECT_TRUE(listeners->Contains(all[2]));
    token->Invoke(); // removes only the entry that was added with this token, not the other one for the same element
    EXPECT_TRUE(listeners->Contains(all[2]));
    EXPECT_EQ(listeners->RemoveAll([&](const auto& each) { return each == all[0] || each == all[2]; }), 2);
    EXPECT_FALSE(listeners->Contains(all[2]));
    EXPECT_EQ(listeners->Count(), 1);
}

} // namespace
} // namespace Qz::Core
