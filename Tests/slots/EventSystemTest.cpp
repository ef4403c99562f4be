#include "slots/events/EventSystem.h"

namespace ZodaDerira2::Testing {
namespace {

struct Listener : Object {
    explicit Listener(Ref<EventSystem> events) : group(std::move(events)) {}
    void Hear(const Value& data) {
        heard += data.ToString();
        if (const auto now = std::exchange(during, nullptr)) now();
    }
    void HearNothing() { heard += "."; }

    std::string heard;
    std::function<void()> during;
    EventsGroup group;
};

TEST(EventSystemTest, KnowsHandlersByWhatTheyCall) {
    const auto events = New<EventSystem>();
    const auto a = New<Listener>(events), b = New<Listener>(events);
    for (int i = 0; i < 2; ++i) events->RegisterEvent("E", HandlerOf(a.Get(), &Listener::Hear));
    events->RegisterEvent("E", HandlerOf(a.Get(), &Listener::HearNothing));
    events->RegisterEvent(CoreEvents::DO_SPIN, HandlerOf(b.Get(), &Listener::Hear));
    events->DispatchEvent("E", 1);
    events->DispatchEvent("DO_SPIN", 2);
    EXPECT_EQ(a->heard, "1.");
    EXPECT_EQ(b->heard, "2");
    events->UnRegisterEvent("E", HandlerOf(a.Get(), &Listener::HearNothing));
    events->DispatchEvent("E", 3);
    EXPECT_EQ(a->heard, "1.3");
    events->UnRegisterAll(*a);
    EXPECT_FALSE(events->EventHasRegistration("E"));
    EXPECT_TRUE(events->EventHasRegistration("DO_SPIN"));
}

TEST(EventSystemTest, ChangesOnTheWayCountFromTheNextEventOn) {
    const auto events = New<EventSystem>();
    const auto a = New<Listener>(events);
    auto b = New<Listener>(events), c = New<Listener>(events);
    a->group.RegisterEvent("E", HandlerOf(a.Get(), &Listener::Hear));
    b->group.RegisterEvent("E", HandlerOf(b.Get(), &Listener::Hear));
    a->during = [&] {
        b->group.UnRegisterAll();
        c->group.RegisterEvent("E", HandlerOf(c.Get(), &Listener::Hear));
        events->DispatchEvent("E", 2);
    };
    events->DispatchEvent("E", 1);
    EXPECT_EQ(a->heard + " " + b->heard + " " + c->heard, "12 1 2");
    c = nullptr; // its handlers are unregistered, too
    events->DispatchEvent("E", 3);
    EXPECT_EQ(a->heard, "123");
}

// A script may copy an object with a strategy on it. The copy belongs to no machine.
TEST(EventSystemTest, AGroupWithoutEventsEndsQuietly) {
    const auto alone = New<Listener>(nullptr);
    EXPECT_THROW(alone->group.RegisterEvent("E", HandlerOf(alone.Get(), &Listener::Hear)), NullReferenceException);
}

} // namespace
} // namespace ZodaDerira2::Testing
