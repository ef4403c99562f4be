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
    void Add(int32_t count) {
        for (; count > 0; --count) batch->AddToBatch(Command());
    }
    void Pass(double seconds) {
        clock.Advance(TimeSpan::FromSeconds(seconds));
        while (main.HasWork()) main.Pump();
    }
    Task<> Refusal() const { return FailedTask(std::make_exception_ptr(OutOfSyncException("chips differ"))); }
};

TEST_F(CommandBatchTest, GoesOutWhenItIsFullOrOldOrThePlayerTurnsAway) {
    Add(9);
    EXPECT_THAT(server->received, IsEmpty());
    Add(1);
    EXPECT_THAT(server->received, ElementsAre("0: 10"));
    Add(2);
    Pass(29);
    EXPECT_EQ(server->received.size(), 1);
    Pass(1);
    EXPECT_EQ(server->received.back(), "1: 2");
    Add(3);
    PublishGlobal(presentation, AppStateChangedEvent{AppStateChange::Unpaused});
    EXPECT_EQ(server->received.back(), "1: 2");
    PublishGlobal(presentation, AppStateChangedEvent{AppStateChange::LostFocus});
    EXPECT_EQ(server->received.back(), "2: 3");
}

TEST_F(CommandBatchTest, WaitsThroughARound) {
    Add(1);
    batch->SetDisableAutoFlush(true); // first sends the command that is waiting
    Add(50);
    Pass(5);
    EXPECT_THAT(server->received, ElementsAre("0: 1"));
    batch->SetDisableAutoFlush(false);
    EXPECT_EQ(server->received.back(), "1: 50");
    batch->SetDisableAutoFlush(true);
    Add(10);
    Pass(20);
    batch->SetDisableAutoFlush(false);
    EXPECT_EQ(server->received.back(), "1: 50");
    Pass(10);
    EXPECT_EQ(server->received.back(), "2: 10");
}

TEST_F(CommandBatchTest, SendsInOrder) {
    TaskCompletionSource<> first;
    server->answer = [&] { return first.GetTask(); };
    Add(10);
    Add(3);
    const Task<ServerFirstResponse> asked = batch->UploadServerFirstAsync(Command(), {});
    Add(1); // while the others are on their way
    Pass(1);
    EXPECT_THAT(server->received, ElementsAre("0: 10"));
    first.SetResult();
    Pass(30);
    EXPECT_TRUE(asked.HasSucceeded());
    EXPECT_THAT(server->received, ElementsAre("0: 10", "1: 3", "2: first", "3: 1"));
}

// There must be few batches: when a server comes back, all players send theirs at the same time.
TEST_F(CommandBatchTest, CollectsWhileOneIsOnItsWay) {
    const TaskCompletionSource<> answer;
    server->answer = [&] { return answer.GetTask(); };
    for (int32_t commands = 0; commands < 5; ++commands) {
        Add(1);
        Pass(30);
    }
    answer.SetResult();
    Pass(30);
    EXPECT_THAT(server->received, ElementsAre("0: 1", "1: 4"));
}

TEST_F(CommandBatchTest, TriesAgain) {
    int32_t failures = 2;
    server->answer = [&] {
        return failures-- > 0 ? FailedTask(std::make_exception_ptr(IOException("no line"))) : CompletedTask();
    };
    DeferredClient::Testing::LogWatch log;
    Add(1);
    const Task<> sent = batch->FlushPendingBatchAsync();
    Pass(1);
    EXPECT_EQ(server->received.size(), 2);
    Pass(2);
    EXPECT_TRUE(sent.HasSucceeded());
    EXPECT_THAT(server->received, ElementsAre("0: 1", "0: 1", "0: 1"));
    EXPECT_EQ(log.Messages().size(), 2);
}

TEST_F(CommandBatchTest, AsksAgainForAnAnswerThatGotLost) {
    bool hasLine = false;
    server->answer = [&] {
        return hasLine ? CompletedTask()
                       : FailedTask(std::make_exception_ptr(
                             SessionResponseException({.Error = RESTfulResponse::ErrorType::Connection})));
    };
    const Task<ServerFirstResponse> asked = batch->UploadServerFirstAsync(Command(), {});
    Pass(0.01);
    hasLine = true;
    Pass(2);
    EXPECT_TRUE(asked.HasSucceeded());
    EXPECT_THAT(server->received, ElementsAre("0: first", "0: first", "0: first"));
}

