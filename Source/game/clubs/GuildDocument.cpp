// The part of Guild that reads the backend's data about the club. Strings and numbers of the wrong type are ignored,
// except for values that the backend may write as either.
#include "core/helpers/UntypedData.h"
#include "core/logging/QzLogger.h"
#include "game/clubs/Guild.h"
#include "runtime/text/Strings.h"

namespace Brackwen::Sim::Meta {

static std::string TextIn(const JsonObject& json, std::string_view key, std::string_view fallback = {}) {
    const auto* text = json[key].TryAs<std::string>();
    return text ? *text : std::string(fallback);
}
static int64_t NumberIn(const JsonObject& json, std::string_view key) {
    const auto* number = json[key].TryAs<int64_t>();
    return number ? *number : 0;
}

template<class E> static E ParseEnum(std::string_view name, E fallback) {
    for (const Enumerator& each : TypeOf<E>().Enumerators())
        if (EqualsIgnoringCase(each.name, name)) return static_cast<E>(each.value);
    return fallback;
}
Guild::Privacy Guild::GuildDescriptor::ToPrivacy(std::string_view text) {
    return ParseEnum(text, Guild::Privacy::Public);
}
Guild::MemberRank Guild::ToRank(std::string_view text) { return ParseEnum(text, MemberRank::Leader); }

Guild::GuildDescriptor Guild::GuildDescriptor::CreateDescriptor(const JsonObject& found) {
    GuildDescriptor club;
    club.GroupId = TextIn(found, "group_id");
    club.Name = TextIn(found, "group_name");
    club.Initialize(found);
    return club;
}

Guild::GuildDescriptor Guild::GuildDescriptor::CreateInvalid() {
    GuildDescriptor club;
    club.GroupId = "-";
    club.Name = club.Description = "[INVALID GUILD]";
    club.Privacy = Guild::Privacy::Private;
    club.LevelRequirement = "1";
    club.Nationality = "USA";
    club.PlayFrequency = "Never";
    club.LeaderId = -1;
    club.LeaderName = "[No Leader]";
    club.LeagueIndex = 15;
    return club;
}

void Guild::GuildDescriptor::Initialize(const JsonObject& properties) {
    LeaderId = NumberIn(properties, "leader_id");
    LeaderName = TextIn(properties, "leader_name");
    LeaderLevel = NumberIn(properties, "leader_level");
    Description = TextIn(properties, "description");
    PlayFrequency = TextIn(properties, "frequency");
    LevelRequirement = TextIn(properties, "level_requirement");
    MOTD = TextIn(properties, "motd");
    MemberCount = NumberIn(properties, "member_count");
    Privacy = ToPrivacy(TextIn(properties, "privacy"));
    Nationality = GetAndConvert<std::string>(properties, "nationality", "");
    LeagueIndex = GetAndConvert<int32_t>(properties, "league", 0);
    if (const auto* insignia = properties["insignia"].TryAs<JsonObject>())
        Insignia = {TextIn(*insignia, "insignia_pattern"), TextIn(*insignia, "insignia_emblem"),
                    TextIn(*insignia, "insignia_color")};
}

void Guild::GuildDescriptor::InitFromPayload(const JsonObject& club) {
    ChatChannel = TextIn(club, "chat_channel");
    GroupId = TextIn(club, "id");
    Name = TextIn(club, "name", "<name missing>");
    if (const auto* properties = club["properties"].TryAs<JsonObject>()) Initialize(*properties);
}

// Returns the member with the id `named` if that member has the leader's rank, or else the first member with that rank.
// Clients with outdated data may have named a former leader, or given the rank to a second member.
static const Guild::Member* FindLeader(const Guild::MembersById& members, int64_t named) {
    const Guild::Member* leader = members.Find(named);
    if (leader && leader->IsLeader()) return leader;
    for (const auto& [id, member] : members)
        if (member.IsLeader()) return &member;
    return nullptr;
}

Guild::MembersById Guild::MembersIn(const JsonObject& club) {
    MembersById members;
    const auto* known = club["members"].TryAs<JsonObject>();
    if (!known) return members;
    for (const auto& [key, json] : *known)
        if (const auto* member = json.TryAs<JsonObject>()) {
            const int64_t id = NumberIn(*member, "id");
            members.TryAdd(id,
                           {id, TextIn(*member, "name"), ToRank(TextIn(*member, "rank")), NumberIn(*member, "level")});
        }
    const auto* properties = club["properties"].TryAs<JsonObject>();
    const Member* const leader = FindLeader(members, properties ? NumberIn(*properties, "leader_id") : 0);
    for (auto& [id, member] : members)
        if (member.IsLeader() && &member != leader) member.Rank = MemberRank::Officer;
    return members;
}

void Guild::InitFromPayload(const JsonObject& club) {
    Descriptor.InitFromPayload(club);
    if (const auto proto = Proto(); proto && !proto->HasLeague(Descriptor.LeagueIndex)) {
        Descriptor.LeagueIndex = proto->StartingLeagueIndex;
        QzLogger::LogWarning("Guild",
                             "Received guild descriptor payload with invalid League index. Set to default ({0}).",
                             Descriptor.LeagueIndex);
    }
    _members = MembersIn(club);
    // The leader's name and level in the properties may be outdated, so they are taken from the list of members.
    if (const Member* leader = FindLeader(_members, Descriptor.LeaderId)) {
        Descriptor.LeaderId = leader->MemberId;
        Descriptor.LeaderName = leader->Name;
        Descriptor.LeaderLevel = leader->Level;
    }
    if (club["members"].Is<JsonObject>()) Descriptor.MemberCount = NonPendingMemberCount();
}

} // namespace Brackwen::Sim::Meta
