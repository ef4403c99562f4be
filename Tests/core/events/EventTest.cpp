#include "core/events/EventFixtures.h"

namespace Qz::Core::Testing {
namespace {

using testing::ElementsAre;

class Prize : public Object {};

struct Faulty {
    std::string ToString() const { throw NullReferenceException(); }
};

TEST(Event, CarriesItsPayload) {
    const std::string longName(100, 'x');
    const Ref<Player> sender = New<Player>();
    const Ref<Event> event = Event::Create(Named{longName}, sender);
    EXPECT_EQ(event->EventData<Named>().name, longName);
    EXPECT_EQ(event->EventData().As<Named>().name, longName);
    EXPECT_EQ(&event->EventType(), &TypeOf<Named>());
    EXPECT_EQ(event->Sender(), sender);
    EXPECT_THROW(event->EventData<Scored>(), InvalidCastException);

    Named kept{longName};
    Event::Create(kept);
    EXPECT_EQ(kept.name, longName); // only temporaries are moved

    // If the payload is a Ref, the event type is the object's class.
    const Ref<Prize> prize = New<Prize>();
    const Ref<Event> won = Event::Create(prize);
    EXPECT_EQ(won->EventData<Ref<Prize>>(), prize);
    EXPECT_EQ(&won->EventType(), &TypeOf<Prize>());
}

TEST(Event, ClonesItsWholeTree) {
    const Ref<Event> parent = Event::Create(Scored{0});
    const auto make = [&](int32_t points) { return Event::Create(Scored{points}, {}, parent); };
    const Ref<Event> inner = make(2)->CreateEventGroup({make(3), make(4)});
    const Ref<Event> group = make(1)->CreateEventGroup({inner, make(5)});

    const Ref<Event> clone = group->Clone();
    std::vector<int32_t> points;
    for (const Ref<Event>& each : clone->Descendants()) {
        points.push_back(each->EventData<Scored>().points);
        EXPECT_EQ(each->Parent(), parent);
    }
    EXPECT_THAT(points, ElementsAre(2, 3, 4, 5));
    EXPECT_EQ(clone->EventData<Scored>().points, 1);
    EXPECT_NE(clone->Children()[0], inner);
}

TEST(Event, ToStringWorksEvenIfThePayloadThrows) {
    const std::string space = "Qz.Core.Testing.";
    EXPECT_EQ(Event::Create(Named{"Ann"})->ToString(), "Qz.Core.Event<" + space + "Named>(named Ann)");
    EXPECT_EQ(Event::Create(Scored{5})->ToString(), "Qz.Core.Event<" + space + "Scored>(" + space + "Scored)");
    EXPECT_THAT(Event::Create(Faulty{})->ToString(), testing::EndsWith("Faulty)"));
}

} // namespace
} // namespace Qz::Core::Testing
