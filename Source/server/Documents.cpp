#include "server/Documents.h"

#include "core/config/Json.h"
#include "game/clubs/Guild.h"
#include "runtime/text/Parse.h"
#include "runtime/text/Strings.h"

namespace Brackwen::Server {

namespace {

// Some services write an empty object as an empty list.
bool StandsForNothing(const JsonValue& value) {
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
constexpr Form cNumber{"a number", &Converts<double>}; // or a string that is one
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
                       [](const JsonValue& value) { return value.Is<JsonObject>() || StandsForNothing(value); }};

enum class Need : uint8_t { MayBeMissing, IsNeeded };

// A path has "[]" for each item of a list, and "{}" for each member of an object. A needed field may be missing if the
// list or object around it is empty.
struct Field {
    std::string_view path;
    const Form& form;
    Need need = Need::MayBeMissing;
};
using enum Need;

// DOCUMENTS.md says what each is for. Fields that only matter for what the player sees may have any form, and aren't
// listed.
constexpr Field cSession[] = {
    {"schedule", cList},
    {"schedule[].event", cText, IsNeeded},
    {"schedule[].times", cList},
    {"schedule[].times[].id", cName, IsNeeded},
    {"offers", cObject},
    {"offers{}.key", cText, IsNeeded},
    {"offers{}.from", cNumber, IsNeeded},
    {"offers{}.until", cNumber, IsNeeded},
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
    {"group.id", cText, IsNeeded},
    {"group.name", cText},
    {"group.properties", cObject},
    {"group.properties.league", cNumber, IsNeeded},
    {"group.members", cObject, IsNeeded},
    {"group.members{}.id", cInteger, IsNeeded},
    {"group.members{}.rank", cRank, IsNeeded},
    {"group_members", cObject},
    {"group_scoreboard_entry.id", cName, IsNeeded},
    {"group_scoreboard_entry.rank", cPlace, IsNeeded},
    {"group_scoreboard_entry.score", cNumber, IsNeeded},
    {"guild_season_tournament_bucket", cText},
    {"all_messages", cList},
    {"all_messages[].msg_id", cName, IsNeeded},
    {"all_messages[].data", cObject},
    {"unmarked_message_box_size", cNumber},
    {"purchase_receipt_verification.product_id", cText, IsNeeded},
    {"gamelift_matchmaking_status.status", cText, IsNeeded},
    {"corvath_player_loyalty", cNumber},
    {"corvath_vip_config", cObject},
    {"corvath_vip_check_end_of_status", cObject},
    {"claim_zidor_pass_milestone", cText},
    {"claim_zidor_pass_bonus_bank", cText},
    {"guild_collectable_requests.requests", cObject, IsNeeded},
    {"club_zidor_data.ClubMembers", cObject, IsNeeded},
    {"targeted_offers{}.key", cText, IsNeeded},
    {"targeted_offers{}.from", cNumber, IsNeeded},
    {"targeted_offers{}.until", cNumber, IsNeeded},
};

[[noreturn]] void Refuse(const std::string& where, const Form& form) {
    throw FormatException(Format("'{0}' has to be {1}", where, form.name));
}

// `where` is the path to the value, and `path` is the rest of the way to the field.
void Require(const JsonValue& value, std::string_view path, const Field& field, const std::string& where) {
    if (path.empty()) {
        if (value.IsNull() ? field.need == IsNeeded : !field.form.fits(value)) Refuse(where, field.form);
        return;
    }
    if (StandsForNothing(value)) return;
    if (path.starts_with("[]")) {
        const auto* list = value.TryAs<JsonArray>();
        if (!list) Refuse(where, cList);
        for (size_t index = 0; index < list->Count(); ++index)
            Require((*list)[index], path.substr(2), field, Format("{0}[{1}]", where, index));
        return;
    }
    const auto* object = value.TryAs<JsonObject>();
    if (!object) Refuse(where, cObject);
    if (path.starts_with("{}")) {
        for (const auto& [name, member] : *object) Require(member, path.substr(2), field, where + "." + name);
        return;
    }
    if (path.starts_with('.')) path.remove_prefix(1);
    const std::string name(path.substr(0, path.find_first_of(".[{")));
    Require((*object)[name], path.substr(name.size()), field, where.empty() ? name : where + "." + name);
}

} // namespace

JsonValue ParseGiven(std::string_view json) { return json.empty() ? JsonValue() : JsonValue::Parse(json); }

JsonObject ObjectOf(const JsonValue& value) { return StandsForNothing(value) ? JsonObject() : value.As<JsonObject>(); }
JsonObject ParseObject(std::string_view json) { return ObjectOf(ParseGiven(json)); }

void RequireSession(const JsonObject& session) {
    for (const Field& field : cSession) Require(session, field.path, field, "");
}

void RequireDocument(const std::string& name, const JsonValue& document) {
    if (StandsForNothing(document)) return;
    const JsonValue named = JsonObject{{name, document}};
    for (const Field& field : cDocuments) Require(named, field.path, field, "");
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
