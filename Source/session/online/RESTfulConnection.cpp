#include "session/online/RESTfulConnection.h"

#include "core/logging/QzLogger.h"
#include "core/logging/Redaction.h"
#include "session/diagnostics/FailureText.h"

namespace Brackwen::Client {

static constexpr int32_t cNumConnectionRetries = 3; // including the first attempt

Engine::QzHttpRequest RESTfulConnection::BuildRequest(std::string_view endpoint, FormFields fields,
                                                      std::string_view method) const {
    for (const auto& [name, value] : Fields)
        if (!fields.Contains(name)) fields.Add(name, value);
    const std::string form = Engine::BuildFormURLEncodedContent(fields);
    std::string url = _url + std::string(endpoint);
    if (method == "POST") return {.Url = url, .Method = "POST", .Content = form, .Headers = Headers};
    if (!form.empty()) url += (endpoint.find('?') == endpoint.npos ? "?" : "&") + form;
    return {.Url = url, .Headers = Headers};
}

Task<RESTfulResponse> RESTfulConnection::RequestAsync(std::string endpoint, FormFields fields, RequestType type,
                                                      std::string method) {
    if (type == RequestType::Concurrent) return Send({}, std::move(endpoint), std::move(fields), std::move(method));
    const auto request = Send(_lastSequenced, std::move(endpoint), std::move(fields), std::move(method));
    _lastSequenced = request;
    return request;
}

static RESTfulResponse Read(Engine::QzHttpResponse reply) {
    using enum RESTfulResponse::ErrorType;
    RESTfulResponse response;
    try {
        if (JsonValue json = JsonValue::Parse(reply.Content); json.Is<JsonObject>())
            response.JSONContent = std::move(json);
    } catch (const FormatException&) {
    }
    const std::string* error = response.JSONContent["error"].TryAs<std::string>();
    response.Error = reply.Headers.Count() == 0 ? Connection : error ? Server : None;
    if (response.Error == Server) response.ErrorMessage = *error;
    response.Headers = std::move(reply.Headers);
    response.RawContent = std::move(reply.Content);
    return response;
}

// Formats the fields for the log, without tokens and without text written by players.
static std::string DescribeForLog(std::string_view endpoint, const RESTfulConnection::FormFields& fields) {
    static constexpr std::string_view cHidden[] = {"commands", "json", "exception", "criteria"};
    if (endpoint == "/debug/log") return "{}"; // this request sends the log itself
    JsonObject shown;
    for (const auto& [name, value] : fields) {
        if (std::ranges::count(cHidden, name)) continue;
        try {
            shown.Set(name, JsonValue::Parse(value)); // parsed, because values inside may be secret, too
        } catch (const FormatException&) {
            shown.Set(name, value);
        }
    }
    return WithoutSecrets(shown).ToJson();
}

Task<RESTfulResponse> RESTfulConnection::Send(Task<> previous, std::string endpoint, FormFields fields,
                                              std::string method) {
    if (previous) co_await previous.End();
    QzLogger::LogDebug("RestfulConnection", "{0} {1} {2}", method, endpoint, DescribeForLog(endpoint, fields));
    const Engine::QzHttpRequest request = BuildRequest(endpoint, std::move(fields), method);
    RESTfulResponse response;
    try {
        for (int32_t tries = 0; tries < cNumConnectionRetries; ++tries) {
            response = Read(co_await _httpClient->StartRequest(request));
            if (response.Error != RESTfulResponse::ErrorType::Connection) break;
        }
    } catch (...) {
        response.Error = RESTfulResponse::ErrorType::Internal;
        response.Failure = std::current_exception();
        response.ErrorMessage = FailureText::Of(response.Failure).trace;
    }
    co_return response;
}

} // namespace Brackwen::Client
