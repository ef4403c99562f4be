#include "core/events/EventFixtures.h"

#include "core/logging/BufferedChannelLogger.h"
#include "core/logging/QzLogger.h"

namespace Qz::Core::Testing {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class DispatcherTest : public testing::Test {
protected:
    Ref<Ear> MakeEar(std::string name, int64_t order = 0) { return New<Ear>(log, std::move(name), order); }
    Log Hear(const std::function<void()>& action) {
        log.clear();
        action();
        return std::exchange(log, {});
    }
    Log HearScore() {
        return Hear([&] { PublishGlobal(dispatcher, Scored{1}); });
    }

    const Type& scored = TypeOf<Scored>();
    const Type& named = TypeOf<Named>();
    Ref<DirectEventDispatcher> dispatcher = New<DirectEventDispatcher>();
    Ref<Player> player = New<Player>(dispatcher);
    Log log;
};

TEST_F(DispatcherTest, ServesOneKindAfterTheOther) {
    const Ref<Ear> global = MakeEar("global"), scoped = MakeEar("scoped"), all = MakeEar("all"), one = MakeEar("three");
    dispatcher->SubscribeGlobal(scored, global);
    dispatcher->Subscribe(scored, player, scoped);
    dispatcher->SubscribeAll(all);
    for (int time = 0; time < 2; ++time) { // the second time changes nothing
        dispatcher->SubscribeGlobal(scored, one);
        dispatcher->Subscribe(scored, player, one);
        dispatcher->SubscribeAll(one);
    }

    EXPECT_THAT(Hear([&] { Publish(player, Scored{1}); }),
                ElementsAre("all", "three", "scoped", "three", "global", "three"));
    EXPECT_THAT(HearScore(), ElementsAre("all", "three", "global", "three"));
    EXPECT_THAT(Hear([&] { Publish(player, Named{}); }), ElementsAre("all", "three"));
    EXPECT_THAT(Hear([&] { Publish(dispatcher, New<Player>(), Scored{1}); }),
                ElementsAre("all", "three", "global", "three"));

    dispatcher->Unsubscribe(scored, player, scoped);
    dispatcher->UnsubscribeAll(one);
    EXPECT_THAT(Hear([&] { Publish(player, Scored{1}); }), ElementsAre("all", "global"));
}

TEST_F(DispatcherTest, KeepsTheOrderThroughRemovals) {
    const Ref<Ear> a = MakeEar("a"), b = MakeEar("b"), c = MakeEar("c"), d = MakeEar("d");
    const Ref<Ear> third = MakeEar("3", 3), first = MakeEar("-1", -1);
    for (const auto& ear : {third, a, b, c, first, d}) dispatcher->SubscribeGlobal(scored, ear);
    EXPECT_THAT(HearScore(), ElementsAre("-1", "a", "b", "c", "d", "3"));
    dispatcher->UnsubscribeGlobal(scored, b);
    EXPECT_THAT(HearScore(), ElementsAre("-1", "a", "c", "d", "3"));
    dispatcher->SubscribeGlobal(scored, b);
    EXPECT_THAT(HearScore(), ElementsAre("-1", "a", "c", "d", "b", "3"));
}

TEST_F(DispatcherTest, ForgetsTheDead) {
    Ref<Ear> late = MakeEar("late");
    dispatcher->SubscribeGlobal(scored, late);
    for (int i = 0; i < 1000; ++i) {
        const Ref<Ear> ear = MakeEar("gone");
        dispatcher->Subscribe(scored, New<Player>(), ear);
        dispatcher->SubscribeGlobal(scored, ear);
    }
    EXPECT_THAT(HearScore(), ElementsAre("late"));
}

// DirectEventDispatcher.h explains which changes take effect during a dispatch, and which ones after it.
TEST_F(DispatcherTest, AppliesChangesImmediatelyOrWhenAllIsDelivered) {
    const Ref<Ear> all = MakeEar("all"), global = MakeEar("global"), other = MakeEar("other");
    dispatcher->SubscribeAll(all);
    dispatcher->SubscribeGlobal(scored, global);

    all->onNext = [&](auto&) { dispatcher->SubscribeGlobal(scored, other); };
    EXPECT_THAT(HearScore(), ElementsAre("all", "global", "other"));

    all->onNext = [&](auto&) { dispatcher->UnsubscribeAll(all), dispatcher->UnsubscribeAll(other); };
    EXPECT_THAT(HearScore(), ElementsAre("all", "global", "other"));
    EXPECT_THAT(HearScore(), ElementsAre("global"));

    global->onNext = [&](auto&) {
        dispatcher->SubscribeAll(all);
        dispatcher->SubscribeGlobal(scored, other);
        dispatcher->Subscribe(named, player, other);
        Publish(player, Named{}); // only the scoped change has taken effect
    };
    EXPECT_THAT(HearScore(), ElementsAre("global", "other"));
    EXPECT_THAT(HearScore(), ElementsAre("all", "global", "other"));
}

TEST_F(DispatcherTest, AppliesQueuedChangesKindByKind) {
    const Ref<Ear> ear = MakeEar("ear");
    dispatcher->SubscribeGlobal(scored, ear);
    ear->onNext = [&](auto&) {
        dispatcher->SubscribeGlobal(named, ear);
        dispatcher->UnsubscribeAll(ear);
    };
    HearScore();
    EXPECT_THAT(HearScore(), IsEmpty());
    EXPECT_THAT(Hear([&] { PublishGlobal(dispatcher, Named{}); }), ElementsAre("ear"));
}

TEST_F(DispatcherTest, LeavingAllSparesWhatIsSubscribedAfterIt) {
    const Ref<Ear> all = MakeEar("all"), ear = MakeEar("ear");
    dispatcher->SubscribeAll(all);
    dispatcher->SubscribeGlobal(scored, ear);
    dispatcher->SubscribeGlobal(named, ear);
    all->onNext = [&](auto&) { // the first is queued, the second done immediately
        dispatcher->UnsubscribeAll(ear);
        dispatcher->SubscribeGlobal(scored, ear);
    };
    HearScore();
    EXPECT_THAT(HearScore(), ElementsAre("all", "ear"));
    EXPECT_THAT(Hear([&] { PublishGlobal(dispatcher, Named{}); }), ElementsAre("all"));
}

TEST_F(DispatcherTest, TheLastWordCounts) {
    const Ref<Ear> all = MakeEar("all"), global = MakeEar("global"), ear = MakeEar("ear");
    dispatcher->SubscribeAll(all);
    dispatcher->SubscribeGlobal(named, global);
    global->onNext = [&](auto&) { dispatcher->SubscribeGlobal(scored, ear); }; // queued
    all->onNext = [&](auto&) {
        PublishGlobal(dispatcher, Named{});
        dispatcher->UnsubscribeGlobal(scored, ear); // immediately
    };
    HearScore();
    EXPECT_THAT(HearScore(), ElementsAre("all"));
}

TEST_F(DispatcherTest, RecoversFromAFailure) {
    const Ref<Ear> all = MakeEar("all"), global = MakeEar("global"), other = MakeEar("other");
    dispatcher->SubscribeAll(all);
    dispatcher->SubscribeGlobal(scored, global);
    all->onNext = [&](auto&) {
        dispatcher->SubscribeAll(other);
        throw FormatException("by a subscriber");
    };
    EXPECT_THROW(HearScore(), FormatException);
    EXPECT_THAT(HearScore(), ElementsAre("all", "other", "global"));
}

TEST_F(DispatcherTest, EndsTheDispatchWhenEverybodyIsRemoved) {
    const Ref<Ear> a = MakeEar("a"), b = MakeEar("b"), later = MakeEar("later");
    auto group = PublishGlobalEventGroup(dispatcher, Named{});
    for (const auto& ear : {a, b}) dispatcher->SubscribeAll(ear), dispatcher->SubscribeGlobal(scored, ear);
    a->onNext = [&](auto&) {
        dispatcher->SubscribeAll(b); // queued, and then dropped by RemoveAllSubscriptions
        dispatcher->RemoveAllSubscriptions();
        dispatcher->SubscribeAll(later);
    };
    EXPECT_THAT(HearScore(), ElementsAre("a"));
    later->onNext = [&](const Ref<Event>& event) { EXPECT_EQ(event->Parent(), nullptr); };
    EXPECT_THAT(HearScore(), ElementsAre("later"));
}

TEST_F(DispatcherTest, SurvivesItsOwner) {
    const Ref<Ear> a = MakeEar("a"), b = MakeEar("b");
    dispatcher->SubscribeGlobal(scored, a);
    dispatcher->SubscribeGlobal(scored, b);
    a->onNext = [&](auto&) { dispatcher = nullptr; };
    EXPECT_THAT(Hear([&] { dispatcher->Publish(Event::Create(Scored{1})); }), ElementsAre("a", "b"));
}

TEST_F(DispatcherTest, GroupsEvents) {
    const Ref<Ear> ear = MakeEar("ear");
    dispatcher->SubscribeAll(ear);
    const auto parentOf = [&](const std::function<void()>& action) {
        Ref<Event> parent;
        ear->onNext = [&](const Ref<Event>& event) { parent = event->Parent(); };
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

    outer.Dispose(); // each ends its own group, whichever is innermost
    EXPECT_EQ(parentOf(score), "inner");
    inner.Dispose();
    inner.Dispose();
    EXPECT_EQ(parentOf(score), "none");

    ear->onNext = [](auto&) { throw FormatException(); };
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
