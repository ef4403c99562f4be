#include "session/online/RESTfulMetaServerSession.h"

#include "core/config/Json.h"
#include "core/events/Publish.h"
#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"
#include "runtime/tasks/Delay.h"
#include "screens/frame/TaskExtensions.h"
#include "serialization/SerializationUtil.h"
#include "session/AppStateChangedEvent.h"
#include "session/SessionEvents.h"
#include "session/SessionExceptions.h"
#include "session/online/QzNetworkingExtensions.h"

namespace Brackwen::Client {

using FormFields = RESTfulConnection::FormFields;

static std::string RequireText(const JsonObject& reply, std::string_view key) {
    std::string text;
    if (!Json::TryGetValue(reply, key, text))
        throw KeyNotFoundException("dictionary does not contain key: " + std::string(key));
    return text;
}

RESTfulMetaServerSession::RESTfulMetaServerSession(Services services, const JsonObject& reply)
    : _services(std::move(services)), _traffic(_services.Content, _services.Store),
      _configuration{.SessionId = RequireText(reply, "sid"),
                     .EncodedGameState = RequireText(reply, "game_state"),
                     .EnvConfigJson = reply,
                     .ServerVersion = _services.Connection->Headers.Contains("qz-version")
                                          ? _services.Connection->Headers.At("qz-version")
                                          : "",
                     .SendLogErrorsToServer = Json::GetValue<bool>(reply, {"logging", "send_log_errors"}),
                     .SendLogWarningsToServer = Json::GetValue<bool>(reply, {"logging", "send_log_warnings"})},
      _bots(_services.Content, _services.Clock) {
    _subscriber.SubscribeGlobal(_services.Presentation, [this](const AppStateChangedEvent& event) {
        if (event.StateChange == AppStateChange::Unpaused) _awakeSince = _services.Clock.Elapsed();
    });
    _subscriber.SubscribeGlobal(_services.Presentation, [this](const NextSessionEvent&) { _isOver = true; });
}

// Returns whether the failure was reported by a gateway. A gateway rejects all requests while a service is down, so
// retrying is pointless.
static bool IsGatewayError(const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const Engine::QzHttpException& e) {
        return e.Response.ResponseCode >= 500;
    } catch (...) {
        return false;
    }
}

static bool EndsSession(const RESTfulResponse& response) {
    return response.Headers.Contains("qz-version-reset") || response.Headers.Contains("qz-session-reset");
}

// Returns whether the response comes from a gateway, or from a network that requires a login, instead of the game's
// server. The game's server returns a JSON object or list, or nothing.
static bool IsFromAnotherServer(const RESTfulResponse& response) {
    const bool isEmpty = response.RawContent.empty(), isObject = !response.JSONContent.IsNull();
    if (response.IsInError() || EndsSession(response) || isEmpty || isObject) return false;
    try {
        const JsonValue json = JsonValue::Parse(response.RawContent);
        return !json.IsNull() && !json.Is<JsonArray>();
    } catch (const FormatException&) {
        return true;
    }
}

Task<RESTfulResponse> RESTfulMetaServerSession::RequestWithRetry(std::string endpoint, FormFields fields, Source source,
                                                                 RequestType type) {
    static constexpr TimeSpan cTimeout = TimeSpan::FromSeconds(10), cRetryDelay = TimeSpan::FromSeconds(1);
    const Ref<RESTfulMetaServerSession> self = RefTo(this); // kept alive, because the client may start another session
    const TimeSpan start = _services.Clock.Elapsed();
    for (;;) {
        RESTfulResponse response = co_await _services.Connection->RequestAsync(endpoint, fields, type);
        const bool isWorthRepeating = source == Source::GamesServer
                                          ? IsWithoutAnswer(response.Failure) || IsFromAnotherServer(response)
                                          : IsWithoutAnswer(response.Failure) && !IsGatewayError(response.Failure);
        const TimeSpan waited = _services.Clock.Elapsed() - std::max(start, _awakeSince);
        if (!isWorthRepeating || waited >= cTimeout) co_return response;
        co_await Delay(_services.Clock, cRetryDelay);
    }
}

Task<RESTfulResponse> RESTfulMetaServerSession::Upload(std::string endpoint, SimCommandBatch batch, JsonObject fetch) {
    batch.SessionID = _configuration.SessionId;
    FormFields fields{{"batch_id", std::to_string(batch.SequenceID)}, {"commands", _traffic.Encode(batch)}};
    if (!fetch.IsEmpty()) fields.Add("fetch", JsonValue(fetch).ToJson());
    RESTfulResponse response =
        co_await _services.Connection->RequestAsync(endpoint, std::move(fields), RequestType::Sequenced);
    if (IsFromAnotherServer(response)) response.Error = RESTfulResponse::ErrorType::Connection;
    CheckAndHandleError(response);
    co_return response;
}

