#include "session/accounts/AccountServer.h"

#include "core/config/Json.h"
#include "session/online/QzNetworkingExtensions.h"

namespace Brackwen::Client {

QzProviderAuthData QzProviderAuthData::FromJson(const JsonValue& json) {
    return {.provider = Json::GetValue<std::string>(json, "provider"),
            .token = Json::GetValue<std::string>(json, "token"),
            .uuid = Json::GetValue<std::string>(json, "uuid"),
            .forceRefreshToken = Json::GetValue<bool>(json, "forceRefreshToken")};
}

JsonObject QzProviderAuthData::ToJson() const {
    return {{"provider", provider}, {"token", token}, {"uuid", uuid}, {"forceRefreshToken", forceRefreshToken}};
}

static JsonObject Read(const std::string& content) {
    try {
        return JsonValue::Parse(content).As<JsonObject>();
    } catch (const Exception&) {
        throw QzAuthServerConnectionException("The account server's answer isn't an object.", std::current_exception());
    }
}

static void ThrowIfRefused(const JsonObject& reply) {
    const auto error = Json::GetValue<std::string>(reply, "error");
    if (error.empty()) return;
    if (error == "ExistingAuthBinding") throw QzAuthExistingBindingException(Json::GetValue<JsonArray>(reply, "data"));
    if (error == "UnboundProviderUUID") throw QzAuthUnboundException();
    if (error == "Unauthorized") throw QzAuthException(error);
    throw QzAuthServerConnectionException(error);
}

Task<JsonObject> AccountServer::Request(std::string command, QzProviderAuthData identity, Fields more) {
    Fields fields{{"provider", identity.provider}, {"uuid", identity.uuid}, {"token", identity.token}};
    if (identity.forceRefreshToken) fields.Add("refresh", "1");
    for (const auto& [name, value] : more) fields.Add(name, value);
    std::string content;
    try {
        const Engine::QzHttpRequest request{.Url = _url + "/" + command,
                                            .Method = "POST",
                                            .Content = Engine::BuildFormURLEncodedContent(fields),
                                            .Headers = {{"qz-client", _client}}};
        content = (co_await StartRequestUntilAnsweredAsync(*_clock, _http, request)).Content;
    } catch (const Engine::QzHttpException& e) {
        throw QzAuthServerConnectionException(e.Message(), std::current_exception());
    }
    JsonObject reply = Read(content);
    ThrowIfRefused(reply);
    co_return reply;
}

} // namespace Brackwen::Client
