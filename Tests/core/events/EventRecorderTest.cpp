#include "core/events/EventRecorder.h"

#include "core/events/EventFixtures.h"

namespace Qz::Core::Testing {
namespace {

// Returns the points of each event, followed by the points of its children in parentheses: "1(2 3(4)) 5".
std::string Shape(std::span<const Ref<Event>> events) {
    std::string text;
    for (const Ref<Event>& event : events) {
        if (!text.empty()) text += ' ';
        text += TextOf(event->EventData<Scored>().points);
        if (!event->Children().empty()) text += '(' + Shape(event->Children()) + ')';
    }
    return text;
}

class EventRecorderTest : public testing::Test {
protected:
    void Score(int32_t points) { PublishGlobal(dispatcher, Scored{points}); }
    EventGroupScope Group(int32_t points) { return PublishGlobalEventGroup(dispatcher, Scored{points}); }

    Ref<DirectEventDispatcher> dispatcher = New<DirectEventDispatcher>();
    Ref<EventRecorder> recorder = New<EventRecorder>(dispatcher);
};

TEST_F(EventRecorderTest, RecordsEventsAsATree) {
    auto before = Group(0); // begins before the recording, so its children become roots
    ASSERT_TRUE(recorder->StartRecording());
    Score(1);
    {
        auto outer = Group(2);
        Score(3);
        {
            auto inner = Group(4);
            Score(5);
            Score(6);
        }
        Score(7);
    }
    Score(8);
    EventTree tree = recorder->StopRecording();
    Score(9);
    EXPECT_EQ(Shape(tree.Roots()), "1 2(3 4(5 6) 7) 8");

    std::string flat;
    for (const Ref<Event>& event : tree.RetrieveEvents()) flat += TextOf(event->EventData<Scored>().points);
    EXPECT_EQ(flat, "12345678");
    EXPECT_FALSE(tree.AnyEvents());
    EXPECT_TRUE(tree.RetrieveEvents().empty());
    EXPECT_FALSE(recorder->StopRecording().AnyEvents());
}

TEST_F(EventRecorderTest, RecordsEachPublicationOfTheSameEvent) {
    recorder->StartRecording();
    const Ref<Event> head = Event::Create(Scored{1});
    for (int32_t points : {2, 3}) {
        dispatcher->Publish(head);
        const EventGroupScope group(dispatcher, head);
        Score(points);
    }
    EXPECT_EQ(Shape(recorder->StopRecording().Roots()), "1(2) 1(3)");
}

TEST_F(EventRecorderTest, StartAndAbortDiscardEarlierEvents) {
    recorder->StartRecording();
    Score(1);
    recorder->StartRecording();
    Score(2);
    EXPECT_EQ(Shape(recorder->StopRecording().Roots()), "2");
    recorder->StartRecording();
    Score(3);
    recorder->AbortRecording();
    Score(4);
    EXPECT_FALSE(recorder->StopRecording().AnyEvents());
    EXPECT_FALSE(New<EventRecorder>(nullptr)->StartRecording());
}

} // namespace
} // namespace Qz::Core::Testing
