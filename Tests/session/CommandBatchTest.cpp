#include "session/commands/CommandBatch.h"
#include "client/fixtures/ClientFixtures.h"
#include "client/fixtures/RecordingSession.h"
#include "core/config/QzConfig.h"
#include "core/events/Publish.h"
#include "runtime/tasks/TaskCompletionSource.h"
#include "screens/frame/TaskExtensions.h"
#include "session/SessionEvents.h"
#include "session/online/RESTfulConnection.h"
#include "simulation/commands/SyncSimUpdateCmd.h"

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Testing::RecordingSession;

struct CommandBatchTest : testing::Test {
    ManualClock clock;
    SynchronizationContext main;
    const Ref<DirectEventDispatcher> presentation = New<DirectEventDispatcher>();
    const Ref<MetaSessionProvider> sessions = New<MetaSessionProvider>(presentation, false);
    const Ref<RecordingSession> server = New<RecordingSession>();
    const Ref<CommandBatch> batch = New<CommandBatch>(clock, main, presentation, sessions);

    CommandBatchTest() { PublishGlobal(presentation, MetaSessionInstantiated{server}); }

    static Ref<TimeStampedSimCommand> Command() {
        return New<TimeStampedSimCommand>(SimTime(), New<SyncSimUpdateCmd>(), 0, 0);
    }
    void AddCommands(int32_t count) {
        for (; count > 0; --count) batch->AddToBatch(Command());
    }
    void PassTime(double seconds) {
        clock.Advance(TimeSpan::FromSeconds(seconds));
        while (main.HasWork()) main.Pump();
    }
    Task<> Refusal() const { return FailedTask(std::make_exception_ptr(OutOfSyncException("chips differ"))); }
};

TEST_F(CommandBatchTest, IsSentWhenFullOrOldOrTheGameLosesFocus) {
    AddCommands(9);
    EXPECT_THAT(server->received, IsEmpty());
    AddCommands(1);
    EXPECT_THAT(server->received, ElementsAre("0: 10"));
    AddCommands(2);
    PassTime(29);
    EXPECT_EQ(server->received.size(), 1);
    PassTime(1);
    EXPECT_EQ(server->received.back(), "1: 2");
    AddCommands(3);
    PublishGlobal(presentation, AppStateChangedEvent{AppStateChange::Unpaused});
    EXPECT_EQ(server->received.back(), "1: 2");
    PublishGlobal(presentation, AppStateChangedEvent{AppStateChange::LostFocus});
    EXPECT_EQ(server->received.back(), "2: 3");
}

TEST_F(CommandBatchTest, IsntSentWhileAutoFlushIsDisabled) {
    AddCommands(1);
    batch->SetDisableAutoFlush(true); // sends the pending command first
    AddCommands(50);
    PassTime(5);
    EXPECT_THAT(server->received, ElementsAre("0: 1"));
    batch->SetDisableAutoFlush(false);
    EXPECT_EQ(server->received.back(), "1: 50");
    batch->SetDisableAutoFlush(true);
    AddCommands(10);
    PassTime(20);
    batch->SetDisableAutoFlush(false);
    EXPECT_EQ(server->received.back(), "1: 50");
    PassTime(10);
    EXPECT_EQ(server->received.back(), "2: 10");
}

TEST_F(CommandBatchTest, SendsInOrder) {
    TaskCompletionSource<> first;
    server->answer = [&] { return first.GetTask(); };
    AddCommands(10);
    AddCommands(3);
    const Task<ServerFirstResponse> asked = batch->UploadServerFirstAsync(Command(), {});
    AddCommands(1); // added while the other batches are being sent
    PassTime(1);
    EXPECT_THAT(server->received, ElementsAre("0: 10"));
    first.SetResult();
    PassTime(30);
    EXPECT_TRUE(asked.HasSucceeded());
    EXPECT_THAT(server->received, ElementsAre("0: 10", "1: 3", "2: first", "3: 1"));
}

