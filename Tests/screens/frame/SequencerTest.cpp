#include "screens/frame/SequencerFacade.h"

#include "client/fixtures/ClientFixtures.h"
#include "screens/frame/ImmediateSimSequencer.h"
#include "screens/frame/TaskExtensions.h"

namespace Qz::DeferredClient {
namespace {

using namespace Testing;
using testing::ElementsAre;

class WorkSequenceTest : public testing::Test {
protected:
    std::function<void()> MakeAction(std::string entry) {
        return [this, entry = std::move(entry)] { log.push_back(entry); };
    }
    // Returns a function that logs its start, waits for `wait`, and logs its end.
    std::function<Task<>()> MakeWaitingAction(std::string entry, Task<> wait) {
        return [this, entry = std::move(entry), wait = std::move(wait)]() -> Task<> {
            log.push_back(entry + " begins");
            co_await wait;
            log.push_back(entry + " ends");
        };
    }
    // Pumps the sequence once and returns the resulting log.
    Log Pump() {
        log.clear();
        sequence->ProcessWork();
        return log;
    }

    Log log;
    SynchronizationContext main;
    SynchronizationContext::Scope scope{main};
    Ref<ManuallyPumpedSerialWorkSequence> sequence = New<ManuallyPumpedSerialWorkSequence>();
};

TEST_F(WorkSequenceTest, RunsOneActionPerPumpInOrder) {
    const auto workload = New<PumpedWorkSequenceWorkload>(sequence);
    const Task<> first = sequence->Queue(MakeAction("first"));
    const Task<> failing = sequence->Queue([] { throw FormatException(); });
    const Task<int> last = sequence->InlineOrQueue([] { return 3; });
    EXPECT_EQ(workload->Status(), WorkloadStatus::BlockingWork);
    EXPECT_THAT(Pump(), ElementsAre("first"));
    EXPECT_TRUE(first.HasSucceeded());
    EXPECT_FALSE(failing.HasEnded());
    EXPECT_EQ(workload->PerformFrameWork({}), WorkloadStatus::BlockingWork);
    EXPECT_THROW(failing.ThrowUnlessSucceeded(), FormatException);
    EXPECT_EQ(workload->PerformFrameWork({}), WorkloadStatus::NoOutstandingWork);
    EXPECT_EQ(last.Result(), 3);
}

TEST_F(WorkSequenceTest, WaitingWorkDelaysTheRestAndResumesInAPump) {
    TaskCompletionSource<> answer;
    const Task<> asking = sequence->Queue(MakeWaitingAction("asking", answer.GetTask()));
    const Task<> next = sequence->Queue(MakeAction("next")), last = sequence->Queue(MakeAction("last"));
    EXPECT_THAT(Pump(), ElementsAre("asking begins"));
    EXPECT_THAT(Pump(), ElementsAre());
    EXPECT_TRUE(sequence->HasOutstandingWork());
    std::thread([&] { answer.SetResult(); }).join();
    EXPECT_FALSE(asking.HasEnded());
    EXPECT_THAT(Pump(), ElementsAre("asking ends", "next", "last"));
    EXPECT_TRUE(last.HasSucceeded());
    EXPECT_FALSE(sequence->HasOutstandingWork());
}

TEST_F(WorkSequenceTest, InlineOrQueueRunsNestedWorkImmediately) {
    Task<> queued;
    const Task<> outer = sequence->Queue([&]() -> Task<> {
        queued = sequence->Queue(MakeAction("queued"));
        co_await sequence->InlineOrQueue(MakeAction("inline"));
        co_await sequence->InlineOrQueue(MakeWaitingAction("nested", CompletedTask()));
        log.push_back("outer ends");
    });
    EXPECT_THAT(Pump(), ElementsAre("inline", "nested begins", "nested ends", "outer ends", "queued"));
    EXPECT_TRUE(queued.HasSucceeded());
}

TEST_F(WorkSequenceTest, SkipsWorkThatCanNeverEnd) {
    std::optional<TaskCompletionSource<>> answer(std::in_place);
    const Task<> lost = sequence->Queue(MakeWaitingAction("lost", answer->GetTask()));
    const Task<> next = sequence->Queue(MakeAction("next"));
    Pump();
    answer.reset();
    EXPECT_THAT(Pump(), ElementsAre("next"));
}

TEST_F(WorkSequenceTest, DestroysUnfinishedWorkWithTheSequence) {
    const auto witness = std::make_shared<int>();
    TaskCompletionSource<> never;
    for (int i = 0; i < 3; ++i)
        ForgetTask(sequence->Queue([witness, wait = never.GetTask()]() -> Task<> { co_await wait; }));
    Pump();
    EXPECT_GT(witness.use_count(), 1);
    sequence = {};
    EXPECT_EQ(witness.use_count(), 1);
}

TEST_F(WorkSequenceTest, CloseDropsWorkThatKeepsTheSequenceAlive) {
    const WeakRef<ManuallyPumpedSerialWorkSequence> weakSequence = sequence;
    const auto queue = [&] {
        ForgetTask(sequence->Queue([held = sequence]() -> Task<> {
            co_await Yield();
            co_await Yield();
        }));
    };
    queue(), queue();
    Pump();
    sequence->Close();
    queue();
    EXPECT_FALSE(sequence->HasOutstandingWork());
    sequence = {};
    EXPECT_FALSE(weakSequence.IsAlive());
}

class SequencerTest : public WorkSequenceTest {
protected:
    Ref<TestEngine> engine = New<TestEngine>();
    Ref<ManuallyPumpedSerialWorkSequence> presentation = New<ManuallyPumpedSerialWorkSequence>();
    Ref<ISequencer> sequencer = New<SequencerFacade>(engine, Ref<EventPlaybackProcessor>(), presentation, sequence);
};

TEST_F(SequencerTest, MetaAndPresentationWorkHaveSeparateSequences) {
    ForgetTask(sequencer->SequenceMeta(MakeAction("meta")));
    ForgetTask(sequencer->SequenceMetaAsync(MakeWaitingAction("meta task", CompletedTask())));
    ForgetTask(sequencer->SequencePresentation(MakeAction("presentation")));
    ForgetTask(sequencer->EnsurePresentationSequenced(MakeAction("more presentation")));
    EXPECT_THAT(Pump(), ElementsAre("meta"));
    EXPECT_THAT(Pump(), ElementsAre("meta task begins", "meta task ends"));
    presentation->ProcessWork();
    presentation->ProcessWork();
    EXPECT_THAT(log, ElementsAre("meta task begins", "meta task ends", "presentation", "more presentation"));
}

TEST_F(SequencerTest, RunsUnsequencedWorkInTheEnginesContext) {
    {
        const SynchronizationContext::Scope engineScope(engine->context);
        sequencer->RunUnsequenced(MakeAction("immediately"));
    }
    EXPECT_THAT(log, ElementsAre("immediately"));
    sequencer->RunUnsequenced(MakeAction("in its turn"));
    EXPECT_THAT(log, ElementsAre("immediately"));
    engine->context.Pump();
    EXPECT_THAT(log, ElementsAre("immediately", "in its turn"));
}

TEST_F(SequencerTest, ImmediateSequencerRunsMetaWorkButNoPresentation) {
    const auto immediate = New<ImmediateSimSequencer>();
    EXPECT_TRUE(immediate->SequenceMeta(MakeAction("meta")).HasSucceeded());
    EXPECT_TRUE(immediate->EnsureMetaSequenced(nullptr).HasSucceeded());
    EXPECT_THAT(log, ElementsAre("meta"));
    EXPECT_THROW((void)immediate->SequencePresentation(MakeAction("presentation")), NotSupportedException);
}

TEST_F(SequencerTest, RunAsyncOnlyRunsImmediatelyOnTheEnginesThread) {
    EXPECT_TRUE(RunAsync(engine, MakeAction("immediately")).HasSucceeded());
    EXPECT_FALSE(Defer(engine, MakeAction("deferred")).HasEnded());
    Task<> posted;
    std::thread([&] { posted = RunAsync(engine, [] { throw FormatException(); }); }).join();
    EXPECT_THAT(log, ElementsAre("immediately"));
    EXPECT_FALSE(posted.HasEnded());
    engine->context.Pump();
    EXPECT_THAT(log, ElementsAre("immediately", "deferred"));
    EXPECT_THROW(posted.ThrowUnlessSucceeded(), FormatException);
    EXPECT_TRUE(RunAsync(nullptr, MakeAction("nowhere")).HasSucceeded());
}

TEST_F(SequencerTest, CancelsDelayedCallsOfDestroyedComponents) {
    Ref<Object> component = New<ImmediateSimSequencer>();
    DelayedCall(engine, TimeSpan::FromSeconds(1), MakeAction("engine"));
    DelayedCall(engine, TimeSpan::FromSeconds(1), nullptr);
    DelayedCall(engine->routines, component, TimeSpan::FromSeconds(1), MakeAction("component"));
    component = {};
    DelayedCall(engine->routines, component, TimeSpan::FromSeconds(1), MakeAction("gone"));
    engine->routines.StepFrame();
    EXPECT_THAT(log, ElementsAre());
    engine->clock.Advance(TimeSpan::FromSeconds(1));
    engine->routines.StepFrame();
    EXPECT_THAT(log, ElementsAre("engine"));
}

} // namespace
} // namespace Qz::DeferredClient
