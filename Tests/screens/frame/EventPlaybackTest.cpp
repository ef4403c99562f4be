#include "screens/frame/EventPlaybackProcessor.h"

#include "client/fixtures/ClientFixtures.h"
#include "core/events/Publish.h"
#include "core/events/Subscriber.h"

namespace Qz::DeferredClient {
namespace {

using namespace Testing;
using Core::Event;
using testing::ElementsAre;

struct TestEvent {
    std::string name;
};

class EventPlaybackTest : public testing::Test {
protected:
    EventPlaybackTest() {
        shownEvents.SubscribeGlobal(shown, [this](const Core::EventGroup<TestEvent>& group) {
            log.push_back(group.EventData().name);
            if (const auto reaction = reactions.find(log.back()); reaction != reactions.end()) reaction->second();
        });
    }

    void PublishEvent(const std::string& name) { PublishGlobal(simulated, TestEvent{name}); }
    // Captures the events "a" to "f". "b" is a group that contains "c" and "d".
    void Capture() {
        capturer->StartCapture();
        PublishEvent("a");
        {
            const auto group = PublishGlobalEventGroup(simulated, TestEvent{"b"});
            PublishEvent("c");
            PublishEvent("d");
        }
        PublishEvent("e");
        PublishEvent("f");
        capturer->StopAndSubmitCapture();
    }
    // Records events with the given names, and returns their tree. Sets `events` to the roots of the tree.
    Core::EventTree Record(const std::vector<std::string>& names, std::vector<Ref<Event>>& events) {
        recorder->StartRecording();
        for (const std::string& name : names) PublishEvent(name);
        Core::EventTree tree = recorder->StopRecording();
        events = tree.Roots();
        return tree;
    }

    Log log;
    std::map<std::string, std::function<void()>> reactions;
    Ref<Core::DirectEventDispatcher> simulated = New<Core::DirectEventDispatcher>();
    Ref<Core::DirectEventDispatcher> shown = New<Core::DirectEventDispatcher>();
    Core::Subscriber shownEvents;
    Ref<Core::EventRecorder> recorder = New<Core::EventRecorder>(simulated);
    Ref<EventPlaybackProcessor> playback = New<EventPlaybackProcessor>(shown);
    Ref<EventCapturer> capturer = New<EventCapturer>(recorder, playback);
    Ref<EventPlaybackWorkload> workload = New<EventPlaybackWorkload>(playback);
};

TEST_F(EventPlaybackTest, PlaysCapturedEventsUntilPlaybackShouldPause) {
    EXPECT_EQ(workload->PerformFrameWork({}), WorkloadStatus::NoOutstandingWork);
    Capture();
    EXPECT_EQ(workload->Status(), WorkloadStatus::BlockingWork);
    workload->ShouldContinuePlayback = [this] { return log.back() != "c"; };
    EXPECT_EQ(workload->PerformFrameWork({}), WorkloadStatus::BlockingWork);
    EXPECT_THAT(log, ElementsAre("a", "b", "c"));
    workload->ShouldContinuePlayback = {};
    EXPECT_EQ(workload->PerformFrameWork({}), WorkloadStatus::NoOutstandingWork);
    EXPECT_THAT(log, ElementsAre("a", "b", "c", "d", "e", "f"));
    EXPECT_EQ(workload->Status(), WorkloadStatus::NoOutstandingWork);

    capturer->StartCapture();
    PublishEvent("never shown");
    capturer->AbortCapture();
    capturer->StopAndSubmitCapture();
    EXPECT_EQ(workload->Status(), WorkloadStatus::NoOutstandingWork);
}

TEST_F(EventPlaybackTest, PlaybackEventFirstPlaysEarlierEvents) {
    const LogWatch messages;
    std::vector<Ref<Event>> events;
    playback->SetActiveEventTree(Record({"a", "b", "c", "d", "e"}, events));
    playback->PlaybackSingleEvent();
    playback->PlaybackEvent(events[2]);
    EXPECT_THAT(log, ElementsAre("a", "b", "c"));
    EXPECT_EQ(playback->CurrentPlaybackIndex(), 3);
    playback->PlaybackEvent(events[1]);
    EXPECT_THAT(messages.Messages(), ElementsAre("Requested dispatch of event (idx: 1) that has already been played "
                                                 "back (playback idx: 3)."));
    playback->PlaybackEvent(events[4]);
    EXPECT_THAT(log, ElementsAre("a", "b", "c", "d", "e"));
    EXPECT_EQ(playback->NumEventsInPlayback(), 0);
}

// The subscriber requests "d" when it receives "b", and "e" when it receives "d".
TEST_F(EventPlaybackTest, PlaysEventsOnlyOnceIfSubscribersRequestThem) {
    std::vector<Ref<Event>> events;
    playback->SetActiveEventTree(Record({"a", "b", "c", "d", "e"}, events));
    reactions["b"] = [&] { playback->PlaybackEvent(events[3]); };
    reactions["d"] = [&] { playback->PlaybackEvent(events[4]); };
    playback->PlaybackEvent(events[2]);
    EXPECT_THAT(log, ElementsAre("a", "b", "c", "d", "e"));
    EXPECT_EQ(workload->Status(), WorkloadStatus::NoOutstandingWork);
}

TEST_F(EventPlaybackTest, PlaysAGroupWithItsDescendants) {
    Ref<Event> group;
    recorder->StartRecording();
    {
        const auto outer = PublishGlobalEventGroup(simulated, TestEvent{"a"});
        PublishEvent("b");
        const auto inner = PublishGlobalEventGroup(simulated, TestEvent{"c"});
        PublishEvent("d");
    }
    PublishEvent("e");
    Core::EventTree tree = recorder->StopRecording();
    group = tree.Roots().front();
    playback->SetActiveEventTree(std::move(tree));
    playback->PlaybackEventAndDecendents(group);
    EXPECT_THAT(log, ElementsAre("a", "b", "c", "d"));
}

TEST_F(EventPlaybackTest, PlaysEventsCapturedDuringPlaybackLast) {
    std::vector<Ref<Event>> events;
    const Task<> first = playback->PlaybackEventsAsync(Record({"a", "b"}, events));
    reactions["a"] = [&] { playback->SetActiveEventTree(Record({"c", "d"}, events)); };
    playback->PlaybackSingleEvent();
    capturer->StartCapture();
    capturer->StopAndSubmitCapture(); // submits an empty capture
    const Task<> last = playback->PlaybackEventsAsync(Record({"e"}, events));
    EXPECT_FALSE(first.HasEnded());
    workload->PerformFrameWork({});
    EXPECT_THAT(log, ElementsAre("a", "b", "c", "d", "e"));
    EXPECT_TRUE(first.HasSucceeded() && last.HasSucceeded());
    EXPECT_TRUE(playback->PlaybackEventsAsync({}).HasSucceeded());
}

TEST_F(EventPlaybackTest, AnEventThatFailsIsNotPlayedAgain) {
    std::vector<Ref<Event>> events;
    playback->SetActiveEventTree(Record({"a", "b"}, events));
    reactions["a"] = reactions["b"] = [] { throw FormatException(); };
    EXPECT_THROW(workload->PerformFrameWork({}), FormatException);
    EXPECT_THROW(workload->PerformFrameWork({}), FormatException);
    EXPECT_EQ(workload->PerformFrameWork({}), WorkloadStatus::NoOutstandingWork);
    EXPECT_THAT(log, ElementsAre("a", "b"));
}

} // namespace
} // namespace Qz::DeferredClient