// There must be few batches, because all players send theirs at the same time when a server is back online.
TEST_F(CommandBatchTest, CollectsCommandsWhileAnotherBatchIsSent) {
    const TaskCompletionSource<> answer;
    server->answer = [&] { return answer.GetTask(); };
    for (int32_t commands = 0; commands < 5; ++commands) {
        AddCommands(1);
        PassTime(30);
    }
    answer.SetResult();
    PassTime(30);
    EXPECT_THAT(server->received, ElementsAre("0: 1", "1: 4"));
}

// The game may restart after a long pause. The main thread's context ends with the old client, but the clock doesn't.
TEST_F(CommandBatchTest, PlansNothingBeyondItsEnd) {
    const TaskCompletionSource<> answer;
    server->answer = [&] { return answer.GetTask(); };
    {
        SynchronizationContext oldMain;
        const Ref<CommandBatch> old = New<CommandBatch>(clock, oldMain, presentation, sessions);
        old->AddToBatch(Command());
        clock.Advance(TimeSpan::FromSeconds(30)); // the batch is due
        old->FlushPendingBatch();                 // but it is sent before that is noticed
        old->AddToBatch(Command());
        oldMain.Pump();
    }
    PassTime(30);
    EXPECT_THAT(server->received, ElementsAre("0: 1"));
}

TEST_F(CommandBatchTest, RetriesAfterFailures) {
    int32_t failures = 2;
    server->answer = [&] {
        return failures-- > 0 ? FailedTask(std::make_exception_ptr(IOException("no line"))) : CompletedTask();
    };
    DeferredClient::Testing::LogWatch log;
    AddCommands(1);
    const Task<> sent = batch->FlushPendingBatchAsync();
    PassTime(1);
    EXPECT_EQ(server->received.size(), 2);
    PassTime(2);
    EXPECT_TRUE(sent.HasSucceeded());
    EXPECT_THAT(server->received, ElementsAre("0: 1", "0: 1", "0: 1"));
    EXPECT_EQ(log.Messages().size(), 2);
}

TEST_F(CommandBatchTest, RepeatsServerFirstCommandsWithoutAnAnswer) {
    bool isConnected = false;
    server->answer = [&] {
        return isConnected ? CompletedTask()
                           : FailedTask(std::make_exception_ptr(
                                 SessionResponseException({.Error = RESTfulResponse::ErrorType::Connection})));
    };
    const Task<ServerFirstResponse> asked = batch->UploadServerFirstAsync(Command(), {});
    PassTime(0.01);
    isConnected = true;
    PassTime(2);
    EXPECT_TRUE(asked.HasSucceeded());
    EXPECT_THAT(server->received, ElementsAre("0: first", "0: first", "0: first"));
}

TEST_F(CommandBatchTest, ReportsALostConnection) {
    std::vector<bool> delays;
    Subscriber player;
    player.SubscribeGlobal(presentation, [&](const AnswerDelayedEvent& event) { delays.push_back(event.IsDelayed); });
    server->answer = [] {
        return FailedTask(
            std::make_exception_ptr(SessionResponseException({.Error = RESTfulResponse::ErrorType::Connection})));
    };
    const Task<ServerFirstResponse> asked = batch->UploadServerFirstAsync(Command(), {});
    PassTime(0.01);
    EXPECT_THAT(delays, IsEmpty()) << "a brief loss of the connection mustn't be reported";
    PassTime(2);
    EXPECT_THROW(asked.ThrowUnlessSucceeded(), SessionResponseException);
    EXPECT_THAT(delays, ElementsAre(true, false));
}

TEST_F(CommandBatchTest, ReportsALateAnswer) {
    std::vector<bool> delays;
    Subscriber player;
    player.SubscribeGlobal(presentation, [&](const AnswerDelayedEvent& event) { delays.push_back(event.IsDelayed); });
    const TaskCompletionSource<> answer;
    server->answer = [&] { return answer.GetTask(); };
    const Task<ServerFirstResponse> asked = batch->UploadServerFirstAsync(Command(), {});
    PassTime(9);
    EXPECT_THAT(delays, IsEmpty());
    PassTime(1);
    EXPECT_THAT(delays, ElementsAre(true));
    answer.SetResult();
    PassTime(0);
    EXPECT_TRUE(asked.HasSucceeded());
    EXPECT_THAT(delays, ElementsAre(true, false));
}

