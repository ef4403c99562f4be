#pragma once
// An HTTP connection to the game's server. Requests are sent as forms, and answered with JSON objects.
//
//     auto connection = New<RESTfulConnection>(http, "https://game.example");
//     connection->Fields["access_token"] = token;                     // sent with all later requests
//     const RESTfulResponse reply = co_await connection->RequestAsync("/game/simulate", fields, RequestType::Sequenced);
//     if (reply.Error == RESTfulResponse::ErrorType::Server) …
//
// Requests don't throw: errors are reported in the response.
#include "content/Names.h"
#include "engine/device/Http.h"
#include "runtime/json/JsonValue.h"

namespace Brackwen::Client {

// Sequenced requests change the player's state on the server. Each of them waits until all earlier ones have ended.
enum class RequestType : int32_t { Concurrent, Sequenced };

struct RESTfulResponse {
    enum class ErrorType : int32_t {
        None,
        Connection, // the response has no headers, so no server was reached
        Server,     // the server answered with an error
        Internal,   // the request has thrown an exception: see Failure
    };

    ErrorType Error = ErrorType::None;
    std::string ErrorMessage;
    JsonValue JSONContent; // an object, or null
    std::string RawContent;
    Engine::HttpHeaders Headers;
    std::exception_ptr Failure; // set for internal errors

    bool IsInError() const noexcept { return Error != ErrorType::None; }
};

class SessionResponseException : public Exception {
public:
    explicit SessionResponseException(const RESTfulResponse& response)
        : Exception(response.ErrorMessage, response.Failure), ErrorType(response.Error) {}
    const RESTfulResponse::ErrorType ErrorType;
};

class RESTfulConnection final : public Object {
public:
    using FormFields = Dictionary<std::string, std::string>;

    RESTfulConnection(Ref<Engine::IQzHttpClient> httpClient, std::string url)
        : _httpClient(std::move(httpClient)), _url(std::move(url)) {}

    FormFields Fields; // added to each request, unless it has a field of the same name
    Engine::HttpHeaders Headers;

    Task<RESTfulResponse> RequestAsync(std::string endpoint, FormFields fields = {},
                                       RequestType type = RequestType::Concurrent, std::string method = "POST");
    Engine::QzHttpRequest BuildRequest(std::string_view endpoint, FormFields fields, std::string_view method) const;

private:
    Task<RESTfulResponse> Send(Task<> previous, std::string endpoint, FormFields fields, std::string method);

    const Ref<Engine::IQzHttpClient> _httpClient;
    const std::string _url;
    Task<> _lastSequenced; // the latest sequenced request; null before the first one
};

} // namespace Brackwen::Client
