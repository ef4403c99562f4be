#pragma once
// Requests over the network. They run on a thread of their own; who waits goes on where he waited.
//
//     HttpClient http;
//     const QzHttpResponse reply = co_await http.StartRequest({.Url = url, .Method = "POST", .Content = form});
//     co_await http.StartRequest({.Url = url, .Target = folder + "/town.bundle", .Progress = progress}, stop.GetToken());
//
// Any answer but 200 is a failure, and so is none: QzHttpException has what came. Of a file that is to be loaded, it is
// any from 400 on. With the client end its requests, as cancelled.
#include "runtime/Exception.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/tasks/Cancellation.h"
#include "runtime/tasks/Task.h"
#include "runtime/time/TimeSpan.h"

#include <atomic>
#include <memory>
#include <optional>
#include <thread>

namespace Qz::Engine {

using HttpHeaders = Dictionary<std::string, std::string>; // those of answers have names in lower case

struct HttpProgress { // any thread may look
    std::atomic<int64_t> Received = 0;
    std::atomic<int64_t> Total = 0; // 0 while nobody knows
};

struct QzHttpRequest {
    std::string Url; // what mustn't stand in one is escaped
    std::string Method = "GET";
    std::string Content = {};
    HttpHeaders Headers = {};
    std::optional<TimeSpan> Timeout = {}; // 30 seconds; none with Zero
    std::string Target = {};              // a file for the answer's content, which is there whole or not at all
    int64_t MaxSize = INT64_MAX;          // an answer that turns out to be larger is a failure
    std::shared_ptr<HttpProgress> Progress = {};
};

struct QzHttpResponse {
    std::string Content; // empty if it went into a file
    int32_t ResponseCode = 0;
    HttpHeaders Headers;
};

class QzHttpException : public Exception {
public:
    QzHttpException(std::string message, QzHttpResponse response)
        : Exception(std::move(message)), Response(std::move(response)) {}
    const QzHttpResponse Response; // with the code 0 if nobody answered
};

class IQzHttpClient {
public:
    virtual ~IQzHttpClient() = default;
    virtual Task<QzHttpResponse> StartRequest(QzHttpRequest request, CancellationToken token = {}) = 0;
};

class HttpClient final : public Object, public IQzHttpClient {
public:
    HttpClient();
    ~HttpClient() override;

    Task<QzHttpResponse> StartRequest(QzHttpRequest request, CancellationToken token = {}) override;

private:
    class Transfers;

    const std::unique_ptr<Transfers> _transfers;
};

// One part of a path, whatever it holds: "a/b" is "a%2Fb".
std::string EscapeUrlPart(std::string_view text);

// "name=Ann%20Lee&verify": a value that is empty leaves its name alone.
std::string BuildFormURLEncodedContent(const Dictionary<std::string, std::string>& fields);

} // namespace Qz::Engine
