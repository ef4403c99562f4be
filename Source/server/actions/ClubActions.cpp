// The backend stores clubs as groups with members, properties and a chat. Searches for clubs and players use separate
// documents called samples.
#include "core/logging/QzLogger.h"
#include "game/clubbingo/ClubZidorOperation.h"
#include "game/clubs/GuildEvents.h"
#include "game/clubs/SocialPlayerProfile.h"
#include "game/player/Player.h"
#include "runtime/time/SystemClock.h"
#include "server/actions/ClubErasure.h"
#include "server/actions/ServerActionRows.h"

namespace Brackwen::Server {

using GuildDescriptor = Guild::GuildDescriptor;

static constexpr int32_t cReserveNameTTLSeconds = 86400;
static constexpr int64_t cDeathTTLMilliseconds = 10000; // how long the sample of a disbanded club is kept

static int64_t WholeSeconds(TimeSpan span) { return span.ticks / TimeSpan::cTicksPerSecond; }

// The changes that an "update_group" can contain.

static JsonObject AddMember(int64_t id, std::string_view name, int64_t level, Guild::MemberRank rank) {
    return {{"type", "add_member"},
            {"member_id", id},
            {"member_info", JsonObject{{"name", name}, {"level", level}, {"rank", TextOf(rank)}}}};
}
static JsonObject RemoveMember(int64_t id) { return {{"type", "remove_member"}, {"member_id", id}}; }
static JsonObject UpdateMember(int64_t id, JsonObject info) {
    return {{"type", "update_member"}, {"member_id", id}, {"member_info", std::move(info)}};
}
static JsonObject UpdateRank(int64_t id, int64_t level, std::string_view rank) {
    return UpdateMember(id, {{"level", level}, {"rank", rank}});
}
static JsonObject UpdateProperties(JsonObject properties) {
    return {{"type", "update_properties"}, {"properties", std::move(properties)}};
}
static JsonObject UpdateLeader(const GuildDescriptor& club) {
    return UpdateProperties(
        {{"leader_id", club.LeaderId}, {"leader_name", club.LeaderName}, {"leader_level", club.LeaderLevel}});
}

static JsonObject Describe(const Guild::Insignia& insignia) {
    return {{"insignia_pattern", insignia.Pattern},
            {"insignia_emblem", insignia.Emblem},
            {"insignia_color", insignia.Color}};
}
static JsonObject UpdateProperties(const GuildDescriptor& club, int32_t league) {
    return UpdateProperties({{"leader_id", club.LeaderId},
                             {"leader_name", club.LeaderName},
                             {"leader_level", club.LeaderLevel},
                             {"description", club.Description},
                             {"league", league},
                             {"level_requirement", club.LevelRequirement},
                             {"frequency", club.PlayFrequency},
                             {"motd", club.MOTD},
                             {"nationality", club.Nationality},
                             {"insignia", Describe(club.Insignia)},
                             {"privacy", TextOf(club.Privacy)}});
}

static JsonObject UpdateGroup(std::string_view groupId, JsonArray changes) {
    return {{"type", "guild"}, {"group_id", groupId}, {"actions", std::move(changes)}};
}
static JsonObject UpdateGroup(const GuildDescriptor& club, JsonArray changes) {
    return {{"type", "guild"}, {"name", club.Name}, {"group_id", club.GroupId}, {"actions", std::move(changes)}};
}

// Posts a message to the club's chat. If a server call posts several messages, only the last one is sent.
static void PostToClubChat(ServerActionHandler& actions, std::string_view text, std::string_view event,
                           int64_t target = 0) {
    actions.RemoveRecords("post_group_chat");
    actions.Add("post_group_chat",
                JsonObject{{"group_type", "guild"},
                           {"payload", JsonObject{{"type", "chat"},
                                                  {"category", "system-message"},
                                                  {"event", event},
                                                  {"target", target},
                                                  {"text", text},
                                                  {"ts", std::to_string(SystemClock::Now().Ticks())}}}});
}

// Samples.

static JsonObject SampleOf(const MetaSimulation& sim) {
    // Players without a club may have a placeholder for its name, or a name that they have only reserved.
    const Guild& guild = *sim.Guild();
    const bool hasClub = guild.IsGroupIdSet() && guild.Descriptor.GroupId != guild.ReservedGroupId;
    const GuildDescriptor club = hasClub ? guild.Descriptor : GuildDescriptor();
    const auto profile = SocialPlayerProfile::FromPlayer(
        *sim.Player(), sim.Stats()->Stats(), sim.PortraitItems()->GetByCategory(ePortraitOptionType::Badge));
    JsonObject stats;
    for (const auto& [key, item] : profile->Stats)
        stats.Set(key, JsonObject{{"proto_path", item.Proto->ProtoPath()}, {"value", item.Value}});
    return {{"type", "social_player_profile"},
            {"id", profile->Qzid()},
            {"ttl", "14d"},
            {"search_fields", JsonObject{{"level", profile->Level}}},
            {"doc", JsonObject{{"name", profile->Name.empty() ? "Unknown" : profile->Name},
                               {"last_login", TextOf(profile->LastLogin)},
                               {"pre_title", profile->PreTitle.ProtoID()},
                               {"post_title", profile->PostTitle.ProtoID()},
                               {"group_id", club.GroupId},
                               {"group_name", club.Name},
                               {"catch_phrase", profile->CatchPhrase},
                               {"language", profile->Language},
                               {"portrait_key", profile->PortraitKey},
                               {"badge_key", profile->BadgeKey},
                               {"frame_key", profile->FrameKey},
                               {"facebook_portrait_url", profile->FacebookPortraitUrl},
                               {"stats", stats},
                               {"badge_set", profile->BadgeSet},
                               {"badges", JsonArray({profile->Badges.begin(), profile->Badges.end()})},
                               {"level", profile->Level}}}};
}
static void PublishProfile(ServerActionHandler& actions) {
    actions.PublishSample(ServerActionHandler::Sample::Profile,
                          [](const MetaSimulation& sim) { return SampleOf(sim); });
}

static JsonObject SampleOf(const GuildDescriptor& club, const JsonValue& members, bool isDisbanded,
                           TimeSpan timeToLive) {
    return {{"type", "guilds"},
            {"id", club.GroupId},
            {"ttl", isDisbanded ? cDeathTTLMilliseconds : timeToLive.ticks / TimeSpan::cTicksPerMillisecond},
            {"search_fields",
             JsonObject{{"group_name", club.Name}, {"leader_id", club.LeaderId}, {"member_count", members}}},
            {"doc", JsonObject{{"group_id", club.GroupId},
                               {"group_name", club.Name},
                               {"leader_id", club.LeaderId},
                               {"leader_name", isDisbanded ? "Disbanded" : club.LeaderName},
                               {"description", club.Description},
                               {"league", club.LeagueIndex},
                               {"frequency", club.PlayFrequency},
                               {"level_requirement", club.LevelRequirement},
                               {"motd", club.MOTD},
                               {"insignia", Describe(club.Insignia)},
                               {"member_count", members},
                               {"privacy", TextOf(club.Privacy)},
                               {"nationality", club.Nationality}}}};
}
static void PublishClub(ServerActionHandler& actions, const GuildDescriptor& club, bool isDisbanded = false) {
    actions.PublishSample(ServerActionHandler::Sample::Club, [=](const MetaSimulation& sim) {
        QzLogger::LogDebug("DMA", "inside _publishDescriptor : {0}", club.Name);
        return SampleOf(club, isDisbanded ? -1 : club.MemberCount, isDisbanded, sim.Guild()->Proto()->SampleTimeToLive);
    });
}

// Erased players.

void RemoveErasedPlayerFromClub(MetaSimulation& sim, JsonObject& actions) {
    const Guild& guild = *sim.Guild();
    const int64_t player = sim.Player()->QzID();
    if (!guild.IsValid() || !guild.HasMember(player)) return;
    GuildDescriptor club = guild.Descriptor;
    if (guild.IsLastMember()) {
        JsonObject update = UpdateGroup(club.GroupId, {RemoveMember(player)});
        update.Set("options", JsonObject{{"delete_on_empty", "true"}}); // as when the last member leaves
        update.Set("group_opts", JsonObject{{"group_ttl", 1}});
        actions.Set("update_group", JsonArray{std::move(update)});
        actions.Edit("remove_sample").Edit<JsonArray>().Add(JsonObject{{"type", "guilds"}, {"id", club.GroupId}});
        return;
    }
    const auto removal = New<Meta::Commands::ClubZidorUpdateSharedDataOpCmd>();
    removal->QzidToDelete = player;
    PublishGlobal(sim.EventDispatcher(), RequestSharedValueOp{removal});
    if (!guild.HasPendingMember(player)) --club.MemberCount;
    JsonArray changes{RemoveMember(player)};
    if (club.LeaderId == player) {
        const Guild::Member* leader = guild.FindNewLeader();
        if (!leader)
            throw InvalidOperationException(Format("Could not find new guild leader for guild {0}.", club.GroupId));
        club.LeaderId = leader->MemberId;
        club.LeaderName = leader->Name;
        club.LeaderLevel = leader->Level;
        changes.Add(UpdateRank(club.LeaderId, club.LeaderLevel, "Leader"));
        changes.Add(UpdateLeader(club));
    }
    actions.Set("update_group", JsonArray{UpdateGroup(club.GroupId, std::move(changes))});
    actions.Set("publish_sample",
                JsonArray{SampleOf(club, std::to_string(club.MemberCount), false, guild.Proto()->SampleTimeToLive)});
}

// The event handlers and their table.

static constexpr const char* cNotJoining = " won't be joining."; // for a request to join that is withdrawn or refused

// If another member has removed the player, this function only publishes the profile. The player is then missing from
// the club's list of members. Founders are also missing until they have fetched the list, but IsValid() is false until
// then.
static void OnMemberLeft(const GuildLeaveEvent& event, ServerActionHandler& actions) {
    PublishProfile(actions);
    const Guild& left = *actions.MetaSim().Guild();
    if (left.IsValid() && !left.HasMember(event.MemberId)) return;
    JsonArray changes{RemoveMember(event.MemberId)};
    GuildDescriptor club = event.Descriptor;
    const bool wasPending = left.HasPendingMember(event.MemberId);
    if (!wasPending) --club.MemberCount;
    if (event.HasNewLeader) {
        club.LeaderId = event.NewLeaderId;
        club.LeaderName = event.NewLeaderName;
        club.LeaderLevel = event.NewLeaderLevel;
        changes.Add(UpdateRank(club.LeaderId, club.LeaderLevel, "Leader"));
        changes.Add(UpdateLeader(club));
    }
    JsonObject update = UpdateGroup(event.GroupId, std::move(changes));
    if (event.IsLastMember) update.Set("options", JsonObject{{"delete_on_empty", "true"}});
    actions.SetDependentAction("update_group", std::move(update));
    // Pending members only know the data of the club that they have sent themselves, so they don't publish the club.
    if (club.IsValid() && (!wasPending || event.IsLastMember)) PublishClub(actions, club, event.IsLastMember);
    PostToClubChat(actions, event.MemberName + (wasPending ? cNotJoining : " has left."), "MemberRemoved");
}

static void OnMemberPromoted(const GuildMemberPromotedEvent& event, ServerActionHandler& actions) {
    JsonArray changes{UpdateRank(event.MemberId, event.Level, event.Rank)};
    if (event.LeaderChanged) {
        changes.Add(UpdateRank(event.PreviousLeaderId, event.PreviousLeaderLevel, "Officer"));
        GuildDescriptor club;
        club.LeaderId = event.MemberId;
        club.LeaderName = event.MemberName;
        club.LeaderLevel = event.Level;
        changes.Add(UpdateLeader(club));
    }
    actions.SetDependentAction("update_group", UpdateGroup(event.GroupId, std::move(changes)));
    PostToClubChat(actions, Format("{0} has been promoted to {1}.", event.MemberName, event.Rank), "Info");
}

static const ServerActionRow cClubActions[] = {
    DependsOn("set_group_name",
              [](const GuildNameReservedEvent& event, MetaSimulation& sim) {
                  return JsonObject{
                      {"type", "guild"},
                      {"name", event.Name},
                      {"group_id", event.GroupId},
                      {"ttl_secs", cReserveNameTTLSeconds},
                      {"group_opts", JsonObject{{"upsert_group", event.IsRename ? "false" : "true"},
                                                {"group_ttl", WholeSeconds(sim.Guild()->Proto()->TimeToLive)}}},
                      {"min_length", event.MinNameLength},
                      {"max_length", event.MaxNameLength}};
              }),
    HandledBy([](const GuildInitializedEvent& event, ServerActionHandler& actions) {
        const GuildDescriptor& club = event.Descriptor;
        actions.SetDependentAction(
            "update_group",
            UpdateGroup(club, {AddMember(club.LeaderId, club.LeaderName, club.LeaderLevel, Guild::MemberRank::Leader),
                               UpdateProperties(club, club.LeagueIndex)}));
        PublishProfile(actions);
    }),
    DependsOn("update_group",
              [](const GuildInfoChangedEvent& event) {
                  return UpdateGroup(event.Descriptor,
                                     {UpdateProperties(event.Descriptor, event.Descriptor.LeagueIndex)});
              }),
    HandledBy([](const GuildJoinedEvent& event, ServerActionHandler& actions) {
        PublishProfile(actions);
        const bool isPending = event.Rank == Guild::MemberRank::Pending;
        PostToClubChat(actions, event.MemberName + (isPending ? " would like to join." : " has joined."), "Info");
        // Only the backend knows whether the club is private.
        JsonObject options{{"rank_if_private", TextOf(Guild::MemberRank::Pending)}};
        if (event.MaxMembers != INT32_MIN) options.Set("max_members", event.MaxMembers);
        JsonObject add = AddMember(event.MemberId, event.MemberName, event.Level, event.Rank);
        add.Set("options", std::move(options));
        actions.SetDependentAction("update_group", UpdateGroup(event.GroupId, {std::move(add)}));
    }),
    HandledBy(&OnMemberLeft),
    HandledBy([](const GuildMemberRemovedEvent& event, ServerActionHandler& actions) {
        actions.SetDependentAction("update_group", UpdateGroup(event.GroupId, {RemoveMember(event.MemberId)}));
        PostToClubChat(actions, event.MemberName + (event.WasPending ? cNotJoining : " has been removed."),
                       "MemberRemoved", event.MemberId);
    }),
    HandledBy(&OnMemberPromoted),
    HandledBy([](const GuildMemberDemotedEvent& event, ServerActionHandler& actions) {
        actions.SetDependentAction("update_group",
                                   UpdateGroup(event.GroupId, {UpdateRank(event.MemberId, event.Level, event.Rank)}));
        PostToClubChat(actions, Format("{0} has been demoted to {1}.", event.MemberName, event.Rank), "MemberRemoved");
    }),
    DependsOn("update_group",
              [](const SyncGuildMemberEvent& event) {
                  return UpdateGroup(event.GroupId,
                                     {UpdateMember(event.MemberId, {{"level", event.Level}, {"name", event.Name}})});
              }),
    DependsOn("refresh_group",
              [](const GuildRefreshTTLEvent& event) {
                  return JsonObject{
                      {"type", "guild"}, {"group_id", event.GroupId}, {"group_ttl", WholeSeconds(event.TimeToLive)}};
              }),
    HandledBy([](const GuildLeagueChangedEvent& event, ServerActionHandler& actions) {
        const Guild& club = *actions.MetaSim().Guild();
        if (club.IsValid())
            actions.SetDependentAction(
                "update_group",
                UpdateGroup(club.Descriptor, {UpdateProperties(club.Descriptor, event.NewLeague),
                                              UpdateProperties({{Commands::cLastCup, event.LastCup}})}));
    }),
    HandledBy([](const GuildPublishSampleEvent& event, ServerActionHandler& actions) {
        PublishClub(actions, event.Descriptor, event.IsGone);
    }),
    HandledBy([](const GuildCommandErrorEvent& event, ServerActionHandler&) {
        QzLogger::LogDebug("DLLExports", "Error:{0}: {1}", event.Category, event.ErrorMessage);
    }),
    HandledBy([](const PlayerNamedEvent&, ServerActionHandler& actions) { PublishProfile(actions); }),
    HandledBy([](const PublishSocialPlayerEvent&, ServerActionHandler& actions) { PublishProfile(actions); }),
};

std::span<const ServerActionRow> ClubActions() { return cClubActions; }

} // namespace Brackwen::Server
