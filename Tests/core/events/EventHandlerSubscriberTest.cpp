#include "core/events/EventHandlerSubscriber.h"

#include "core/events/EventFixtures.h"

namespace Qz::Core::Testing {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Greeter : public Object, public IEventHandler<Scored>, public IEventHandler<Named> {
public:
    Greeter(Log& log, std::string name) : _log(log), _name(std::move(name)) {}
    void OnEvent(const Ref<IEventPublisher>& sender, const Scored&) override {
        _log.push_back(_name + (sender ? " hears a player" : " hears"));
    }
    void OnEvent(const Ref<IEventPublisher>&, const Named& event) override { _log.push_back(_name + event.name); }

private:
    Log& _log;
    std::string _name;
};

TEST(EventHandlerSubscriber, SubscribesAllItsHandlersToEachDispatcher) {
    Log log;
    const auto publishTo = [&](const Ref<DirectEventDispatcher>& dispatcher) {
        log.clear();
        PublishGlobal(dispatcher, Scored{1});
        return log;
    };
    const Ref<DirectEventDispatcher> first = New<DirectEventDispatcher>(), second = New<DirectEventDispatcher>();
    const Ref<EventHandlerSubscriber> set = New<EventHandlerSubscriber>();
    const Ref<Greeter> ann = New<Greeter>(log, "Ann");

    set->RegisterHandler<Scored>(ann);
    set->RegisterHandler<Named>(ann);
    set->SubscribeToDispatcher(first);
    set->SubscribeToDispatcher(first);
    set->SubscribeToDispatcher(New<DirectEventDispatcher>()); // this dispatcher is destroyed immediately
    set->RegisterHandler<Scored>(New<Greeter>(log, "Bob"));
    set->RegisterHandler<Scored>(ann);
    set->SubscribeToDispatcher(second);
    for (const auto& dispatcher : {first, second})
        EXPECT_THAT(publishTo(dispatcher), ElementsAre("Ann hears", "Bob hears", "Ann hears"));

    set->RemoveHandler<Scored>(ann);
    EXPECT_THAT(publishTo(first), ElementsAre("Bob hears", "Ann hears"));
    set->RemoveHandler<Scored>(ann);
    set->RemoveHandler<Scored>(ann);
    Publish(second, New<Player>(), Scored{1});
    EXPECT_EQ(log.back(), "Bob hears a player");

    set->UnsubscribeFromDispatcher(first);
    set->UnsubscribeFromDispatcher(first);
    EXPECT_THAT(publishTo(first), IsEmpty());
    EXPECT_THAT(publishTo(second), ElementsAre("Bob hears"));
}

} // namespace
} // namespace Qz::Core::Testing
