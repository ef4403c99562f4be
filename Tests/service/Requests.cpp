// The answers to the games' requests, by path. The requests are sent by the code in Source/session, which defines their
// fields.
#include "core/config/Json.h"
#include "service/Backend.h"
#include "service/Chats.h"
#include "service/Samples.h"
#include "service/Scoreboards.h"
#include "session/offline/OfflineSeasonPass.h"

namespace Brackwen::Client::Testing {

const Dictionary<std::string, Backend::Request>& Backend::Requests() {
    static const Dictionary<std::string, Request> sRequests{
        // Signing in.
        {"/accounts/login",
         [](Backend& self, const Form& form) -> JsonValue { return SignIn(self._records, "login", form); }},
        {"/accounts/create",
         [](Backend& self, const Form& form) -> JsonValue { return SignIn(self._records, "create", form); }},
        {"/accounts/bind",
         [](Backend& self, const Form& form) -> JsonValue { return SignIn(self._records, "bind", form); }},
        {"/now", [](Backend& self, const Form&) -> JsonValue { return self._services.Clock.UtcNow().Ticks(); }},
        {"/game/dcc/manifest",
         [](Backend&, const Form&) -> JsonValue { // this service has no patches
             const JsonObject manifest{{"hash", ""}, {"configHashes", JsonObject()}};
             return JsonObject{{"success", true},
                               {"data", JsonObject{{"manifest", manifest}, {"segments", JsonObject()}}}};
         }},

        // Playing.
        {"/game/create_session", [](Backend& self, const Form& form) -> JsonValue { return self.CreateSession(form); }},
        {"/game/simulate", [](Backend& self, const Form& form) -> JsonValue { return self.Simulate(form, false); }},
        {"/game/simulate/server",
         [](Backend& self, const Form& form) -> JsonValue { return self.Simulate(form, true); }},
        {"/game/fetch", [](Backend& self, const Form& form) -> JsonValue { return self.ReadDocuments(form); }},
        {"/game/fetch_session_data",
         [](Backend& self, const Form& form) -> JsonValue {
             const JsonObject documents = self.ReadDocuments(form);
             const SimResult updated(
                 self._host.UpdateSessionData(self.Player()["state"].As<std::string>(), JsonValue(documents).ToJson()));
             if (!updated.Success()) return JsonObject{{"error", updated.ErrorOrFailure()}};
             self.Player().Set("state", updated.Data);
             return JsonObject{{"session_data", documents}};
         }},
        {"/game/bingopass/get",
         [](Backend& self, const Form& form) -> JsonValue {
             return PassProgressIn(Json::GetValue<JsonValue>(self.Player(), {"documents", cPassDocument}),
                                   FieldIn(form, "zidor_pass_event_id"));
         }},

        // Other players and clubs.
        {"/game/samples/guilds",
         [](Backend& self, const Form& form) -> JsonValue {
             return FindSamples(self._records, "guilds", form, self._services.Clock.UtcNow());
         }},
        {"/game/samples/guilds/search",
         [](Backend& self, const Form& form) -> JsonValue {
             return FindSamples(self._records, "guilds", form, self._services.Clock.UtcNow());
         }},
        {"/game/samples/social_player_profile",
         [](Backend& self, const Form& form) -> JsonValue {
             return FindSamples(self._records, "social_player_profile", form, self._services.Clock.UtcNow());
         }},
        {"/game/scoreboard",
         [](Backend& self, const Form& form) -> JsonValue { return ReadScoreboard(self._records, "players", form); }},
        {"/game/scoreboard/group",
         [](Backend& self, const Form& form) -> JsonValue { return ReadScoreboard(self._records, "clubs", form); }},
        {"/game/chat_channel",
         [](Backend& self, const Form&) -> JsonValue {
             return JsonObject{{"chan", "all"}, {"url", self.Url + "/chat"}};
         }},
        {"/chat/poll", [](Backend& self, const Form& form) -> JsonValue { return self.PollClubChat(form); }},
        {"/game/groups/guild/chat",
         [](Backend& self, const Form& form) -> JsonValue {
             return JsonObject{{"idx", self.PostToClubChat(JsonValue::Parse(form.At("json")))}};
         }},

        // Reports from games. This service ignores them.
        {"/game/client_exception", [](Backend&, const Form&) -> JsonValue { return JsonObject(); }},
        {"/debug/log", [](Backend&, const Form&) -> JsonValue { return JsonObject(); }},
    };
    return sRequests;
}

// Posts a player's message to the club's chat. Only the text, the time and the portrait are taken from the request,
// because players must not be able to fake club news.
int64_t Backend::PostToClubChat(const JsonValue& written) {
    static constexpr size_t cLongest = 10'000;
    if (_club.empty()) throw InvalidOperationException("The player isn't in a club.");
    const JsonValue club = ClubOf(_player);
    JsonObject message{{"qzid", _player}, {"user", club["members"][std::to_string(_player)]["name"]}};
    for (const char* part : {"text", "avatar", "badge", "badgeSet", "frame", "ts"})
        if (const auto* text = written[part].TryAs<std::string>()) message.Set(part, *text);
    if (JsonValue(message).ToJson().size() > cLongest) throw InvalidOperationException("The message is too long.");
    return PostToChat(_records, club["chat_channel"].As<std::string>(), std::move(message), _services.Clock.UtcNow());
}

} // namespace Brackwen::Client::Testing
