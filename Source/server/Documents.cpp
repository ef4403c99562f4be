#include "server/Documents.h"

#include "core/config/Json.h"
#include "game/clubs/Guild.h"
#include "runtime/text/Parse.h"
#include "runtime/text/Strings.h"

namespace Brackwen::Server {

namespace {

// Some services write an empty object as an empty list.
bool IsNullOrEmpty(const JsonValue& value) {
    if (const auto* object = value.TryAs<JsonObject>()) return object->IsEmpty();
    if (const auto* list = value.TryAs<JsonArray>()) return list->IsEmpty();
    return value.IsNull();
}

template<class T> bool Converts(const JsonValue& value) {
    T result;
    return Json::TryConvert(value, result);
}

struct Form {
    const char* name;
    bool (*fits)(const JsonValue& value);
};
constexpr Form cText{"a string", [](const JsonValue& value) { return value.Is<std::string>(); }};
constexpr Form cName{"a string or a number", &Converts<std::string>};
constexpr Form cInteger{"an integer", [](const JsonValue& value) { return value.Is<int64_t>(); }};
constexpr Form cNumber{"a number", &Converts<double>}; // or a string that contains one
// An unknown rank is refused, because it would be read as "Leader".
constexpr Form cRank{"a rank such as 'Officer'", [](const JsonValue& value) {
                         const auto* text = value.TryAs<std::string>();
                         return text && EqualsIgnoringCase(TextOf(Sim::Meta::Guild::ToRank(*text)), *text);
                     }};
constexpr Form cPlace{"a number of at least 1", [](const JsonValue& value) {
                          double place = 0;
                          return Json::TryConvert(value, place) && place >= 1;
                      }};
constexpr Form cList{"a list", [](const JsonValue& value) { return value.Is<JsonArray>(); }};
constexpr Form cObject{"an object",
                       [](const JsonValue& value) { return value.Is<JsonObject>() || IsNullOrEmpty(value); }};

enum class Presence : uint8_t { Optional, Required };

// In a path, "[]" stands for each item of a list, and "{}" for each member of an object. A required field may be
// missing if the list or object that contains it is empty.
struct Field {
    std::string_view path;
    const Form& form;
    Presence presence = Presence::Optional;
};
using enum Presence;

// DOCUMENTS.md describes each field. Fields that only affect what the player sees may have any format, and aren't
// listed.
constexpr Field cSession[] = {
    {"schedule", cList},
    {"schedule[].event", cText, Required},
    {"schedule[].times", cList},
    {"schedule[].times[].id", cName, Required},
    {"offers", cObject},
    {"offers{}.key", cText, Required},
    {"offers{}.from", cNumber, Required},
    {"offers{}.until", cNumber, Required},
    {"dynamic_hash", cText},
    {"segmented_info", cText},
    {"time_coord", cObject},
    {"client_params", cObject},
    {"chip_spent", cNumber},
    {"daily_cards", cNumber},
    {"country", cName},
    {"corvath_support_code", cName},
    {"server", cName},
    {"auth_identities", cObject},
    {"auth_details", cObject},
    {"trees", cObject},
};

constexpr Field cDocuments[] = {
    {"group.id", cText, Required},
    {"group.name", cText},
    {"group.properties", cObject},
    {"group.properties.league", cNumber, Required},
    {"group.members", cObject, Required},
    {"group.members{}.id", cInteger, Required},
    {"group.members{}.rank", cRank, Required},
    {"group_members", cObject},
    {"group_scoreboard_entry.id", cName, Required},
    {"group_scoreboard_entry.rank", cPlace, Required},
    {"group_scoreboard_entry.score", cNumber, Required},
    {"guild_season_tournament_bucket", cText},
    {"all_messages", cList},
    {"all_messages[].msg_id", cText, Required}, // the actions that delete letters contain strings
    {"all_messages[].data", cObject},
    {"unmarked_message_box_size", cNumber},
    {"purchase_receipt_verification.product_id", cText, Required},
    {"gamelift_matchmaking_status.status", cText, Required},
    {"corvath_player_loyalty", cNumber},
    {"corvath_vip_config", cObject},
    {"corvath_vip_check_end_of_status", cObject},
    {"claim_zidor_pass_milestone", cText},
    {"claim_zidor_pass_bonus_bank", cText},
    {"guild_collectable_requests.requests", cObject, Required},
    {"club_zidor_data.ClubMembers", cObject, Required},
    {"targeted_offers{}.key", cText, Required},
    {"targeted_offers{}.from", cNumber, Required},
    {"targeted_offers{}.until", cNumber, Required},
};

[[noreturn]] void Refuse(const std::string& where, const Form& form) {
    throw FormatException(Format("'{0}' has to be {1}", where, form.name));
}

// `where` is the path to `value`, and `path` is the remaining path from there to the field.
void RequireField(const JsonValue& value, std::string_view path, const Field& field, const std::string& where) {
    if (path.empty()) {
        if (value.IsNull() ? field.presence == Required : !field.form.fits(value)) Refuse(where, field.form);
        return;
    }
    if (IsNullOrEmpty(value)) return;
    if (path.starts_with("[]")) {
        const auto* list = value.TryAs<JsonArray>();
        if (!list) Refuse(where, cList);
        for (size_t index = 0; index < list->Count(); ++index)
            RequireField((*list)[index], path.substr(2), field, Format("{0}[{1}]", where, index));
        return;
    }
    const auto* object = value.TryAs<JsonObject>();
    if (!object) Refuse(where, cObject);
    if (path.starts_with("{}")) {
        for (const auto& [name, member] : *object) RequireField(member, path.substr(2), field, where + "." + name);
        return;
    }
    if (path.starts_with('.')) path.remove_prefix(1);
    const std::string name(path.substr(0, path.find_first_of(".[{")));
    RequireField((*object)[name], path.substr(name.size()), field, where.empty() ? name : where + "." + name);
}

} // namespace

JsonValue ParseOrNull(std::string_view json) { return json.empty() ? JsonValue() : JsonValue::Parse(json); }

JsonObject ToObject(const JsonValue& value) { return IsNullOrEmpty(value) ? JsonObject() : value.As<JsonObject>(); }
JsonObject ParseObject(std::string_view json) { return ToObject(ParseOrNull(json)); }

void RequireSession(const JsonObject& session) {
    for (const Field& field : cSession) RequireField(session, field.path, field, "");
}

void RequireDocument(const std::string& name, const JsonValue& document) {
    if (IsNullOrEmpty(document)) return;
    const JsonValue named = JsonObject{{name, document}};
    for (const Field& field : cDocuments) RequireField(named, field.path, field, "");
}

void RequireDocuments(const JsonObject& documents, const SharedKeyRegistry& keys) {
    for (const auto& [name, document] : documents) {
        if (name != "shared_values") {
            RequireDocument(name, document);
            continue;
        }
        if (document.IsNull()) continue;
        if (!document.Is<JsonObject>()) Refuse(name, cObject);
        for (const auto& [id, shared] : document.As<JsonObject>())
            if (const ISharedKey* key = keys.Find(TryParse<int32_t>(id).value_or(0)))
                RequireDocument(key->PersistenceID().Name(), shared);
    }
}

} // namespace Brackwen::Server
