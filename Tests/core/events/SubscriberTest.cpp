#include "core/events/Subscriber.h"

#include "core/events/EventFixtures.h"

namespace Qz::Core::Testing {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Hud : public Object {
public:
    explicit Hud(Log& log_) : log(log_) {}
    void OnScored(const Scored& event) { log.push_back("scored " + TextOf(event.points)); }
    void OnScoredBy(const Ref<Player>& sender, const Scored&) { log.push_back(sender ? "by player" : "by nobody"); }
    void OnNamed(const Named& event) { log.push_back(event.name); }

    Log& log;
    std::string name = "hud";
    Ref<DirectEventDispatcher> where;
    Subscriber subscriber;
};

class SubscriberTest : public testing::Test {
protected:
    Log PublishScore(const Ref<Player>& sender = {}) {
        log.clear();
        Publish(dispatcher, sender, Scored{1});
        return std::exchange(log, {});
    }
    // Returns a handler that logs `name`, then calls `then`.
    EventHandler LoggingHandler(
        std::string name, std::function<void()> then = [] {}) {
        return [this, name, then](const Scored&) {
            log.push_back(name);
            then();
        };
    }

    Log log;
    Ref<DirectEventDispatcher> dispatcher = New<DirectEventDispatcher>();
    Ref<Player> player = New<Player>(dispatcher);
    Ref<Hud> hud = New<Hud>(log);
    Subscriber& subscriber = hud->subscriber;
};

TEST_F(SubscriberTest, CallsEveryKindOfHandler) {
    subscriber.SubscribeGlobal(dispatcher, {hud, &Hud::OnScored});
    subscriber.SubscribeGlobal(dispatcher, {hud.Get(), &Hud::OnScoredBy});
    subscriber.SubscribeGlobal(dispatcher, [](const Ref<IEventPublisher>& sender, Scored event) {
        event.points += sender ? 1 : 2; // changes only this handler's copy
    });
    subscriber.SubscribeGlobal(
        dispatcher, {hud, [suffix = std::string("!")](Hud& self, const Scored&) { self.log.push_back(suffix); }});
    subscriber.SubscribeGlobal(dispatcher, [this](const EventGroup<Scored>& group) {
        log.push_back("children: " + TextOf(group.event->Children().size()));
    });
    EXPECT_THAT(PublishScore(player), ElementsAre("children: 0", "!", "by player", "scored 1"));
    EXPECT_THAT(PublishScore(), ElementsAre("children: 0", "!", "by nobody", "scored 1"));

    subscriber.SubscribeGlobal(dispatcher,
                               [this](const Ref<Hud>& payload) { log.push_back("an object's " + payload->name); });
    log.clear();
    PublishGlobal(dispatcher, hud);
    EXPECT_THAT(log, ElementsAre("an object's hud"));

    class Stranger : public Object, public IEventPublisher {
        Ref<DirectEventDispatcher> EventDispatcher() const override { return {}; }
    };
    EXPECT_THROW(Publish(dispatcher, New<Stranger>(), Scored{1}), InvalidCastException);
}

TEST_F(SubscriberTest, CallsScopedHandlersFirstAndEachHandlerOnce) {
    subscriber.SubscribeGlobal(dispatcher, LoggingHandler("global"));
    subscriber.Subscribe(player, LoggingHandler("scoped"));
    EXPECT_THAT(PublishScore(player), ElementsAre("scoped", "global"));
    EXPECT_THAT(PublishScore(New<Player>()), ElementsAre("global"));
}

TEST_F(SubscriberTest, RemovesHandlersThatMatchTheFilter) {
    const Ref<Hud> other = New<Hud>(log);
    const EventHandler closure = LoggingHandler("closure");
    const Ref<DirectEventDispatcher> elsewhere = New<DirectEventDispatcher>();
    const struct {
        const char* what;
        HandlerFilter filter;
        Log remaining;
    } cases[] = {
        {"nothing fits", {TypeOf<Named>(), other.Get()}, {"closure", "scored 1", "scored 1", "by nobody"}},
        {"one function of one listener", {hud.Get(), &Hud::OnScored}, {"closure", "scored 1", "by nobody"}},
        {"a listener", hud.Get(), {"closure", "scored 1"}},
        {"a closure", closure, {"scored 1", "scored 1", "by nobody"}},
        {"a type", TypeOf<Scored>(), {}},
        {"everything", {}, {}},
    };
    for (const auto& [what, filter, remaining] : cases) {
        for (const auto& where : {dispatcher, elsewhere}) {
            subscriber.SubscribeGlobal(where, {hud, &Hud::OnScoredBy});
            subscriber.SubscribeGlobal(where, {hud, &Hud::OnScored});
            subscriber.SubscribeGlobal(where, {other, &Hud::OnScored});
            subscriber.SubscribeGlobal(where, closure);
        }
        subscriber.Subscribe(player, LoggingHandler("scoped"));
        subscriber.UnsubscribeGlobal(dispatcher, filter);
        EXPECT_EQ(PublishScore(), remaining) << what;
        EXPECT_EQ(PublishScore(player).front(), "scoped") << what;

        subscriber.Unsubscribe(player);
        EXPECT_EQ(PublishScore(), remaining) << what;
        log.clear();
        PublishGlobal(elsewhere, Scored{1});
        EXPECT_EQ(log.size(), 4u) << what;

        subscriber.UnsubscribeAll();
        PublishGlobal(elsewhere, Scored{1});
        EXPECT_THAT(PublishScore(), IsEmpty()) << what;
        log.clear();
    }
}

TEST_F(SubscriberTest, SkipsHandlersOfDestroyedListeners) {
    Ref<Hud> other = New<Hud>(log);
    subscriber.SubscribeGlobal(dispatcher, {other, &Hud::OnScored});
    subscriber.SubscribeGlobal(dispatcher, {hud, &Hud::OnScoredBy});
    other->subscriber.SubscribeGlobal(dispatcher, LoggingHandler("other"));
    other = nullptr;
    EXPECT_THAT(PublishScore(), ElementsAre("by nobody"));
}

TEST_F(SubscriberTest, HandlersMayChangeSubscriptionsDuringACall) {
    const auto run = [&](std::function<void()> change) {
        subscriber.UnsubscribeAll();
        subscriber.SubscribeGlobal(dispatcher, LoggingHandler("global"));
        subscriber.Subscribe(player, LoggingHandler("first"));
        auto once = std::make_shared<std::function<void()>>(std::move(change));
        subscriber.Subscribe(player, LoggingHandler("second", [once] {
                                 if (const auto action = std::exchange(*once, {})) action();
                             }));
        Log both = PublishScore(player);
        both.push_back("then");
        for (const std::string& line : PublishScore(player)) both.push_back(line);
        return both;
    };
    EXPECT_THAT(run([&] { subscriber.Subscribe(player, LoggingHandler("new")); }),
                ElementsAre("second", "first", "global", "then", "new", "second", "first", "global"));
    EXPECT_THAT(run([&] {
                    subscriber.Unsubscribe(player);
                    subscriber.Subscribe(player, LoggingHandler("new"));
                }),
                ElementsAre("second", "first", "global", "then", "new", "global"));
    EXPECT_THAT(run([&] { subscriber.UnsubscribeAll(); }), ElementsAre("second", "first", "then"));
    EXPECT_THAT(run([&] {
                    subscriber.UnsubscribeAll();
                    subscriber.SubscribeGlobal(dispatcher, LoggingHandler("new"));
                }),
                ElementsAre("second", "first", "new", "then", "new"));
    EXPECT_THAT(run([&] {
                    subscriber.Unsubscribe(player);
                    subscriber.Subscribe(player, LoggingHandler("new"));
                    Publish(player, Scored{2}); // this nested call has its own list of handlers
                }),
                ElementsAre("second", "global", "first", "global", "then", "new", "global"));
    EXPECT_THROW(run([&] { throw FormatException(); }), FormatException);
    EXPECT_THAT(PublishScore(player), ElementsAre("second", "first", "global"));
}

TEST_F(SubscriberTest, HandlersMayDestroyTheirOwner) {
    Ref<Hud> owner = New<Hud>(log);
    owner->subscriber.SubscribeGlobal(dispatcher, {owner, &Hud::OnScored});
    owner->subscriber.SubscribeGlobal(dispatcher, [&self = *owner](const Scored&) { self.log.push_back("late"); });
    owner->subscriber.SubscribeGlobal(dispatcher, {owner, [&](Hud& self, const Scored&) {
                                                       owner = nullptr;
                                                       self.log.push_back("last"); // the call keeps `self` alive
                                                   }});
    subscriber.SubscribeGlobal(dispatcher, LoggingHandler("next"));
    EXPECT_THAT(PublishScore(), ElementsAre("last", "next"));

    // An owner that is kept alive only by its own handler is destroyed together with the handler.
    WeakRef<Hud> captured;
    {
        const Ref<Hud> self = New<Hud>(log);
        captured = self;
        self->subscriber.SubscribeGlobal(dispatcher, [self](const Scored&) {
            self->subscriber.UnsubscribeGlobal(self->where);
            self->log.push_back("captured");
        });
        self->where = dispatcher;
    }
    EXPECT_THAT(PublishScore(), ElementsAre("next", "captured"));
    EXPECT_FALSE(captured.IsAlive());
}

TEST_F(SubscriberTest, CanSubscribeAgainToAClearedDispatcher) {
    subscriber.SubscribeGlobal(dispatcher, LoggingHandler("before"));
    dispatcher->RemoveAllSubscriptions();
    EXPECT_THAT(PublishScore(), IsEmpty());
    subscriber.SubscribeGlobal(dispatcher, LoggingHandler("after"));
    EXPECT_THAT(PublishScore(), ElementsAre("after"));
}

TEST_F(SubscriberTest, IgnoresEventsPublishedAfterItUnsubscribed) {
    subscriber.SubscribeGlobal(dispatcher,
                               [&](const Scored& event) { log.push_back("first " + TextOf(event.points)); });
    subscriber.SubscribeGlobal(dispatcher, LoggingHandler("leaves", [&] {
                                   subscriber.UnsubscribeAll();
                                   PublishGlobal(dispatcher, Scored{2});
                               }));
    EXPECT_THAT(PublishScore(), ElementsAre("leaves", "first 1"));

    // A handler may also destroy its owner after unsubscribing.
    Ref<Hud> owner = New<Hud>(log);
    owner->subscriber.SubscribeGlobal(dispatcher, [&self = *owner](const Scored&) { self.log.push_back("late"); });
    owner->subscriber.SubscribeGlobal(dispatcher, LoggingHandler("goes", [&] {
                                          owner->subscriber.UnsubscribeAll();
                                          owner = nullptr;
                                      }));
    EXPECT_THAT(PublishScore(), ElementsAre("goes"));
}

TEST_F(SubscriberTest, SubscribersAreCalledInDispatchOrder) {
    struct Ordered : Subscriber {
        explicit Ordered(int64_t order_) : order(order_) {}
        int64_t DispatchOrder() const override { return order; }
        int64_t order;
    };
    std::vector<std::unique_ptr<Subscriber>> owners;
    for (const int32_t id : {3, 1, 2}) {
        owners.push_back(std::make_unique<Ordered>(id));
        owners.back()->SubscribeGlobal(dispatcher, LoggingHandler(TextOf(id)));
    }
    EXPECT_THAT(PublishScore(), ElementsAre("1", "2", "3"));
}

} // namespace
} // namespace Qz::Core::Testing
