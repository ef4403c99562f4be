// Executes the actions that the game's server requests from its service. Source/server/actions defines the fields of
// each action. Ignores actions that aren't needed for testing: "ab_info", "user_attributes", "record_corvath_purchase",
// "add_corvath_vip_points", "pass_point_earned", "zidor_pass_activate", "register_message_box",
// "deregister_message_box" and "send_bulk_messages".
#include "core/config/Json.h"
#include "server/Groups.h"
#include "service/Backend.h"
#include "service/Letters.h"
#include "service/Samples.h"
#include "service/Scoreboards.h"
#include "session/offline/OfflineSeasonPass.h"

namespace Brackwen::Client::Testing {

void Backend::RegisterActions() {
    const auto on = [this](const char* action, auto work) {
        _actions.Register(action, [this, action, work](const std::string&, const JsonValue& data) -> Outcome {
            std::string refusal;
            if (const std::string* wanted = _refusals.Find(action)) refusal = *wanted;
            _refusals.Remove(action);
            if (refusal.empty()) {
                if constexpr (std::is_void_v<decltype(work(data))>)
                    work(data);
                else
                    refusal = work(data);
            }
            Outcome outcome{.IsDone = refusal.empty()};
            if (!outcome.IsDone) outcome.Refusal = refusal;
            return outcome;
        });
    };

    // The server's statistics about the player. The numbers of the records continue across sessions.
    on("publish_stats", [this](const JsonValue& data) {
        JsonArray records;
        for (const JsonValue& record : data["stats"].As<JsonArray>())
            if (record["type"].IsNull()) records.Add(record["data"]); // records with a type are for the publisher
        _afterSave.push_back([this, records] { _services.Statistics.Write(records); });
    });
    on("update_dll_data", [this](const JsonValue& data) { Player().Set("dll_data", data); });

    // The player.
    on("set_name", [](const JsonValue& data) { return Server::FindFaultInName(data["name"].As<std::string>(), data); });
    // Whether the club exists, but isn't the player's club. A game may not know yet that its player has left a club. It
    // would then publish outdated data about the club, and add to the club's score.
    const auto isForeignClub = [this](const JsonValue& club) {
        return !club.IsNull() && club != _club && _records["groups"].Contains(club.As<std::string>());
    };
    on("publish_sample", [this, isForeignClub](const JsonValue& sample) {
        if (sample["type"] != "guilds" || !isForeignClub(sample["id"]))
            PublishSample(_records, sample, _services.Clock.UtcNow());
    });
    on("remove_sample", [this](const JsonValue& sample) { RemoveSample(_records, sample); });
    on("update_scoreboard", [this, isForeignClub](const JsonValue& update) {
        if (!isForeignClub(update["group"])) UpdateScoreboard(_records, update, _services.Clock.UtcNow());
    });
    on("gamelift_start_matchmaking", [this](const JsonValue& data) {
        const Form ids{{"ids", Format("[{0}]", _player)}};
        const JsonValue profiles = FindSamples(_records, "social_player_profile", ids, _services.Clock.UtcNow());
        const auto& found = profiles["docs"].As<JsonArray>();
        _rooms.StartMatchmaking(_player, found.Count() == 0 ? "" : found[0]["name"].As<std::string>(),
                                data["player_attributes"]);
    });
    on("update_corvath_player_loyalty", [this](const JsonValue& data) {
        const int64_t points = Json::GetValue<int64_t>(Player(), cLoyaltyPoints);
        Player().Set(cLoyaltyPoints, points + data["amount"].As<int64_t>());
    });
    on("claim_zidor_pass_reward", [this](const JsonValue& claim) {
        auto documents = Json::GetValue<JsonObject>(Player(), "documents");
        documents.Set(cPassDocument, WithPassClaim(documents[cPassDocument], claim));
        Player().Set("documents", documents);
    });
    on("acknowledge_purchase_transaction", [](const JsonValue&) {});
    on("send_message", [this](const JsonValue& data) {
        const std::string id = CreateLetterName(_services.Clock.UtcNow(), Json::GetValue<int64_t>(data, "ttl"));
        const auto& box = data["box_id"].As<std::string>();
        _messages.Add(box, id, data["msg"]); // now, so that the request fails if the letter can't be stored
        _atUndo.push_back([this, box, id] { _messages.Delete(box, id); });
    });

    // The player's club.
    on("set_group_name", [this](const JsonValue& data) {
        JsonObject& groups = _records.Edit("groups");
        const auto& id = data["group_id"].As<std::string>();
        const bool isNew = !groups.Contains(id);
        std::string refusal = Server::SetGroupName(groups, data, std::to_string(_player), _services.Clock.UtcNow());
        // Anyone can find a club's id with a search, so the chat gets a random name that only members know.
        if (refusal.empty() && isNew) groups.Edit(id).Edit<JsonObject>().Set("chat_channel", "chat:" + NewToken());
        return refusal;
    });
    on("update_group", [this](const JsonValue& data) {
        std::string refusal = Server::UpdateGroup(_records.Edit("groups"), data);
        const auto& id = data["group_id"].As<std::string>();
        if (!_records["groups"].Contains(id)) RemoveFromScoreboards(_records, id);
        return refusal;
    });
    on("refresh_group", [](const JsonValue&) {});
    on("set_group_id", [this](const JsonValue& data) { SetClub(data["id"]); });
    on("clear_group_id", [this](const JsonValue&) { SetClub({}); });
    on("post_group_chat", [this](const JsonValue& data) { _clubMessages.push_back(data["payload"].As<JsonObject>()); });
    _actions.RegisterDefaults(
        {.Documents = [this]() -> auto& { return *_shared; },
         .Messages = _messages,
         .AfterSave = [this](std::function<void()> work) { _afterSave.push_back(std::move(work)); }},
        _host);
}

} // namespace Brackwen::Client::Testing
