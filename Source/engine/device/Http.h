#pragma once
// Requests over the network. They run on a thread of their own; coroutines that wait for them continue in their own
// contexts.
//
//     HttpClient http;
//     const QzHttpResponse reply = co_await http.StartRequest({.Url = url, .Method = "POST", .Content = form});
//     co_await http.StartRequest({.Url = url, .Target = folder + "/town.bundle", .Progress = progress}, stop.GetToken());
//
// Any response code but 200 throws a QzHttpException, which has the response; so does a request without a response. If
// the response goes into a file, only codes from 400 on throw. Destroying the client cancels its requests.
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

using HttpHeaders = Dictionary<std::string, std::string>; // in responses, the names are in lower case

struct HttpProgress { // any thread may read it
    std::atomic<int64_t> Received = 0;
    std::atomic<int64_t> Total = 0; // 0 while it is unknown
};

struct QzHttpRequest {
    std::string Url; // characters that aren't allowed in one are escaped
    std::string Method = "GET";
    std::string Content = {};
    HttpHeaders Headers = {};
    // Empty: 30 seconds, or no limit with a Target. Zero: no limit. A GET, or a request with a Target, also fails if
    // nothing arrives for 30 seconds.
    std::optional<TimeSpan> Timeout = {};
    std::string Target = {};     // a file for the response's content, written whole or not at all
    int64_t MaxSize = INT64_MAX; // a response that turns out to be larger is a failure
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
    const QzHttpResponse Response; // with the code 0 if there was no response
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

// Escapes one part of a path, whatever it contains: "a/b" is "a%2Fb".
std::string EscapeUrlPart(std::string_view text);

// "name=Ann%20Lee&verify": for an empty value, only the name is written.
std::string BuildFormURLEncodedContent(const Dictionary<std::string, std::string>& fields);

} // namespace Qz::Engine
