#include "server/Groups.h"

#include "core/config/Json.h"
#include "runtime/text/Strings.h"
#include "runtime/text/Utf.h"

#include <algorithm>

namespace Brackwen::Server {

std::string FindFaultInName(std::string_view name, const JsonValue& limits) {
    const int32_t length = CountUtf16(name);
    if (length < Json::GetValue<int32_t>(limits, "min_length", 1)) return "TooShort";
    if (length > Json::GetValue<int32_t>(limits, "max_length", INT32_MAX)) return "TooLong";
    if (std::ranges::all_of(name, [](char c) { return c >= '0' && c <= '9'; })) return "AllNumeric";
    return name.find("  ") == name.npos ? "" : "MultiSpace";
}

std::string SetGroupName(JsonObject& groups, const JsonValue& request, const std::string& player, DateTime now) {
    const auto name = request["name"].As<std::string>(), id = request["group_id"].As<std::string>();
    if (std::string fault = FindFaultInName(name, request); !fault.empty()) return fault;
    const int64_t time = now.ToUnixMilliseconds();
    std::vector<std::string> released;
    for (const auto& [other, group] : groups) {
        if (other == id) continue;
        const bool isOnlyName = group["members"].As<JsonObject>().IsEmpty();
        if (isOnlyName && (group["reserved_by"] == player || group["reserved_until"].As<int64_t>() <= time))
            released.push_back(other);
        else if (EqualsIgnoringCase(Trim(group["name"].As<std::string>()), Trim(name))) // "Aces " looks like "Aces"
            return "Taken";
    }
    const bool isNew = !groups.Contains(id);
    if (isNew && Json::GetValue<std::string>(request, {"group_opts", "upsert_group"}) != "true")
        return "GroupMissingError";
    for (const std::string& other : released) groups.Remove(other);
    if (isNew)
        groups.Set(id, JsonObject{{"id", id},
                                  {"name", name},
                                  {"reserved_by", player},
                                  {"reserved_until", time + 1000 * Json::GetValue<int64_t>(request, "ttl_secs")},
                                  {"chat_channel", "chat:" + id},
                                  {"properties", JsonObject()},
                                  {"members", JsonObject()}});
    groups.Edit(id).Edit<JsonObject>().Set("name", name);
    return {};
}

static void Merge(JsonValue& into, const JsonValue& changes) {
    if (into.IsNull()) into = JsonObject();
    for (const auto& [name, value] : changes.As<JsonObject>()) into.Edit<JsonObject>().Set(name, value);
}

// Requests to join take no places, but there can't be more of them than places. Otherwise, strangers could fill the
// club's list without end.
static bool IsFull(const JsonObject& members, bool isRequest, int64_t places) {
    const auto requests =
        std::ranges::count_if(members, [](const auto& member) { return member.second["rank"] == "Pending"; });
    return static_cast<int64_t>(members.Count()) - requests >= places || (isRequest && requests >= places);
}

static std::string ApplyChange(JsonObject& group, const JsonValue& change) {
    const std::string& type = change["type"].As<std::string>();
    if (type == "update_properties") return Merge(group.Edit("properties"), change["properties"]), "";
    auto& members = group.Edit("members").Edit<JsonObject>();
    const JsonValue& id = change["member_id"];
    const std::string key = id.ToJson();
    JsonObject info = Json::GetValue<JsonObject>(change, "member_info");
    if (type == "remove_member") return members.Remove(key) ? "" : "MemberMissingError";
    if (type == "add_member") {
        if (members.Contains(key)) return "MemberExistsError";
        if (members.IsEmpty() && info["rank"] != "Leader") return "GroupMissingError"; // the name is only reserved
        const JsonValue& rank = change["options"]["rank_if_private"];
        if (group["properties"]["privacy"] == "Private" && !rank.IsNull()) info.Set("rank", rank);
        if (IsFull(members, info["rank"] == "Pending", Json::GetValue(change, {"options", "max_members"}, INT64_MAX)))
            return "GroupFullError";
    } else if (!members.Contains(key)) {
        return "MemberMissingError";
    }
    Merge(members.Edit(key), info);
    Merge(members.Edit(key), JsonObject{{"id", id}});
    return {};
}

std::string UpdateGroup(JsonObject& groups, const JsonValue& request) {
    const std::string& id = request["group_id"].As<std::string>();
    if (!groups.Contains(id)) return "GroupMissingError";
    auto group = groups[id].As<JsonObject>();
    if (const auto* changes = request["actions"].TryAs<JsonArray>())
        for (const JsonValue& change : *changes)
            if (std::string refusal = ApplyChange(group, change); !refusal.empty()) return refusal;
    const bool endsWhenEmpty = Json::GetValue<std::string>(request, {"options", "delete_on_empty"}) == "true";
    if (endsWhenEmpty && group["members"].As<JsonObject>().IsEmpty())
        groups.Remove(id);
    else
        groups.Set(id, std::move(group));
    return {};
}

} // namespace Brackwen::Server