Task<> RESTfulMetaServerSession::UploadSimCommandsAsync(SimCommandBatch commandBatch) {
    co_await Upload("/game/simulate", std::move(commandBatch), {});
}

Task<ServerFirstResponse> RESTfulMetaServerSession::UploadServerFirstSimCommandAsync(SimCommandBatch commandBatch,
                                                                                     FetchRequests fetchRequests) {
    try {
        const RESTfulResponse response =
            co_await Upload("/game/simulate/server", commandBatch, FormatFetchRequestJson(fetchRequests));
        ServerFirstResponse answer = _traffic.ReadServerFirst(response.JSONContent);
        QzLogger::LogDebug("RESTSess", "Sync session data");
        co_return answer;
    } catch (Exception& failure) {
        failure.Data()["sim_command"] = TextOf(commandBatch.Commands.at(0));
        throw;
    }
}

// Converts the error code of a refused request. The player is told the reason if there is an exception for the code.
// Otherwise, the player is only asked to restart the game.
static OutOfSyncException RefusalOf(const RESTfulResponse& response) {
    const std::string& word = response.ErrorMessage;
    std::exception_ptr cause;
    if (word == cSessionReplaced) cause = std::make_exception_ptr(SessionReplacedException());
    if (word == "Banned") cause = std::make_exception_ptr(BannedUserException());
    if (word == "Unauthorized") cause = std::make_exception_ptr(UnauthorizedException());
    return OutOfSyncException(word, cause);
}

// Publishes an event if the response requires a new session or new content, or contains session events. Throws for all
// other errors.
void RESTfulMetaServerSession::CheckAndHandleError(const RESTfulResponse& response) {
    using enum RESTfulResponse::ErrorType;
    const Ref<DirectEventDispatcher>& presentation = _services.Presentation;
    if (!response.IsInError()) {
        if (EndsSession(response)) return PublishGlobal(presentation, SessionResetRequestEvent());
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
    // Sends the same report that testers can send with ExceptionManager::SendDebugState().
    const auto sim = _services.Player ? _services.Player->Sim() : nullptr;
    if (sim && _services.Config->GetValue<bool>("upload_debug_state"))
        SendDebugInfo({{"qzid", std::to_string(_services.AuthData.QzID)},
                       {"build", _services.Config->GetValue<std::string>("client")},
                       {"message", "out of sync"},
                       {"state", Serialization::SerializationUtil::SerializeToBase64(sim)}});
    throw RefusalOf(response);
}

static constexpr std::string_view cFetchChannel = "RESTfulMetaSimSession";

// Returns the documents' names for the log. Their contents would be too long: a document may describe a whole club.
static std::string NamesOf(const auto& documents) {
    std::string names;
    for (const auto& [name, document] : documents)
        if (name != SimTraffic::cSharedValues) names += (names.empty() ? "" : ",") + name;
    return names;
}

Task<FetchedValues> RESTfulMetaServerSession::Fetch(FetchRequests fetchRequests, FetchOption option) {
    const bool isStored = option == FetchOption::SynchronizePersistence;
    FetchKeyMapping keys;
    const JsonValue requests = FormatFetchRequestJson(fetchRequests, &keys);
    if (requests.As<JsonObject>().IsEmpty()) co_return FetchedValues();
    const RESTfulResponse response =
        co_await RequestWithRetry(isStored ? "/game/fetch_session_data" : "/game/fetch", {{"fetch", requests.ToJson()}},
                                  Source::GamesServer, isStored ? RequestType::Sequenced : RequestType::Concurrent);
    // Makes sure that the player is told if another session has replaced this one, even if the caller ignores the
    // failed request.
    if (response.ErrorMessage == cSessionReplaced && !_isOver)
        DeferredClient::ForgetTask(FailedTask(std::make_exception_ptr(RefusalOf(response))));
    const JsonObject* reply = response.JSONContent.TryAs<JsonObject>();
    const JsonValue documents =
        reply && reply->Contains("session_data") ? (*reply)["session_data"] : response.JSONContent;
    if (isStored) QzLogger::LogDebug(cFetchChannel, "Fetching session data with uri: /game/fetch_session_data");
    const JsonObject* received = documents.TryAs<JsonObject>();
    if (response.IsInError() || !received || received->IsEmpty()) {
        QzLogger::LogWarning(cFetchChannel, "Fetch Response was empty.");
        co_return FetchedValues();
    }
    FetchedValues values = _traffic.ReadFetched(*received, keys, option);
    if (values.Count() < keys.Count()) {
        const JsonObject* shared = (*received)[SimTraffic::cSharedValues].TryAs<JsonObject>();
        QzLogger::LogWarning(cFetchChannel,
                             "Fetch Request/Response missing elements.\nRequested: {0}\nReceived:\n"
                             "  shared_values: {1}\n  session: {2}",
                             NamesOf(keys), shared ? NamesOf(*shared) : "", NamesOf(*received));
    }
    co_return values;
}

} // namespace Brackwen::Client
