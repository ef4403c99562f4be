// Tests whole frames of the client: commands, the events that they publish, and the presentation of these events.
#include "screens/frame/ManuallyPumpedCommandQueue.h"
#include "screens/frame/SequencerFacade.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/frame/ThrottlingWorkloadTree.h"

#include "client/fixtures/ClientFixtures.h"
#include "core/events/Publish.h"
#include "core/events/Subscriber.h"

namespace Qz::DeferredClient {
namespace {

using namespace Testing;
using testing::ElementsAre;

struct LevelUp {
    int32_t level;
};
struct Play final : Object, ISimCommand {};

// Executes each command by gaining two levels.
class Player final : public Object, public IAsyncCommandExecutor {
public:
    explicit Player(Ref<EventPlaybackProcessor> playback)
        : _capturer(New<EventCapturer>(New<Core::EventRecorder>(_events), std::move(playback))) {}

    Task<bool> CheckAndExecuteAsync(Ref<ISimCommand>, Ref<IFailedPreconditionHandler>) override {
        _capturer->StartCapture();
        for (int i = 0; i < 2; ++i) PublishGlobal(_events, LevelUp{++level});
        _capturer->StopAndSubmitCapture();
        return CompletedTask(true);
    }
    int32_t level = 0;

private:
    Ref<Core::DirectEventDispatcher> _events = New<Core::DirectEventDispatcher>();
    Ref<EventCapturer> _capturer;
};

TEST(FrameTest, ShowsAllEventsOfACommandBeforeTheNextCommand) {
    Log log;
    const auto engine = New<TestEngine>();
    const SynchronizationContext::Scope scope(engine->context);
    const auto shown = New<Core::DirectEventDispatcher>();
    const auto playback = New<EventPlaybackProcessor>(shown);
    const auto presentation = New<ManuallyPumpedSerialWorkSequence>(), meta = New<ManuallyPumpedSerialWorkSequence>();
    const auto sequencer = New<SequencerFacade>(engine, playback, presentation, meta);
    const auto queue = New<ManuallyPumpedCommandQueue>();
    const auto player = New<Player>(playback);

    using Node = ThrottlingWorkloadTree::Node;
    const auto animations = New<PumpedWorkSequenceWorkload>(presentation);
    const auto events = New<EventPlaybackWorkload>(playback);
    events->ShouldContinuePlayback = [animations] { return animations->Status() != WorkloadStatus::BlockingWork; };
    const auto commands = New<CompositeFramePumpedWorkload>(
        Workloads{New<PumpedWorkSequenceWorkload>(meta), New<CommandQueueWorkload>(queue, player)});
    const auto tree = New<ThrottlingWorkloadTree>(Node{{animations}, {Node{{events}, {Node{{commands}}}}}});

    // Presenting an even level takes two frames. Presenting an odd level takes no time.
    Core::Subscriber subscriber;
    subscriber.SubscribeGlobal(shown, [&](const LevelUp& event) {
        const std::string level = std::to_string(event.level);
        if (event.level % 2) return ForgetTask(sequencer->SequencePresentation([&, level] { log.push_back(level); }));
        ForgetTask(sequencer->SequencePresentation([&, level]() -> Task<> {
            log.push_back(level + " begins");
            co_await sequencer->ScaledDelay(32);
            log.push_back(level + " ends");
        }));
    });

    for (int i = 0; i < 2; ++i)
        ForgetTask(Then(queue->QueueCommand(New<Play>()), [&](const Task<bool>&) { log.push_back("played"); }));
    const auto frame = [&] {
        log.clear();
        engine->clock.Advance(TimeSpan::FromMilliseconds(16));
        engine->context.Pump();
        tree->PerformFrameWork(TimeSpan::FromMilliseconds(16));
        return log;
    };
    EXPECT_THAT(frame(), ElementsAre("played", "1", "2 begins"));
    EXPECT_THAT(frame(), ElementsAre());
    EXPECT_THAT(frame(), ElementsAre("2 ends", "played", "3", "4 begins"));
    EXPECT_THAT(frame(), ElementsAre());
    EXPECT_THAT(frame(), ElementsAre("4 ends"));
    EXPECT_EQ(tree->Status(), WorkloadStatus::NoOutstandingWork);
}

} // namespace
} // namespace Qz::DeferredClient