TEST_F(CommandBatchTest, TellsCallersThatTheConnectionIsBroken) {
    std::vector<bool> told;
    Subscriber player;
    player.SubscribeGlobal(presentation, [&](const AnswerDelayedEvent& event) { told.push_back(event.IsDelayed); });
    server->answer = [] {
        return FailedTask(
            std::make_exception_ptr(SessionResponseException({.Error = RESTfulResponse::ErrorType::Connection})));
    };
    const Task<ServerFirstResponse> asked = batch->UploadServerFirstAsync(Command(), {});
    Pass(0.01);
    EXPECT_THAT(told, IsEmpty()) << "the connection may come back in a moment";
    Pass(2);
    EXPECT_THROW(asked.ThrowUnlessSucceeded(), SessionResponseException);
    EXPECT_THAT(told, ElementsAre(true, false));
}

TEST_F(CommandBatchTest, TellsCallersThatTheAnswerIsLate) {
    std::vector<bool> told;
    Subscriber player;
    player.SubscribeGlobal(presentation, [&](const AnswerDelayedEvent& event) { told.push_back(event.IsDelayed); });
    const TaskCompletionSource<> answer;
    server->answer = [&] { return answer.GetTask(); };
    const Task<ServerFirstResponse> asked = batch->UploadServerFirstAsync(Command(), {});
    Pass(9);
    EXPECT_THAT(told, IsEmpty());
    Pass(1);
    EXPECT_THAT(told, ElementsAre(true));
    answer.SetResult();
    Pass(0);
    EXPECT_TRUE(asked.HasSucceeded());
    EXPECT_THAT(told, ElementsAre(true, false));
}

TEST_F(CommandBatchTest, TriesImmediatelyWhenThePlayerTurnsAway) {
    bool hasLine = false;
    server->answer = [&] {
        return hasLine ? CompletedTask() : FailedTask(std::make_exception_ptr(IOException("no line")));
    };
    DeferredClient::Testing::LogWatch log;
    Add(1);
    const Task<> sent = batch->FlushPendingBatchAsync();
    Pass(0.01); // the last try is due in two seconds
    for (int32_t pauses = 0; pauses < 3; ++pauses) {
        PublishGlobal(presentation, AppStateChangedEvent{AppStateChange::Paused});
        Pass(0);
    }
    EXPECT_FALSE(sent.HasEnded());
    hasLine = true;
    Add(1);
    PublishGlobal(presentation, AppStateChangedEvent{AppStateChange::Exiting});
    Pass(0);
    EXPECT_TRUE(sent.HasSucceeded());
    EXPECT_EQ(server->received.back(), "1: 1");
}

// Once a batch is lost, the server would refuse all later ones.
TEST_F(CommandBatchTest, SendsNothingAfterAFailure) {
    DeferredClient::Testing::LogWatch log;
    Add(10);
    server->answer = [] { return FailedTask(std::make_exception_ptr(IOException("no line"))); };
    Add(2);
    const Task<> sent = batch->FlushPendingBatchAsync();
    Pass(0.01);
    Add(2);
    const Task<> next = batch->FlushPendingBatchAsync();
    Pass(3);
    ASSERT_TRUE(sent.HasFailed());
    EXPECT_THAT(MessageOf(sent.Failure()), HasSubstr("batch_flush_failed\n{\n  \"command_history\": [\n    \"[0] "));
    EXPECT_TRUE(next.WasCancelled());
    Add(20);
    EXPECT_TRUE(batch->FlushPendingBatchAsync().WasCancelled());
    EXPECT_TRUE(batch->UploadServerFirstAsync(Command(), {}).WasCancelled());
    PublishGlobal(presentation, AppStateChangedEvent{AppStateChange::Exiting});
    Pass(60);
    EXPECT_THAT(server->received, ElementsAre("0: 10", "1: 2", "1: 2", "1: 2"));
}

TEST_F(CommandBatchTest, DoesNotTryWhatTheServerRefuses) {
    int32_t told = 0;
    const DeferredClient::ForgottenTaskHandler tellPlayer = [&](const AggregateException&) { ++told; };
    DeferredClient::AddOnForgottenTaskException(tellPlayer);
    server->answer = [&] { return Refusal(); };
    Add(1);
    const Task<> sent = batch->FlushPendingBatchAsync();
    Pass(60);
    EXPECT_THROW(sent.ThrowUnlessSucceeded(), OutOfSyncException);
    EXPECT_THAT(MessageOf(sent.Failure()), HasSubstr("chips differ"));
    EXPECT_EQ(server->received.size(), 1);
    DeferredClient::RemoveOnForgottenTaskException(tellPlayer);
    EXPECT_EQ(told, 1) << "even if the caller doesn't report it";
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
