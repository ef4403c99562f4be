// Tests telemetry records, and how they are sent over an unreliable network.
#include "SharedManualClock.h"
#include "client/fixtures/ClientFixtures.h"
#include "features/services/telemetry/ClientRecords.h"
#include "features/services/telemetry/LoadingTimes.h"
#include "features/services/telemetry/RecordStreams.h"
#include "features/services/telemetry/StatsService.h"
#include "features/services/telemetry/UITelemetryHelper.h"
#include "runtime/io/Gzip.h"
#include "simulation/telemetry/TelemetryReceivers.h"

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct TestHttp final : Object, Engine::IQzHttpClient {
    Task<Engine::QzHttpResponse> StartRequest(Engine::QzHttpRequest request, CancellationToken) override {
        received.push_back(request.Url + " " + request.Content);
        const bool isDown = failures > 0 && failures-- > 0;
        if (!isDown) return CompletedTask(Engine::QzHttpResponse{R"({"sid": "s1", "country": "DE"})", 200, headers});
        const TaskCompletionSource<Engine::QzHttpResponse> answer;
        answer.SetFailure(std::make_exception_ptr(Engine::QzHttpException("no line", {})));
        return answer.GetTask();
    }
    int32_t failures = 0;
    Engine::HttpHeaders headers; // of all responses
    std::vector<std::string> received;
};

struct StatsServiceTest : testing::Test {
    SynchronizationContext main;
    const SynchronizationContext::Scope scope{main};
    const Ref<SharedManualClock> clock = New<SharedManualClock>();
    const Ref<TestHttp> http = New<TestHttp>();
    const Ref<StatsService> stats = New<StatsService>(
        StatsService::Settings{.Url = "http://stats", .MaxQueuedStats = 4, .BatchSize = 2}, clock, http);

    void Play(double seconds) {
        for (double t = 0; t < seconds; t += 0.5) {
            clock->Advance(TimeSpan::FromSeconds(0.5));
            main.Pump();
            stats->Update();
            main.Pump();
        }
    }
};

TEST_F(StatsServiceTest, SendsEventsInBatches) {
    stats->StartSession({{"install_id", "i"}});
    for (int32_t i = 0; i < 6; ++i) stats->LogEvent({{"n", i}}); // only four fit into the queue
    Play(10);
    EXPECT_EQ(stats->Current().Country, "DE");
    EXPECT_THAT(http->received, ElementsAre(R"(http://stats/session {"install_id":"i"})",
                                            R"(http://stats/events {"sid":"s1","events":[{"n":0},{"n":1}]})",
                                            R"(http://stats/events {"sid":"s1","events":[{"n":2},{"n":3}]})"));
}

TEST_F(StatsServiceTest, CompressesEventsIfTheServiceAcceptsGzip) {
    http->headers = {{"accept-encoding", "gzip"}};
    stats->StartSession({});
    stats->LogEvent({{"n", 1}});
    Play(10);
    const std::string sent = http->received.back().substr(std::string_view("http://stats/events ").size());
    const auto events = DecompressGzip({reinterpret_cast<const uint8_t*>(sent.data()), sent.size()}, 100);
    EXPECT_EQ(std::string(events.begin(), events.end()), R"({"sid":"s1","events":[{"n":1}]})");
}

TEST_F(StatsServiceTest, RetriesFailedUploadsAndThenDropsThem) {
    std::vector<std::string> lost;
    stats->UploadFailed = [&](const std::string& why) { lost.push_back(why); };
    http->failures = 2;
    stats->StartSession({});
    Play(20);
    EXPECT_TRUE(stats->IsNetworkGood());
    http->received.clear();
    http->failures = 3;
    stats->LogEvent({{"n", 1}});
    Play(30);
    EXPECT_EQ(http->received.size(), 4u);
    EXPECT_THAT(lost, IsEmpty());
    http->failures = 100;
    stats->LogEvent({{"n", 2}});
    Play(60);
    EXPECT_EQ(http->received.size(), 4u + 7u);
    EXPECT_THAT(lost, ElementsAre("no line"));
}

struct TestStream final : Object, IRecordStream {
    Task<> Put(std::string records) override {
        received.push_back(records);
        const TaskCompletionSource<> answer;
        if (failures > 0 && failures-- > 0)
            answer.SetFailure(std::make_exception_ptr(IOException("full")));
        else if (isWaiting)
            return waiting.emplace_back().GetTask();
        else
            answer.SetResult();
        return answer.GetTask();
    }
    int32_t failures = 0;
    bool isWaiting = false;
    std::vector<std::string> received;
    std::vector<TaskCompletionSource<>> waiting;
};

