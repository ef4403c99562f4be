// The requests of RESTfulMetaServerSession that don't involve the player's state, such as scoreboards, clubs and
// failure reports. They don't wait for the player's commands.
#include "core/config/Json.h"
#include "core/hashing/FNVHasher.h"
#include "core/logging/QzLogger.h"
#include "game/telemetry/PlayerFields.h"
#include "runtime/Heap.h"
#include "runtime/time/SystemClock.h"
#include "screens/frame/TaskExtensions.h"
#include "session/online/RESTfulMetaServerSession.h"

namespace Brackwen::Client {

using FormFields = RESTfulConnection::FormFields;

bool RESTfulMetaServerSession::ShouldSendException(const std::string& stackTrace) const {
    return stackTrace.empty() || !_sentExceptionTraces.Contains(stackTrace);
}

std::string RESTfulMetaServerSession::StandardFields() const {
    JsonObject fields;
    for (const auto& [field, setting] :
         {std::pair("environment", "environment"), {"app_version", "bundleVersion"}, {"platform", "appPlatform"}})
        fields.Set(field, _services.Config->GetValue<std::string>(setting));
    try {
        if (const auto sim = _services.Player ? _services.Player->Sim() : nullptr) PlayerFields::Standard(*sim, fields);
    } catch (const Exception&) { // the failure that is being reported may have broken the player's simulation
    }
    fields.Set("tse", SystemClock::Now().ToUnixMilliseconds());
    return JsonValue(fields).ToJson();
}

void RESTfulMetaServerSession::SendClientException(std::string message, std::string stackTrace, bool wasShown,
                                                   std::function<void(bool)> onComplete) {
    if (!stackTrace.empty()) _sentExceptionTraces.Add(stackTrace);
    const int32_t correlation = Hashing::HashingExt::FNVHash(_services.ClientExceptionSalt + stackTrace);
    const Heap heap = Heap::Read();
    Task<RESTfulResponse> sent = _services.Connection->RequestAsync(
        "/game/client_exception", {{"device_model", _services.Device.Model},
                                   {"device_os", _services.Device.System},
                                   {"exception", message + "\n" + stackTrace},
                                   {"cor", Format("{0:X}", static_cast<uint32_t>(correlation))},
                                   {"shown", wasShown ? "true" : "false"},
                                   {"standardFields", StandardFields()},
                                   {"mono_heap_used", std::to_string(heap.used)},
                                   {"mono_heap_reserved", std::to_string(heap.reserved)},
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
    const RESTfulResponse response = co_await RequestWithRetry("/game/scoreboard", FormOf(request));
    co_return response.IsInError() ? ScoreboardResponse() : ScoreboardResponse::FromJson(response.JSONContent);
}

Task<GroupScoreboardResponse> RESTfulMetaServerSession::RequestGroupScoreboard(ScoreboardRequest request) {
    const RESTfulResponse response = co_await RequestWithRetry("/game/scoreboard/group", FormOf(request));
    co_return response.IsInError() ? GroupScoreboardResponse()
                                   : GroupScoreboardResponse::FromJson(response.JSONContent);
}

// Returns all documents in the response that are objects. Rethrows the original exception of a failed request.
Task<JsonArray> RESTfulMetaServerSession::RequestDocuments(std::string endpoint, FormFields fields) {
    const RESTfulResponse response = co_await RequestWithRetry(std::move(endpoint), std::move(fields));
    if (response.Failure) std::rethrow_exception(response.Failure);
    if (response.IsInError()) throw InvalidOperationException(response.ErrorMessage);
    JsonArray documents;
    if (const JsonArray* found = response.JSONContent["docs"].TryAs<JsonArray>())
        for (const JsonValue& document : *found)
            if (document.Is<JsonObject>()) documents.Add(document);
    co_return documents;
}

Task<std::vector<Ref<SocialPlayerProfile>>> RESTfulMetaServerSession::RequestSocialPlayers(std::vector<int64_t> ids) {
    JsonArray players;
    std::vector<int64_t> bots;
    for (int64_t id : ids)
        if (id >= -1)
            players.Add(id);
        else
            bots.push_back(id);
    std::vector<Ref<SocialPlayerProfile>> profiles;
    if (!players.IsEmpty())
        for (const JsonValue& found :
             co_await RequestDocuments("/game/samples/social_player_profile", {{"ids", JsonValue(players).ToJson()}}))
            profiles.push_back(SocialPlayerProfile::CreateFromDictionary(found.As<JsonObject>(), *_services.Content));
    for (int64_t id : bots) profiles.push_back(_bots.CreateProfile(id));
    co_return profiles;
}

Task<std::vector<ClubDescriptor>> RESTfulMetaServerSession::SearchGuilds(GuildSearchType searchType,
                                                                         std::string value) {
    const JsonValue ids = JsonArray{value};
    const JsonValue criteria =
        value.empty() ? JsonObject() : JsonObject{{"type", "fuzzy"}, {"field", "group_name"}, {"value", value}};
    const JsonArray found =
        searchType == GuildSearchType::GroupId
            ? co_await RequestDocuments("/game/samples/guilds", {{"ids", ids.ToJson()}})
            : co_await RequestDocuments("/game/samples/guilds/search", {{"criteria", criteria.ToJson()}});
    std::vector<ClubDescriptor> clubs;
    for (const JsonValue& club : found) clubs.push_back(ClubDescriptor::CreateDescriptor(club.As<JsonObject>()));
    co_return clubs;
}

Task<int32_t> RESTfulMetaServerSession::SendChatMessage(Dictionary<std::string, std::string> fullMsgData) {
    JsonObject message;
    for (const auto& [name, text] : fullMsgData) message.Set(name, text);
    const RESTfulResponse response =
        co_await _services.Connection->RequestAsync("/game/groups/guild/chat", {{"json", JsonValue(message).ToJson()}});
    if (response.IsInError()) throw InvalidOperationException(response.ErrorMessage, response.Failure);
    int32_t index = 0;
    if (!Json::TryGetValue(response.JSONContent, "idx", index))
        throw InvalidOperationException("The server gave the message no number.");
    co_return index;
}

Task<std::optional<std::string>> RESTfulMetaServerSession::GetUserZidorPassData(std::string eventId,
                                                                                std::string tzOffset) {
    const RESTfulResponse response =
        co_await RequestWithRetry("/game/bingopass/get", {{"zidor_pass_event_id", eventId}, {"tz_offset", tzOffset}});
    if (!response.IsInError()) co_return response.RawContent;
    QzLogger::LogError("zidor_pass", "GetUserZidorPassDataError: {0}", response.ErrorMessage);
    co_return std::nullopt;
}

Task<bool> RESTfulMetaServerSession::RequestCheatResetMileStone(std::string eventId, int64_t playerId) {
    const RESTfulResponse response = co_await _services.Connection->RequestAsync(
        "/game/bingopass/resetProgressZidorPassData",
        {{"zidor_pass_event_id", eventId}, {"qzid", std::to_string(playerId)}});
    if (response.IsInError()) QzLogger::LogError("zidor_pass", "{0}", response.ErrorMessage);
    co_return !response.IsInError();
}

RollingOfferUserAttribute RollingOfferUserAttribute::FromJson(const JsonValue& json) {
    RollingOfferUserAttribute offer;
    Json::TryGetValue(json, "EventId", offer.EventId);
    Json::TryGetValue(json, "RollingOfferProgress", offer.RollingOfferProgress);
    if (auto modifiers = Json::GetValueAsList<std::string>(json, "RollingOfferEconEQModifier"))
        offer.RollingOfferEconEQModifier = std::move(*modifiers);
    Json::TryGetValue(json, "StartTime", offer.StartTime);
    Json::TryGetValue(json, "EndTime", offer.EndTime);
    Json::TryGetValue(json, "RollingOfferItemCount", offer.RollingOfferItemCount);
    if (!json["SeasonCompleted"].IsNull()) offer.SeasonCompleted = Json::GetValue<int32_t>(json, "SeasonCompleted");
    if (!json["LastSeasonCompleted"].IsNull())
        offer.LastSeasonCompleted = Json::GetValue<bool>(json, "LastSeasonCompleted");
    return offer;
}

Task<std::optional<RollingOfferUserAttribute>>
RESTfulMetaServerSession::GetRollingOfferUserAttribute(std::string eventId) {
    const RESTfulResponse response =
        co_await RequestWithRetry("/game/player-attributes/rolling-offer", {{"eventId", eventId}});
    if (response.IsInError()) {
        QzLogger::LogError("rolling_offer", "GetRollingOfferUserAttribute: {0}", response.ErrorMessage);
        co_return std::nullopt;
    }
    std::optional<RollingOfferUserAttribute> offer;
    try {
        offer = RollingOfferUserAttribute::FromJson(response.JSONContent.As<JsonObject>());
    } catch (const InvalidCastException&) { // the answer isn't an object, or its modifiers aren't all strings
        QzLogger::LogError("rolling_offer", "GetRollingOfferUserAttribute: error parsing");
    }
    co_return offer && offer->EndTime != 0 ? offer : std::nullopt;
}

} // namespace Brackwen::Client
