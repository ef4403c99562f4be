#include "slots/network/NetworkManager.h"

#include "slots/config/JsonReader.h"

namespace ZodaDerira2 {

namespace {

using Reply = std::shared_ptr<std::optional<std::string>>;

JsonValue NumberOf(const Decimal& number) { return JsonValue::Parse(number.ToString()); }

JsonObject JsonOf(const Balances& balances) {
    JsonArray deltas;
    for (const Delta& delta : balances.Deltas)
        deltas.Add(JsonObject{{"Amount", NumberOf(delta.Amount)},
                              {"CurrencyType", static_cast<int32_t>(delta.CurrencyType)},
                              {"Reason", delta.Reason},
                              {"MetaData", delta.MetaData}});
    return {{"Credits", NumberOf(balances.Credits)},
            {"Experience", NumberOf(balances.Experience)},
            {"LevelIndexPoint", NumberOf(balances.LevelIndexPoint)},
            {"Level", balances.Level},
            {"Loyalty", NumberOf(balances.Loyalty)},
            {"Premium", NumberOf(balances.Premium)},
            {"Deltas", deltas}};
}

} // namespace

QzHttpRequest NetworkManager::RequestFor(const std::string& path, std::string content) const {
    const char* method = content.empty() ? "GET" : "POST";
    return {.Url = _rootUrl + path,
            .Method = method,
            .Content = std::move(content),
            .Headers = {{"Content-Type", "application/json"},
                        {"X-Client-Version", "9.99.0"},
                        {"X-Device-Id", _deviceId},
                        {"X-Store-Type", "Apple"},
                        {"X-Platform-Type", "Ios"}}};
}

Routine NetworkManager::Reauthenticate() {
    const auto self = RefTo(this);
    QzHttpRequest request = RequestFor("authenticate");
    request.Headers["WyToken"] = _userToken;
    try {
        const QzHttpResponse reply = co_await _http->StartRequest(std::move(request));
        _accessToken = JsonValue::Parse(reply.Content)["AccessToken"].As<std::string>();
    } catch (const Exception& e) {
        QzLogger::LogError("Slots", "Could not log in. {0}", e.Message());
    }
}

Routine NetworkManager::Send(QzHttpRequest request, Reply reply) {
    static constexpr int32_t cTries = 3;
    const auto self = RefTo(this);
    for (int32_t left = cTries; left > 0; --left) {
        request.Headers["Authorization"] = "Token " + _accessToken;
        try {
            *reply = (co_await _http->StartRequest(request)).Content;
            co_return;
        } catch (const QzHttpException& e) {
            QzLogger::LogError("Slots", "Transaction {0} Failed: {1}", request.Url, e.Message());
        }
        if (left == 1) co_return;
        co_await TimeSpan::FromSeconds(2);
        co_await Reauthenticate();
    }
}

Routine NetworkManager::PerformRequest(RequestData request, IGameApiContract::TextCallback success,
                                       IGameApiContract::TextCallback failure) {
    const auto reply = std::make_shared<std::optional<std::string>>();
    QzHttpRequest sent = RequestFor("games/" + request.BasePath, request.PostData);
    sent.Method = "POST"; // even without a body and for GET requests
    if (request.Method == RequestData::HttpMethod::Get) sent.Headers["X-HTTP-Method-Override"] = "GET";
    sent.Headers["Accept-Type"] = "application/json";
    co_await Send(std::move(sent), reply);
    if (*reply)
        success(**reply);
    else
        failure("Network Error. Please restart client");
}

Routine NetworkManager::GetBalance(std::function<void(const Balances&)> success) {
    const auto reply = std::make_shared<std::optional<std::string>>();
    co_await Send(RequestFor("balances"), reply);
    try {
        Balances balances;
        if (*reply) JsonReader().Read(Place::Of(balances), JsonValue::Parse(**reply).As<JsonObject>());
        if (*reply) co_return success(balances);
    } catch (const Exception& e) {
        QzLogger::LogError("Slots", "{0}", MessageWithPlace(e));
    }
    QzLogger::LogError("Slots", "Could not get player balance.");
}

Routine NetworkManager::PutBalance(Balances balances) {
    QzHttpRequest request = RequestFor("balances", JsonValue(JsonOf(balances)).ToJson());
    request.Headers["X-HTTP-Method-Override"] = "PUT";
    co_await Send(std::move(request), std::make_shared<std::optional<std::string>>());
}

} // namespace ZodaDerira2
