#include "toolkit/events/SystemicEventHandler.h"
#include "core/events/Publish.h"
#include "runtime/types/Describe.h"
#include "runtime/types/Types.h"

using namespace Qz;
using namespace Qz::DeferredSim;

namespace {

struct RangEvent {
    int32_t times = 0;
    static void Describe(DescriptionOf<RangEvent>& type);
};
QZ_RECORD(RangEvent, times)

class Handler : public Object, public ISelfRegisteringEventHandler, public Core::IEventHandler<RangEvent> {
public:
    static void Describe(DescriptionOf<Handler>& type) {
        type.Implements<ISelfRegisteringEventHandler>().Implements<Core::IEventHandler<RangEvent>>();
        type.Mark(SystemicEventHandlerAttribute());
        type.Constructor<>();
    }
    void Register(Core::EventHandlerSubscriber& subscriber) override {
        subscriber.RegisterHandler<RangEvent>(RefTo(this));
    }
    void OnEvent(const Ref<Core::IEventPublisher>&, const RangEvent& event) override { sHeard += event.times; }
    static inline int32_t sHeard = 0;
};
class Derived : public Handler { // only the base class has the attribute
public:
    static void Describe(DescriptionOf<Derived>& type) { type.Base<Handler>(); }
};
class Silent : public Object { // has the attribute, but no handlers to register
public:
    static void Describe(DescriptionOf<Silent>& type) { type.Mark(SystemicEventHandlerAttribute()); }
};

} // namespace

TEST(SystemicEventHandlers, AreFoundByTheirMarkAndRegisterThemselves) {
    Types::Register({&TypeOf<Derived>(), &TypeOf<Silent>(), &TypeOf<Handler>()});
    const auto found = SystemicEventHandlerAttribute::FindTaggedTypes();
    ASSERT_EQ(found.size(), 1);
    EXPECT_EQ(found[0].item, &TypeOf<Handler>());

    auto subscriber = New<Core::EventHandlerSubscriber>();
    found[0].item->New().As<Ref<ISelfRegisteringEventHandler>>()->Register(*subscriber);
    auto dispatcher = New<Core::DirectEventDispatcher>();
    subscriber->SubscribeToDispatcher(dispatcher);
    Core::PublishGlobal(dispatcher, RangEvent{3});
    EXPECT_EQ(Handler::sHeard, 3);
}
