#pragma once
// Sends HTTP requests on a background thread. A coroutine that awaits a request resumes in its own context.
//
//     HttpClient http;
//     const QzHttpResponse reply = co_await http.StartRequest({.Url = url, .Method = "POST", .Content = form});
//     co_await http.StartRequest({.Url = url, .Target = folder + "/town.bundle", .Progress = progress}, stop.GetToken());
//
// If there is no response, or its code isn't 200, the request throws a QzHttpException with the response. Downloads to
// a file only throw for codes from 400 on. Destroying the client cancels its requests.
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

using HttpHeaders = Dictionary<std::string, std::string>; // names are in lower case in responses

struct HttpProgress { // may be read from any thread
    std::atomic<int64_t> Received = 0;
    std::atomic<int64_t> Total = 0; // 0 if unknown
};

struct QzHttpRequest {
    std::string Url; // characters that aren't allowed in URLs are escaped
    std::string Method = "GET";
    std::string Content = {};
    HttpHeaders Headers = {};
    // The default is 30 seconds, or no limit for downloads to a Target. Zero means no limit.
    std::optional<TimeSpan> Timeout = {};
    // GET requests and downloads also fail if no data arrives for this time.
    TimeSpan MaxSilence = TimeSpan::FromSeconds(30);
    std::string Target = {};     // file for the response's content; written completely or not at all
    int64_t MaxSize = INT64_MAX; // maximum size of the response in bytes; a larger response fails
    std::shared_ptr<HttpProgress> Progress = {};
};

struct QzHttpResponse {
    std::string Content; // empty if the content was written to a file
    int32_t ResponseCode = 0;
    HttpHeaders Headers;
};

class QzHttpException : public Exception {
public:
    QzHttpException(std::string message, QzHttpResponse response)
        : Exception(std::move(message)), Response(std::move(response)) {}
    const QzHttpResponse Response; // its ResponseCode is 0 if the server didn't respond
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

// Escapes text for use as one segment of a path: "a/b" becomes "a%2Fb".
std::string EscapeUrlPart(std::string_view text);

// Encodes the fields of a form, such as "name=Ann%20Lee&verify". For an empty value, only the name is written.
std::string BuildFormURLEncodedContent(const Dictionary<std::string, std::string>& fields);

} // namespace Qz::Engine
