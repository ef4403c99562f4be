#include "core/events/EventDomain.h"

#include "core/events/EventFixtures.h"
#include "core/events/Subscriber.h"

#include <thread>

namespace Qz::Core::Testing {
namespace {

using testing::ElementsAre;

class EventDomainTest : public testing::Test {
protected:
    int PublishAndCount() {
        heard = 0;
        PublishGlobal(domain, Scored{1});
        return heard;
    }
    void Listen() {
        subscriber.SubscribeGlobal(domain, [this](const Scored&) { ++heard; });
    }

    Ref<EventDomain> domain = New<EventDomain>("meta");
    Subscriber subscriber;
    int heard = 0;
};

TEST_F(EventDomainTest, HasADispatcherForEachThread) {
    Listen();
    const Ref<DirectEventDispatcher> here = domain->Dispatcher();
    WeakRef<DirectEventDispatcher> there;
    std::thread([&] {
        there = domain->Dispatcher();
        EXPECT_NE(domain->Dispatcher(), here);
        EXPECT_EQ(PublishAndCount(), 0);
        subscriber.UnsubscribeGlobal(domain);
        EXPECT_TRUE(there.IsAlive());
    }).join();
    EXPECT_FALSE(there.IsAlive()); // destroyed together with its thread
    EXPECT_EQ(PublishAndCount(), 1);
}

TEST_F(EventDomainTest, QuarantinedSectionsHaveSeparateDispatchers) {
    Listen();
    const Ref<DirectEventDispatcher> outside = domain->Dispatcher(), given = New<DirectEventDispatcher>();
    {
        auto section = domain->StartQuarantinedSection(given);
        EXPECT_EQ(domain->Dispatcher(), given);
        EXPECT_EQ(PublishAndCount(), 0);
        Listen();
        EXPECT_EQ(PublishAndCount(), 1);
        {
            auto inner = domain->StartQuarantinedSection();
            EXPECT_EQ(PublishAndCount(), 0);
            EXPECT_THAT(domain->Dispatchers(), ElementsAre(domain->Dispatcher(), given, outside));
            EXPECT_NE(domain->ReplaceCurrentDispatcher({}), domain->Dispatcher());
        }
        EXPECT_EQ(PublishAndCount(), 1);
    }
    EXPECT_EQ(domain->Dispatcher(), outside);
    EXPECT_EQ(PublishAndCount(), 1);
    PublishGlobal(given, Scored{1}); // the dispatcher keeps its subscriptions after the section has ended
    EXPECT_EQ(heard, 2);

    auto section = domain->StartQuarantinedSection();
    Listen();
    subscriber.UnsubscribeGlobal(domain); // unsubscribes both inside and outside the section
    EXPECT_EQ(PublishAndCount(), 0);
    section.Dispose();
    EXPECT_EQ(PublishAndCount(), 0);
}

TEST_F(EventDomainTest, EndingASectionEndsItsInnerSections) {
    const Ref<DirectEventDispatcher> outside = domain->Dispatcher();
    auto outer = domain->StartQuarantinedSection();
    auto inner = domain->StartQuarantinedSection();
    outer.Dispose();
    EXPECT_EQ(domain->Dispatcher(), outside);
    auto next = domain->StartQuarantinedSection();
    const Ref<DirectEventDispatcher> active = domain->Dispatcher();
    inner.Dispose();
    outer.Dispose();
    EXPECT_EQ(domain->Dispatcher(), active);
}

TEST_F(EventDomainTest, EndingASectionOnAnotherThreadAborts) {
    EXPECT_DEATH(std::thread([section = domain->StartQuarantinedSection()] {}).join(), "on another thread");
}

TEST_F(EventDomainTest, WorksInDestructorsOfStaticObjects) {
    struct Late {
        ~Late() {
            Subscriber subscriber;
            subscriber.SubscribeGlobal(domain, [](const Scored&) { std::fputs("heard", stderr); });
            PublishGlobal(domain, Scored{1});
        }
        Ref<EventDomain> domain;
    };
    const auto leave = [&] {
        static Late late{domain};
        PublishGlobal(domain, Scored{1});
        std::exit(0);
    };
    EXPECT_EXIT(leave(), testing::ExitedWithCode(0), "heard");
}

TEST_F(EventDomainTest, ToStringContainsItsName) {
    EXPECT_EQ(domain->ToString(), "Qz.Core.EventDomain(meta)");
    EXPECT_EQ(New<EventDomain>()->ToString(), "Qz.Core.EventDomain");
}

} // namespace
} // namespace Qz::Core::Testing
