#include "session/online/RESTfulConnection.h"
#include "core/logging/BufferedChannelLogger.h"
#include "core/logging/QzLogger.h"
#include "runtime/tasks/TaskCompletionSource.h"
#include "runtime/time/ManualClock.h"
#include "session/online/QzNetworkingExtensions.h"

#include <gmock/gmock.h>

namespace Brackwen::Client {
namespace {

using Engine::QzHttpException;
using Engine::QzHttpRequest;
using Engine::QzHttpResponse;
using testing::ElementsAre;
using ErrorType = RESTfulResponse::ErrorType;

// An HTTP client whose requests wait until the test answers them.
struct WaitingHttp final : Object, Engine::IQzHttpClient {
    Task<QzHttpResponse> StartRequest(QzHttpRequest request, CancellationToken) override {
        requests.push_back(std::move(request));
        return answers.emplace_back().GetTask();
    }
    void Answer(std::string content, Engine::HttpHeaders headers = {{"server", "x"}}) {
        const auto answer = answers.back();
        answer.SetResult({std::move(content), 200, std::move(headers)});
    }
    void Fail() {
        const auto answer = answers.back();
        answer.SetFailure(std::make_exception_ptr(QzHttpException("no line", {})));
    }
    std::vector<QzHttpRequest> requests;
    std::vector<TaskCompletionSource<QzHttpResponse>> answers;
};

struct RESTfulConnectionTest : testing::Test {
    const Ref<WaitingHttp> http = New<WaitingHttp>();
    const Ref<RESTfulConnection> connection = New<RESTfulConnection>(http, "http://game");

    ~RESTfulConnectionTest() override { http->answers.clear(); } // otherwise, pending tasks keep the connection alive
};

TEST_F(RESTfulConnectionTest, AddsCommonFieldsAndHeaders) {
    connection->Fields = {{"version", "1"}, {"token", "t"}};
    connection->Headers = {{"qz-client", "c"}};
    const QzHttpRequest post = connection->BuildRequest("/a", {{"version", "2"}}, "POST");
    EXPECT_EQ(post.Url, "http://game/a");
    EXPECT_EQ(post.Content, "version=2&token=t");
    EXPECT_EQ(post.Headers.At("qz-client"), "c");
    EXPECT_EQ(connection->BuildRequest("/a?b", {}, "GET").Url, "http://game/a?b&version=1&token=t");
}

TEST_F(RESTfulConnectionTest, LogsRequestsWithoutSecrets) {
    const auto logger = New<Utils::BufferedChannelLogger>(Utils::LoggingLevel::Debug);
    const auto before = std::exchange(QzLogger::DefaultLogger, logger);
    (void)connection->RequestAsync("/a", {{"size", "5"},
                                          {"access_token", "A"},
                                          {"json", R"({"text": "B"})"},
                                          {"fetch", R"({"receipt": "C", "group": "7"})"},
                                          {"lang", "{"}});
    QzLogger::DefaultLogger = before;
    EXPECT_THAT(logger->GetFullLogText(1'000),
                testing::HasSubstr(R"(POST /a {"size":5,"fetch":{"group":"7"},"lang":"{"})"));
}

TEST_F(RESTfulConnectionTest, ReportsTheKindOfError) {
    const auto reply = [&](const std::string& content) {
        const Task<RESTfulResponse> response = connection->RequestAsync("/a");
        http->Answer(content);
        return response.Result();
    };
    EXPECT_EQ(reply(R"({"idx": 1})").JSONContent["idx"], 1);
    EXPECT_EQ(reply("12").Error, ErrorType::None);
    EXPECT_EQ(reply(R"({"error": "Banned"})").ErrorMessage, "Banned");
    const Task<RESTfulResponse> lost = connection->RequestAsync("/a");
    http->Fail();
    EXPECT_EQ(lost.Result().Error, ErrorType::Internal);
    EXPECT_THAT(lost.Result().ErrorMessage, testing::HasSubstr("QzHttpException: no line"));
    const Task<RESTfulResponse> unreached = connection->RequestAsync("/b");
    for (int32_t tries = 0; tries < 3; ++tries) http->Answer("", {});
    EXPECT_EQ(unreached.Result().Error, ErrorType::Connection);
    EXPECT_EQ(http->requests.size(), 7);
}

TEST_F(RESTfulConnectionTest, SendsSequencedRequestsOneByOne) {
    const auto first = connection->RequestAsync("/1", {}, RequestType::Sequenced);
    const auto second = connection->RequestAsync("/2", {}, RequestType::Sequenced);
    const auto other = connection->RequestAsync("/other");
    const auto sent = [&] {
        std::vector<std::string> urls;
        for (const QzHttpRequest& request : http->requests) urls.push_back(request.Url.substr(11));
        return urls;
    };
    EXPECT_THAT(sent(), ElementsAre("/1", "/other"));
    http->answers.front().SetFailure(std::make_exception_ptr(QzHttpException("no line", {})));
    EXPECT_THAT(sent(), ElementsAre("/1", "/other", "/2"));
}

TEST_F(RESTfulConnectionTest, StartRequestWithRetryTriesFourTimes) {
    ManualClock clock;
    const Task<QzHttpResponse> reply = StartRequestWithRetryAsync(clock, http, {.Url = "http://game/manifest"});
    http->Fail();
    http->Fail();
    clock.Advance(TimeSpan::FromMilliseconds(500));
    http->Fail();
    EXPECT_EQ(http->requests.size(), 3);
    clock.Advance(TimeSpan::FromMilliseconds(1000));
    http->Fail();
    EXPECT_THROW(reply.ThrowUnlessSucceeded(), FetchConfigException);
}

TEST(QzNetworkingTest, IsWithoutAnswerDetectsNetworkFailures) {
    const auto isWithoutAnswer = [](int32_t code) {
        return IsWithoutAnswer(std::make_exception_ptr(QzHttpException("no", {.ResponseCode = code})));
    };
    EXPECT_TRUE(isWithoutAnswer(0));
    EXPECT_TRUE(isWithoutAnswer(200)); // the answer was truncated
    EXPECT_TRUE(isWithoutAnswer(502)); // the gateway can't reach the server
    EXPECT_FALSE(isWithoutAnswer(500));
    EXPECT_FALSE(isWithoutAnswer(404));
}

} // namespace
} // namespace Brackwen::Client