TEST_F(CommandBatchTest, RetriesImmediatelyWhenTheGameIsPausedOrExits) {
    bool isConnected = false;
    server->answer = [&] {
        return isConnected ? CompletedTask() : FailedTask(std::make_exception_ptr(IOException("no line")));
    };
    DeferredClient::Testing::LogWatch log;
    AddCommands(1);
    const Task<> sent = batch->FlushPendingBatchAsync();
    PassTime(0.01); // the third and last attempt is due in two seconds
    for (int32_t pauses = 0; pauses < 3; ++pauses) {
        PublishGlobal(presentation, AppStateChangedEvent{AppStateChange::Paused});
        PassTime(0);
    }
    EXPECT_FALSE(sent.HasEnded());
    isConnected = true;
    AddCommands(1);
    PublishGlobal(presentation, AppStateChangedEvent{AppStateChange::Exiting});
    PassTime(0);
    EXPECT_TRUE(sent.HasSucceeded());
    EXPECT_EQ(server->received.back(), "1: 1");
}

// After a lost batch, the server would refuse all later ones.
TEST_F(CommandBatchTest, SendsNothingAfterAFailure) {
    DeferredClient::Testing::LogWatch log;
    AddCommands(10);
    server->answer = [] { return FailedTask(std::make_exception_ptr(IOException("no line"))); };
    AddCommands(2);
    const Task<> sent = batch->FlushPendingBatchAsync();
    PassTime(0.01);
    AddCommands(2);
    const Task<> next = batch->FlushPendingBatchAsync();
    PassTime(3);
    ASSERT_TRUE(sent.HasFailed());
    EXPECT_THAT(MessageOf(sent.Failure()), HasSubstr("batch_flush_failed\n{\n  \"command_history\": [\n    \"[0] "));
    EXPECT_TRUE(next.WasCancelled());
    AddCommands(20);
    EXPECT_TRUE(batch->FlushPendingBatchAsync().WasCancelled());
    EXPECT_TRUE(batch->UploadServerFirstAsync(Command(), {}).WasCancelled());
    PublishGlobal(presentation, AppStateChangedEvent{AppStateChange::Exiting});
    PassTime(60);
    EXPECT_THAT(server->received, ElementsAre("0: 10", "1: 2", "1: 2", "1: 2"));
}

TEST_F(CommandBatchTest, DoesntRetryRefusedBatches) {
    int32_t reports = 0;
    const DeferredClient::ForgottenTaskHandler countReport = [&](const AggregateException&) { ++reports; };
    DeferredClient::AddOnForgottenTaskException(countReport);
    server->answer = [&] { return Refusal(); };
    AddCommands(1);
    const Task<> sent = batch->FlushPendingBatchAsync();
    PassTime(60);
    EXPECT_THROW(sent.ThrowUnlessSucceeded(), OutOfSyncException);
    EXPECT_THAT(MessageOf(sent.Failure()), HasSubstr("chips differ"));
    EXPECT_EQ(server->received.size(), 1);
    DeferredClient::RemoveOnForgottenTaskException(countReport);
    EXPECT_EQ(reports, 1) << "the failure must be reported even if the caller handles it";
}

TEST(CommandBatchSettingsTest, AreReadFromTheConfiguration) {
    const auto settings = CommandBatchSettings::FromConfig(*Config::QzConfig::CreateFromJson(
        R"({"batching": {"retry_backoffs_ms": [0, 500], "max_size": 0, "auto_flush_ms": 1000}})"));
    EXPECT_EQ(settings.MaxBatchSize, 10);
    EXPECT_EQ(settings.AutoFlushInterval, TimeSpan::FromSeconds(1));
    EXPECT_THAT(settings.RetryBackoffIntervals, ElementsAre(TimeSpan::Zero, TimeSpan::FromSeconds(0.5)));
}

} // namespace
} // namespace Brackwen::Client