TEST(RecordStreamsTest, ABatchIsSentAgainUntilItIsDropped) {
    std::vector<std::string> log;
    const auto stream = New<TestStream>();
    const auto sender =
        New<OrvennaTelemetrySender>("firehose", stream, [&](const std::string& text) { log.push_back(text); });
    stream->failures = 100;
    sender->Transmit({});
    EXPECT_EQ(stream->received.size(), 6u) << "the first connection must count as an attempt";
    stream->failures = 0;
    stream->received.clear();
    stream->isWaiting = true;
    for (int32_t i = 0; i < 3; ++i) sender->Transmit({{"n", i}});
    stream->isWaiting = false;
    stream->waiting[0].SetResult();
    sender->Transmit({{"n", 3}});
    EXPECT_THAT(stream->received, ElementsAre("{\"n\":0}\n", "{\"n\":1}\n{\"n\":2}\n{\"n\":3}\n"));

    stream->failures = 2;
    sender->Transmit({});
    EXPECT_EQ(log.back(),
              "=== Veskaro - LogRetrySuccessException: Stream: firehose retry success request after 2 time");
    log.clear();
    stream->failures = 7;
    sender->Transmit({});
    EXPECT_EQ(log.size(), 8u);
    EXPECT_EQ(
        log.back(),
        "=== Veskaro - LogHardFailed: Stream: firehose Hard fail True to send request retryCount 6 recordCount 1");
    sender->Transmit({});
    EXPECT_EQ(stream->received.size(), 2u + 3u + 7u + 1u);
}

TEST(UITelemetryTest, EachTouchIsReportedOnceWithItsActionAndPanels) {
    std::vector<std::string> records;
    const auto receiver = New<DeferredSim::DelegateTelemetryReceiver>();
    receiver->AddOnTelemetryEvent([&](const Ref<TelemetryEvent>& record) {
        const JsonObject& params = record->InputParams;
        records.push_back(params["buttonId"].As<std::string>() + " " + params["actionName"].As<std::string>() + ": " +
                          params["previousPanelId"].As<std::string>() + " > " +
                          params["nextPanelId"].As<std::string>());
    });
    const auto helper =
        New<UITelemetryHelper>(receiver, New<SimulationProvider<MetaSimulation>>([] { return Ref<MetaSimulation>(); }),
                               [] { return "lobby"; });
    const auto frames = [&](int32_t count) {
        while (count-- > 0) helper->Update(0);
    };
    helper->TouchCoord(0, 0); // ignored, because the screen isn't shown yet
    frames(10);
    EXPECT_THAT(records, IsEmpty());
    helper->TouchCoord(0.5f, 0.5f);
    frames(1);
    helper->ButtonTap("Shop.Buy", "purchase", {});
    frames(1);
    helper->ScreenTransition("Shop", "Thanks");
    frames(5);
    helper->TouchCoord(0.5f, 0.5f); // must not be reported with the earlier button
    frames(5);
    helper->TouchCoord(0, 0);
    helper->ButtonTap("Box", "pick", {"bonus_round", "first", "boxes"});
    frames(5);
    helper->TouchCoord(0, 0);
    helper->ButtonTap("Menu", "open", {}); // must not be reported with the data of the bonus round
    frames(5);
    EXPECT_THAT(records, ElementsAre("Shop.Buy purchase: Shop > Thanks", " : lobby > ", "Box first: boxes > ",
                                     "Menu open: lobby > "));
}

TEST(LoadingTimesTest, AreReportedInSeconds) {
    std::vector<std::string> records;
    const auto receiver = New<DeferredSim::DelegateTelemetryReceiver>();
    receiver->AddOnTelemetryEvent([&](const Ref<TelemetryEvent>& record) {
        records.push_back(Format("{0} {1}", record->InputParams["startingLoad"].As<bool>(),
                                 record->InputParams["load_time"].As<int64_t>()));
    });
    const auto clock = New<SharedManualClock>();
    const auto actions = New<UIActionRegistry>();
    const auto times = New<LoadingTimes>(
        receiver, New<SimulationProvider<MetaSimulation>>([] { return Ref<MetaSimulation>(); }), clock, actions);
    times->Initialize();
    actions->TriggerAction("hide_ball_loading"); // ignored, because nothing was loading
    actions->TriggerAction("show_ball_loading", LoadingMessages::Waiting_For_Players);
    clock->Advance(TimeSpan::FromSeconds(2.6));
    actions->TriggerAction("hide_ball_loading");
    EXPECT_THAT(records, ElementsAre("True 0", "False 3"));
}

TEST(ClientRecordsTest, SystemInfoDescribesTheDevice) {
    const Engine::Device device{.Model = "M1", .Processor = "P1", .Network = Engine::Reachability::CarrierData};
    const auto details = [&](int32_t rank) {
        return SystemInfoRecord(device, {.Name = "G1", .ShaderLevel = 35}, {720, 1280}, rank)->AdditionalDetails;
    };
    EXPECT_EQ(details(1)["device_rank"].As<std::string>(), "High");
    EXPECT_FALSE(details(0).Contains("device_rank"));
    EXPECT_EQ(details(0)["aspect_ratio"].As<std::string>(), "720x1280");
    EXPECT_EQ(details(0)["internet_reachability"].As<std::string>(), "ReachableViaCarrierData");
}

TEST(ClientRecordsTest, BuildNumbersAndAddressesAreParsed) {
    EXPECT_EQ(GetBuildNumber("1.2"), "MISSING");
    EXPECT_EQ(GetBuildNumber("1.2.34"), "34");
    EXPECT_EQ(IPAddressToNumber("1.2.3.4"), 0x01020304);
    EXPECT_EQ(IPAddressToNumber(""), 0);
}

} // namespace
} // namespace Brackwen::Client
