#include "slots/events/EventSystem.h"

namespace ZodaDerira2::Testing {
namespace {

struct Listener : Object {
    explicit Listener(Ref<EventSystem> events) : group(std::move(events)) {}
    void OnEvent(const Value& data) {
        received += data.ToString();
        if (const auto now = std::exchange(onNextEvent, nullptr)) now();
    }
    void OnEventWithoutData() { received += "."; }

    std::string received;
    std::function<void()> onNextEvent;
    EventsGroup group;
};

TEST(EventSystemTest, IdentifiesHandlersByObjectAndMethod) {
    const auto events = New<EventSystem>();
    const auto a = New<Listener>(events), b = New<Listener>(events);
    for (int i = 0; i < 2; ++i) events->RegisterEvent("E", HandlerOf(a.Get(), &Listener::OnEvent));
    events->RegisterEvent("E", HandlerOf(a.Get(), &Listener::OnEventWithoutData));
    events->RegisterEvent(CoreEvents::DO_SPIN, HandlerOf(b.Get(), &Listener::OnEvent));
    events->DispatchEvent("E", 1);
    events->DispatchEvent("DO_SPIN", 2);
    EXPECT_EQ(a->received, "1.");
    EXPECT_EQ(b->received, "2");
    events->UnRegisterEvent("E", HandlerOf(a.Get(), &Listener::OnEventWithoutData));
    events->DispatchEvent("E", 3);
    EXPECT_EQ(a->received, "1.3");
    events->UnRegisterAll(*a);
    EXPECT_FALSE(events->EventHasRegistration("E"));
    EXPECT_TRUE(events->EventHasRegistration("DO_SPIN"));
}

TEST(EventSystemTest, RegistrationsDuringAnEventApplyToTheNextEvent) {
    const auto events = New<EventSystem>();
    const auto a = New<Listener>(events);
    auto b = New<Listener>(events), c = New<Listener>(events);
    a->group.RegisterEvent("E", HandlerOf(a.Get(), &Listener::OnEvent));
    b->group.RegisterEvent("E", HandlerOf(b.Get(), &Listener::OnEvent));
    a->onNextEvent = [&] {
        b->group.UnRegisterAll();
        c->group.RegisterEvent("E", HandlerOf(c.Get(), &Listener::OnEvent));
        events->DispatchEvent("E", 2);
    };
    events->DispatchEvent("E", 1);
    EXPECT_EQ(a->received + " " + b->received + " " + c->received, "12 1 2");
    c = nullptr; // destroying a listener unregisters its handlers
    events->DispatchEvent("E", 3);
    EXPECT_EQ(a->received, "123");
}

TEST(EventSystemTest, AnEventThatCausesItselfFails) {
    const auto events = New<EventSystem>();
    const auto a = New<Listener>(events);
    a->group.RegisterEvent("E", HandlerOf(a.Get(), &Listener::OnEvent));
    const std::function<void()> repeat = [&] {
        a->onNextEvent = repeat;
        events->DispatchEvent("E");
    };
    EXPECT_THROW(repeat(), InvalidOperationException);
    a->onNextEvent = nullptr;
    events->DispatchEvent("E"); // other events still work
}

// If a script copies an object that has a strategy, the copy belongs to no machine and has no event system.
TEST(EventSystemTest, AGroupWithoutAnEventSystemIsDestroyedSafely) {
    const auto alone = New<Listener>(nullptr);
    EXPECT_THROW(alone->group.RegisterEvent("E", HandlerOf(alone.Get(), &Listener::OnEvent)), NullReferenceException);
}

} // namespace
} // namespace ZodaDerira2::Testing
