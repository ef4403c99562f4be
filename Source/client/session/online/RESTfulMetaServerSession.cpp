#include "client/session/online/RESTfulMetaServerSession.h"

#include "client/frame/TaskExtensions.h"
#include "client/session/SessionEvents.h"
#include "client/session/SessionExceptions.h"
#include "core/config/Json.h"
#include "core/events/Publish.h"
#include "core/hashing/FNVHasher.h"
#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"

namespace Brackwen::Client {

using FormFields = RESTfulConnection::FormFields;

static std::string Require(const JsonObject& reply, std::string_view key) {
    std::string text;
    if (!Json::TryGetValue(reply, key, text))
        throw KeyNotFoundException("dictionary does not contain key: " + std::string(key));
    return text;
}

RESTfulMetaServerSession::RESTfulMetaServerSession(Services services, const JsonObject& reply)
    : _services(std::move(services)), _traffic(_services.Content, _services.Store),
      _configuration{.SessionId = Require(reply, "sid"),
                     .EncodedGameState = Require(reply, "game_state"),
                     .EnvConfigJson = reply,
                     .SendLogErrorsToServer = Json::GetValue<bool>(reply, {"logging", "send_log_errors"}),
                     .SendLogWarningsToServer = Json::GetValue<bool>(reply, {"logging", "send_log_warnings"})} {}

Task<RESTfulResponse> RESTfulMetaServerSession::Upload(std::string endpoint, SimCommandBatch batch, JsonObject fetch) {
    batch.SessionID = _configuration.SessionId;
    FormFields fields{{"batch_id", std::to_string(batch.SequenceID)}, {"commands", _traffic.Encode(batch)}};
    if (!fetch.IsEmpty()) fields.Add("fetch", JsonValue(fetch).ToJson());
    RESTfulResponse response =
        co_await _services.Connection->RequestAsync(endpoint, std::move(fields), RequestType::Sequenced);
    CheckAndHandleError(response);
    co_return response;
}

Task<> RESTfulMetaServerSession::UploadSimCommandsAsync(SimCommandBatch commandBatch) {
    co_await Upload("/game/simulate", std::move(commandBatch), {});
}

Task<ServerFirstResponse> RESTfulMetaServerSession::UploadServerFirstSimCommandAsync(SimCommandBatch commandBatch,
                                                                                     Sim::FetchRequests fetchRequests) {
    const RESTfulResponse response =
        co_await Upload("/game/simulate/server", commandBatch, FormatFetchRequestJson(fetchRequests));
    co_return _traffic.ReadServerFirst(response.JSONContent);
}

// A new state isn't all that the server may have to say.
void RESTfulMetaServerSession::CheckAndHandleError(const RESTfulResponse& response) {
    using enum RESTfulResponse::ErrorType;
    const Ref<DirectEventDispatcher>& presentation = _services.Presentation;
    if (!response.IsInError()) {
        if (response.Headers.Contains("qz-version-reset") || response.Headers.Contains("qz-session-reset"))
            return PublishGlobal(presentation, SessionResetRequestEvent());
        const JsonArray* events = response.JSONContent["session_events"].TryAs<JsonArray>();
        if (!events || events->IsEmpty()) return;
        SessionEvents all;
        for (const JsonValue& event : *events) {
            const std::string* name = event.TryAs<std::string>();
            all.Events.push_back(name ? *name : event.IsNull() ? "" : event.ToJson());
        }
        return PublishGlobal(presentation, all);
    }
    if (response.ErrorMessage == "InvalidProtodataVersion")
        return PublishGlobal(presentation, SessionResetRequestEvent());
    if (response.ErrorMessage == "InvalidDCCVersion")
        return PublishGlobal(Sim::SimEventDomains::Meta(), DCCServerRequestUpdateEvent());
    if (response.Error != Server) throw SessionResponseException(response);
    if (_services.UploadDebugState)
        SendDebugInfo({{"qzid", std::to_string(_services.AuthData.QzID)},
                       {"message", "out of sync"},
                       {"state", _services.Store->RetrievePersistencyData()}});
    throw OutOfSyncException(response.ErrorMessage);
}

Task<FetchedValues> RESTfulMetaServerSession::Fetch(Sim::FetchRequests fetchRequests, FetchOption option) {
    const bool isStored = option == FetchOption::SynchronizePersistence;
    Sim::FetchKeyMapping keys;
    const JsonValue requests = FormatFetchRequestJson(fetchRequests, &keys);
    if (requests.As<JsonObject>().IsEmpty()) co_return FetchedValues();
    const RESTfulResponse response = co_await _services.Connection->RequestAsync(
        isStored ? "/game/fetch_session_data" : "/game/fetch", {{"fetch", requests.ToJson()}},
        isStored ? RequestType::Sequenced : RequestType::Concurrent);
    const JsonObject* reply = response.JSONContent.TryAs<JsonObject>();
    const JsonValue documents =
        reply && reply->Contains("session_data") ? (*reply)["session_data"] : response.JSONContent;
    if (response.IsInError() || !documents.Is<JsonObject>()) {
        QzLogger::LogWarning(LogChannel, "Fetch Response was empty. {0}", response.ErrorMessage);
        co_return FetchedValues();
    }
    FetchedValues values = _traffic.ReadFetched(documents.As<JsonObject>(), keys, option);
    if (values.Count() < keys.Count())
        QzLogger::LogWarning(LogChannel, "Fetch Request/Response missing elements.\nRequested: {0}\nReceived:\n{1}",
                             requests, documents);
    co_return values;
}

bool RESTfulMetaServerSession::ShouldSendException(const std::string& stackTrace) const {
    return stackTrace.empty() || !_sentExceptionTraces.Contains(stackTrace);
}

void RESTfulMetaServerSession::SendClientException(std::string message, std::string stackTrace, bool wasShown,
                                                   std::function<void(bool)> onComplete) {
    if (!stackTrace.empty()) _sentExceptionTraces.Add(stackTrace);
    const int32_t correlation = Hashing::HashingExt::FNVHash(_services.ClientExceptionSalt + stackTrace);
    Task<RESTfulResponse> sent = _services.Connection->RequestAsync(
        "/game/client_exception", {{"device_model", _services.Device.Model},
                                   {"device_os", _services.Device.System},
                                   {"exception", message + "\n" + stackTrace},
                                   {"cor", Format("{0:X}", static_cast<uint32_t>(correlation))},
                                   {"shown", wasShown ? "true" : "false"},
                                   {"editor", "false"}});
    (void)ContinueWith(std::move(sent), [onComplete = std::move(onComplete)](const Task<RESTfulResponse>& response) {
        if (onComplete) onComplete(!response.Result().IsInError());
    });
}

void RESTfulMetaServerSession::SendDebugInfo(Dictionary<std::string, std::string> body) {
    (void)_services.Connection->RequestAsync("/debug/log", std::move(body));
}

static FormFields FormOf(const ScoreboardRequest& request) {
    return {{"sb_name", request.ScoreboardName},
            {"entry_id", request.AlwaysIncludeEntryId},
            {"bucket", request.Bucket},
            {"size", request.Count == -1 ? "" : std::to_string(request.Count)}};
}

Task<ScoreboardResponse> RESTfulMetaServerSession::RequestScoreboard(ScoreboardRequest request) {
    const RESTfulResponse response = co_await _services.Connection->RequestAsync("/game/scoreboard", FormOf(request));
    co_return response.IsInError() ? ScoreboardResponse() : ScoreboardResponse::FromJson(response.JSONContent);
}

Task<GroupScoreboardResponse> RESTfulMetaServerSession::RequestGroupScoreboard(ScoreboardRequest request) {
    const RESTfulResponse response =
        co_await _services.Connection->RequestAsync("/game/scoreboard/group", FormOf(request));
    co_return response.IsInError() ? GroupScoreboardResponse()
                                   : GroupScoreboardResponse::FromJson(response.JSONContent);
}

Task<int32_t> RESTfulMetaServerSession::SendChatMessage(Dictionary<std::string, std::string> fullMsgData) {
    JsonObject message;
    for (const auto& [name, text] : fullMsgData) message.Set(name, text);
    const RESTfulResponse response =
        co_await _services.Connection->RequestAsync("/game/groups/guild/chat", {{"json", JsonValue(message).ToJson()}});
    if (response.IsInError()) throw InvalidOperationException(response.ErrorMessage);
    int32_t index = 0;
    if (!Json::TryGetValue(response.JSONContent, "idx", index))
        throw InvalidOperationException("The server gave the message no number.");
    co_return index;
}

Task<std::optional<std::string>> RESTfulMetaServerSession::GetUserZidorPassData(std::string eventId,
                                                                                std::string tzOffset) {
    const RESTfulResponse response = co_await _services.Connection->RequestAsync(
        "/game/bingopass/get", {{"zidor_pass_event_id", eventId}, {"tz_offset", tzOffset}});
    if (!response.IsInError()) co_return response.RawContent;
    QzLogger::LogError("zidor_pass", "GetUserZidorPassDataError: {0}", response.ErrorMessage);
    co_return std::nullopt;
}

} // namespace Brackwen::Client
