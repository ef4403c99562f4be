#include "engine/device/Http.h"

#include "engine/LoopbackServer.h"
#include "engine/TestWorld.h"
#include "engine/device/DiskFullException.h"
#include "runtime/io/Files.h"

#include <filesystem>

namespace Qz::Engine::Testing {
namespace {

using testing::HasSubstr;

struct HttpTest : testing::Test {
    const TestFolder folder;
    HttpClient http;
    LoopbackServer server{[](const LoopbackServer::Request& request) {
        const auto asks = [&](const char* path) { return request.Line.find(path) != std::string::npos; };
        if (asks("/echo"))
            return LoopbackServer::Answer(200, request.Line + "|" + request.Content, "Qz-Version:  7 \r\n");
        if (asks("/away")) return LoopbackServer::Answer(302, "", "Location: /echo\r\nOld: 1\r\n");
        if (asks("/out")) return LoopbackServer::Answer(302, "", "Location: file:///etc/passwd\r\n");
        if (asks("/large")) return LoopbackServer::Answer(200, std::string(300'000, 'x'));
        if (asks("/cut")) return LoopbackServer::Answer(200, std::string(300'000, 'x')).substr(0, 200'000);
        return asks("/none") ? std::string() : LoopbackServer::Answer(503, "busy");
    }};

    QzHttpResponse Get(QzHttpRequest request) {
        request.Url = server.Url() + request.Url;
        const Task<QzHttpResponse> task = http.StartRequest(std::move(request));
        while (!task.HasEnded()) std::this_thread::yield();
        return task.Result();
    }
    QzHttpResponse FailureOf(QzHttpRequest request) {
        try {
            Get(std::move(request));
        } catch (const QzHttpException& e) {
            return e.Response;
        }
        ADD_FAILURE() << "the request must fail";
        return {};
    }
};

TEST_F(HttpTest, SendsRequestsAndReturnsResponses) {
    const QzHttpResponse posted = Get({.Url = "/echo", .Method = "POST", .Content = "a=1"});
    EXPECT_EQ(posted.Content, "POST /echo HTTP/1.1|a=1");
    EXPECT_EQ(posted.Headers.At("qz-version"), "7");
    EXPECT_EQ(Get({.Url = R"(/echo?p={"a": "ä%20"})"}).Content,
              "GET /echo?p=%7B%22a%22:%20%22%C3%A4%20%22%7D HTTP/1.1|");
    EXPECT_FALSE(Get({.Url = "/away"}).Headers.Contains("old"));
    EXPECT_EQ(Get({.Url = "/away", .Method = "POST", .Content = "a=1"}).Content, posted.Content);
    EXPECT_EQ(BuildFormURLEncodedContent({{"name", "Ann & Bo"}, {"verify", ""}}), "name=Ann%20%26%20Bo&verify");
}

TEST_F(HttpTest, ExceptionsContainTheResponse) {
    const QzHttpResponse busy = FailureOf({.Url = "/busy"});
    EXPECT_EQ(busy.ResponseCode, 503);
    EXPECT_EQ(busy.Content, "busy");
    EXPECT_EQ(FailureOf({.Url = "/none"}).ResponseCode, 0);
    EXPECT_EQ(FailureOf({.Url = "/out"}).Content, "");
    const std::string withoutHttp = server.Url().substr(std::string("http://").size());
    const auto encrypted = http.StartRequest({.Url = withoutHttp + "/echo", .Timeout = TimeSpan::FromSeconds(0.5)});
    while (!encrypted.HasEnded()) std::this_thread::yield();
    EXPECT_THROW(encrypted.Result(), QzHttpException)
        << "URLs without a scheme must use https, which this server doesn't support";
}

TEST_F(HttpTest, FailedDownloadsLeaveNoFile) {
    const std::string file = folder.path + "deep/bundle";
    const auto progress = std::make_shared<HttpProgress>();
    Get({.Url = "/large", .Target = file, .Progress = progress});
    EXPECT_EQ(ReadTextFile(file).size(), 300'000u);
    EXPECT_EQ(progress->Received, 300'000);
    EXPECT_EQ(progress->Total, 300'000);
    FailureOf({.Url = "/cut", .Target = file + "2"});
    FailureOf({.Url = "/busy", .Target = file + "2"});
    EXPECT_FALSE(FileExists(file + "2"));
    EXPECT_FALSE(FileExists(file + "2.part"));
    std::filesystem::create_symlink("/dev/full", file + "3.part");
    EXPECT_THROW(Get({.Url = "/large", .Target = file + "3"}), DiskFullException);
}

TEST_F(HttpTest, RequestsToASilentServerFailOrCanBeCancelled) {
    std::atomic<bool> isOver = false;
    LoopbackServer silent([&](const LoopbackServer::Request&) {
        isOver.wait(false);
        return std::string();
    });
    const Task<QzHttpResponse> ignored =
        http.StartRequest({.Url = silent.Url(), .MaxSilence = TimeSpan::FromSeconds(1)});
    while (!ignored.HasEnded()) std::this_thread::yield();
    EXPECT_THROW(ignored.Result(), QzHttpException);
    const CancellationTokenSource stop;
    const Task<QzHttpResponse> stopped = http.StartRequest({.Url = silent.Url()}, stop.GetToken());
    CancellationTokenSource(stop).Cancel();
    while (!stopped.HasEnded()) std::this_thread::yield();
    EXPECT_TRUE(stopped.WasCancelled());
    Task<QzHttpResponse> unfinished;
    {
        HttpClient other;
        unfinished = other.StartRequest({.Url = silent.Url()});
    }
    EXPECT_TRUE(unfinished.WasCancelled());
    isOver = true;
    isOver.notify_all();
}

} // namespace
} // namespace Qz::Engine::Testing
