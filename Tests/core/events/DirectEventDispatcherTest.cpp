#include "core/events/EventFixtures.h"

#include "core/logging/BufferedChannelLogger.h"
#include "core/logging/QzLogger.h"

namespace Qz::Core::Testing {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class DispatcherTest : public testing::Test {
protected:
    Ref<RecordingSubscriber> MakeSubscriber(std::string name, int64_t order = 0) {
        return New<RecordingSubscriber>(log, std::move(name), order);
    }
    Log RecordCalls(const std::function<void()>& action) {
        log.clear();
        action();
        return std::exchange(log, {});
    }
    Log PublishScore() {
        return RecordCalls([&] { PublishGlobal(dispatcher, Scored{1}); });
    }

    const Type& scored = TypeOf<Scored>();
    const Type& named = TypeOf<Named>();
    Ref<DirectEventDispatcher> dispatcher = New<DirectEventDispatcher>();
    Ref<Player> player = New<Player>(dispatcher);
    Log log;
};

TEST_F(DispatcherTest, CallsSubscribersForAllEventsThenScopedThenGlobalOnes) {
    const Ref<RecordingSubscriber> global = MakeSubscriber("global"), scoped = MakeSubscriber("scoped"),
                                   all = MakeSubscriber("all"), three = MakeSubscriber("three");
    dispatcher->SubscribeGlobal(scored, global);
    dispatcher->Subscribe(scored, player, scoped);
    dispatcher->SubscribeAll(all);
    for (int time = 0; time < 2; ++time) { // subscribing a second time has no effect
        dispatcher->SubscribeGlobal(scored, three);
        dispatcher->Subscribe(scored, player, three);
        dispatcher->SubscribeAll(three);
    }

    EXPECT_THAT(RecordCalls([&] { Publish(player, Scored{1}); }),
                ElementsAre("all", "three", "scoped", "three", "global", "three"));
    EXPECT_THAT(PublishScore(), ElementsAre("all", "three", "global", "three"));
    EXPECT_THAT(RecordCalls([&] { Publish(player, Named{}); }), ElementsAre("all", "three"));
    EXPECT_THAT(RecordCalls([&] { Publish(dispatcher, New<Player>(), Scored{1}); }),
                ElementsAre("all", "three", "global", "three"));

    dispatcher->Unsubscribe(scored, player, scoped);
    dispatcher->UnsubscribeAll(three);
    EXPECT_THAT(RecordCalls([&] { Publish(player, Scored{1}); }), ElementsAre("all", "global"));
}

TEST_F(DispatcherTest, KeepsTheOrderOfSubscribersAfterRemovals) {
    const Ref<RecordingSubscriber> a = MakeSubscriber("a"), b = MakeSubscriber("b"), c = MakeSubscriber("c"),
                                   d = MakeSubscriber("d");
    const Ref<RecordingSubscriber> third = MakeSubscriber("3", 3), first = MakeSubscriber("-1", -1);
    for (const auto& subscriber : {third, a, b, c, first, d}) dispatcher->SubscribeGlobal(scored, subscriber);
    EXPECT_THAT(PublishScore(), ElementsAre("-1", "a", "b", "c", "d", "3"));
    dispatcher->UnsubscribeGlobal(scored, b);
    EXPECT_THAT(PublishScore(), ElementsAre("-1", "a", "c", "d", "3"));
    dispatcher->SubscribeGlobal(scored, b);
    EXPECT_THAT(PublishScore(), ElementsAre("-1", "a", "c", "d", "b", "3"));
}

TEST_F(DispatcherTest, SkipsDestroyedSubscribers) {
    Ref<RecordingSubscriber> late = MakeSubscriber("late");
    dispatcher->SubscribeGlobal(scored, late);
    for (int i = 0; i < 1000; ++i) {
        const Ref<RecordingSubscriber> subscriber = MakeSubscriber("gone");
        dispatcher->Subscribe(scored, New<Player>(), subscriber);
        dispatcher->SubscribeGlobal(scored, subscriber);
    }
    EXPECT_THAT(PublishScore(), ElementsAre("late"));
}

// DirectEventDispatcher.h explains which changes take effect immediately and which ones after the dispatch.
TEST_F(DispatcherTest, AppliesSubscriptionChangesImmediatelyOrAfterTheDispatch) {
    const Ref<RecordingSubscriber> all = MakeSubscriber("all"), global = MakeSubscriber("global"),
                                   other = MakeSubscriber("other");
    dispatcher->SubscribeAll(all);
    dispatcher->SubscribeGlobal(scored, global);

    all->onNext = [&](auto&) { dispatcher->SubscribeGlobal(scored, other); };
    EXPECT_THAT(PublishScore(), ElementsAre("all", "global", "other"));

    all->onNext = [&](auto&) { dispatcher->UnsubscribeAll(all), dispatcher->UnsubscribeAll(other); };
    EXPECT_THAT(PublishScore(), ElementsAre("all", "global", "other"));
    EXPECT_THAT(PublishScore(), ElementsAre("global"));

    global->onNext = [&](auto&) {
        dispatcher->SubscribeAll(all);
        dispatcher->SubscribeGlobal(scored, other);
        dispatcher->Subscribe(named, player, other);
        Publish(player, Named{}); // of these subscriptions, only the scoped one is active yet
    };
    EXPECT_THAT(PublishScore(), ElementsAre("global", "other"));
    EXPECT_THAT(PublishScore(), ElementsAre("all", "global", "other"));
}

TEST_F(DispatcherTest, AppliesQueuedUnsubscribeAllBeforeGlobalSubscriptions) {
    const Ref<RecordingSubscriber> subscriber = MakeSubscriber("subscriber");
    dispatcher->SubscribeGlobal(scored, subscriber);
    subscriber->onNext = [&](auto&) {
        dispatcher->SubscribeGlobal(named, subscriber);
        dispatcher->UnsubscribeAll(subscriber);
    };
    PublishScore();
    EXPECT_THAT(PublishScore(), IsEmpty());
    EXPECT_THAT(RecordCalls([&] { PublishGlobal(dispatcher, Named{}); }), ElementsAre("subscriber"));
}

TEST_F(DispatcherTest, QueuedUnsubscribeAllKeepsLaterSubscriptions) {
    const Ref<RecordingSubscriber> all = MakeSubscriber("all"), subscriber = MakeSubscriber("subscriber");
    dispatcher->SubscribeAll(all);
    dispatcher->SubscribeGlobal(scored, subscriber);
    dispatcher->SubscribeGlobal(named, subscriber);
    all->onNext = [&](auto&) { // UnsubscribeAll is queued, but SubscribeGlobal takes effect immediately
        dispatcher->UnsubscribeAll(subscriber);
        dispatcher->SubscribeGlobal(scored, subscriber);
    };
    PublishScore();
    EXPECT_THAT(PublishScore(), ElementsAre("all", "subscriber"));
    EXPECT_THAT(RecordCalls([&] { PublishGlobal(dispatcher, Named{}); }), ElementsAre("all"));
}

TEST_F(DispatcherTest, LaterUnsubscribeCancelsAQueuedSubscription) {
    const Ref<RecordingSubscriber> all = MakeSubscriber("all"), global = MakeSubscriber("global"),
                                   subscriber = MakeSubscriber("subscriber");
    dispatcher->SubscribeAll(all);
    dispatcher->SubscribeGlobal(named, global);
    global->onNext = [&](auto&) { dispatcher->SubscribeGlobal(scored, subscriber); }; // this subscription is queued
    all->onNext = [&](auto&) {
        PublishGlobal(dispatcher, Named{});
        dispatcher->UnsubscribeGlobal(scored, subscriber); // takes effect immediately
    };
    PublishScore();
    EXPECT_THAT(PublishScore(), ElementsAre("all"));
}

TEST_F(DispatcherTest, AppliesQueuedChangesAfterASubscriberThrows) {
    const Ref<RecordingSubscriber> all = MakeSubscriber("all"), global = MakeSubscriber("global"),
                                   other = MakeSubscriber("other");
    dispatcher->SubscribeAll(all);
    dispatcher->SubscribeGlobal(scored, global);
    all->onNext = [&](auto&) {
        dispatcher->SubscribeAll(other);
        throw FormatException("by a subscriber");
    };
    EXPECT_THROW(PublishScore(), FormatException);
    EXPECT_THAT(PublishScore(), ElementsAre("all", "other", "global"));
}

TEST_F(DispatcherTest, RemoveAllSubscriptionsEndsTheDispatch) {
    const Ref<RecordingSubscriber> a = MakeSubscriber("a"), b = MakeSubscriber("b"), later = MakeSubscriber("later");
    auto group = PublishGlobalEventGroup(dispatcher, Named{});
    for (const auto& subscriber : {a, b})
        dispatcher->SubscribeAll(subscriber), dispatcher->SubscribeGlobal(scored, subscriber);
    a->onNext = [&](auto&) {
        dispatcher->SubscribeAll(b); // queued, and then dropped by RemoveAllSubscriptions
        dispatcher->RemoveAllSubscriptions();
        dispatcher->SubscribeAll(later);
    };
    EXPECT_THAT(PublishScore(), ElementsAre("a"));
    later->onNext = [&](const Ref<Event>& event) { EXPECT_EQ(event->Parent(), nullptr); };
    EXPECT_THAT(PublishScore(), ElementsAre("later"));
}

TEST_F(DispatcherTest, StaysAliveUntilTheDispatchEnds) {
    const Ref<RecordingSubscriber> a = MakeSubscriber("a"), b = MakeSubscriber("b");
    dispatcher->SubscribeGlobal(scored, a);
    dispatcher->SubscribeGlobal(scored, b);
    a->onNext = [&](auto&) { dispatcher = nullptr; };
    EXPECT_THAT(RecordCalls([&] { dispatcher->Publish(Event::Create(Scored{1})); }), ElementsAre("a", "b"));
}

TEST_F(DispatcherTest, EventsBelongToTheInnermostGroup) {
    const Ref<RecordingSubscriber> subscriber = MakeSubscriber("subscriber");
    dispatcher->SubscribeAll(subscriber);
    const auto parentOf = [&](const std::function<void()>& action) {
        Ref<Event> parent;
        subscriber->onNext = [&](const Ref<Event>& event) { parent = event->Parent(); };
        action();
        return parent ? parent->EventData<Named>().name : "none";
    };
    const auto score = [&] { PublishGlobal(dispatcher, Scored{1}); };

    auto outer = PublishEventGroup(dispatcher, player, Named{"outer"});
    EventGroupScope inner;
    EXPECT_EQ(parentOf([&] { inner = PublishGlobalEventGroup(dispatcher, Named{"inner"}); }), "outer");
    EXPECT_EQ(parentOf(score), "inner");
    const Ref<Event> own = Event::Create(Scored{1}, {}, Event::Create(Named{"own"}));
    EXPECT_EQ(parentOf([&] { dispatcher->Publish(own); }), "own");

    outer.Dispose(); // each scope ends its own group, even if it isn't the innermost
    EXPECT_EQ(parentOf(score), "inner");
    inner.Dispose();
    inner.Dispose();
    EXPECT_EQ(parentOf(score), "none");

    subscriber->onNext = [](auto&) { throw FormatException(); };
    EXPECT_THROW((void)PublishGlobalEventGroup(dispatcher, Named{"never"}), FormatException);
    EXPECT_EQ(parentOf(score), "none");
}

TEST_F(DispatcherTest, PublishesNothingWithoutADispatcher) {
    const Ref<DirectEventDispatcher> none;
    PublishGlobal(none, Scored{1});
    Publish(New<Player>(), Scored{1});
    Publish(Ref<Player>(), Scored{1});
    EventGroupScope empty = PublishGlobalEventGroup(none, Scored{1});
    empty.Dispose();
}

TEST_F(DispatcherTest, TracesEveryEvent) {
    const auto trace = New<Utils::BufferedChannelLogger>(LoggingLevel::Debug);
    const Ref<IChannelLogger> before = std::exchange(QzLogger::DefaultLogger, trace);
    const Ref<Event> event = Event::Create(Named{"Ann"});
    dispatcher->Publish(event);
    QzLogger::DefaultLogger = before;

    std::vector<std::string> lines;
    trace->Foreach(
        [&](const auto& entry) { lines.push_back(entry.Category + ' ' + TextOf(entry.Level) + ' ' + entry.Message); });
    EXPECT_THAT(lines, ElementsAre("EventPublishSpam Debug PUBLISH EVENT " + event->ToString()));
}

} // namespace
} // namespace Qz::Core::Testing
