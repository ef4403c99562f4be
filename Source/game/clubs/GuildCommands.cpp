#include "game/clubs/GuildCommands.h"

#include "game/MetaSimulation.h"
#include "game/clubbingo/ClubZidorCommands.h"
#include "game/clubbingo/ClubZidorOperation.h"
#include "game/clubs/GuildCollectableCommands.h"
#include "game/clubs/GuildEvents.h"
#include "game/commands/Refuse.h"
#include "game/leagues/Leagues.h"
#include "game/player/Player.h"
#include "game/telemetry/BrackwenTelemetry.h"

namespace Brackwen::Sim::Meta::Commands {

static void ReportClubAction(const MetaSimulation& sim, std::string_view action, const std::string& parameter,
                             const std::string& groupId) {
    BrackwenTelemetry::Emit(sim.TelemetryReceiver(), TelemetryType::ClubAction,
                            {{"player_action", action}, {"action_param", parameter}, {"guild_id", groupId}});
}
static void ReportClubAction(const MetaSimulation& sim, std::string_view action, const std::string& parameter = {}) {
    ReportClubAction(sim, action, parameter, sim.Guild()->Descriptor.GroupId);
}
static std::string PlayerID(const MetaSimulation& sim) { return std::to_string(sim.Player()->QzID()); }

static void ReserveName(MetaSimulation& sim, bool isRename) {
    const Guild::GuildDescriptor& club = sim.Guild()->Descriptor;
    const auto limits = sim.Guild()->Proto();
    PublishGlobal(sim.EventDispatcher(), GuildNameReservedEvent{club.Name, club.GroupId, isRename,
                                                                limits->MinNameLength, limits->MaxNameLength});
}

static void PublishSample(MetaSimulation& sim) {
    PublishGlobal(sim.EventDispatcher(), GuildPublishSampleEvent{sim.Guild()->Descriptor});
}

// Whether others have removed the player from the club. The player's copy still contains the club until Leave() is
// called.
static bool WasRemoved(const MetaSimulation& sim) {
    const Guild& club = *sim.Guild();
    return club.MemberCount() > 0 && !club.HasMember(sim.Player()->QzID());
}
static void LeaveIfRemoved(const MetaSimulation& sim) {
    if (WasRemoved(sim)) sim.Guild()->Leave();
}

// Keeps players from joining or founding several clubs before the backend has reported the first one.
static bool HasNoClub(const MetaSimulation& sim, IFailedPreconditionHandler& failed) {
    const std::string& club = sim.Guild()->Descriptor.GroupId;
    return club.empty() || club == sim.Guild()->ReservedGroupId || WasRemoved(sim) ||
           Refuse(failed, "The player is in a club already");
}

QZ_COMMAND(ReserveGuildNameCmd, "meta_sim_commands.reserve_guild_name", RequestedName)
bool ReserveGuildNameCmd::CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const {
    return HasNoClub(sim, failed);
}
void ReserveGuildNameCmd::Apply(MetaSimulation& sim) const {
    LeaveIfRemoved(sim);
    Guild::GuildDescriptor& club = sim.Guild()->Descriptor;
    std::string& reserved = sim.Guild()->ReservedGroupId;
    // If the player reserves another name, the id stays the same, and the previous name becomes available again.
    if (reserved.empty()) reserved = Format("{0}-{1}", sim.Now().ToDateTime().Ticks(), sim.Random()->Long());
    club.GroupId = reserved;
    club.Name = RequestedName;
    ReserveName(sim, false);
    ReportClubAction(sim, "reserve_guild_name", RequestedName);
}

// Only manipulated clients exceed these limits, because the input fields allow far less. A club's texts are sent to
// many players, and hundreds of line breaks would fill their screens.
static constexpr const char* cTooLong = "The club's texts are too long";
static bool IsTooLong(const std::string& text) { return text.size() > 1000 || std::ranges::count(text, '\n') > 10; }
static bool IsTooLong(const Guild::GuildDescriptor& club) {
    const Guild::Insignia& insignia = club.Insignia;
    for (const std::string* text : {&club.Description, &club.MOTD, &club.LevelRequirement, &club.PlayFrequency,
                                    &club.Nationality, &insignia.Pattern, &insignia.Emblem, &insignia.Color})
        if (IsTooLong(*text)) return true;
    return false;
}

QZ_COMMAND(InitializeGuildCmd, "meta_sim_commands.initialize_guild", Descriptor)
bool InitializeGuildCmd::CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const {
    if (IsTooLong(Descriptor)) return Refuse(failed, cTooLong);
    return sim.Guild()->Descriptor.GroupId == sim.Guild()->ReservedGroupId ||
           Refuse(failed, "The player is waiting to be let into another club");
}
void InitializeGuildCmd::Apply(MetaSimulation& sim) const {
    sim.Guild()->ReservedGroupId.clear();
    const Guild::GuildDescriptor& reserved = sim.Guild()->Descriptor;
    Guild::GuildDescriptor club = Descriptor;
    club.GroupId = reserved.GroupId;
    club.Name = reserved.Name;
    club.LeaderId = sim.Player()->QzID();
    club.LeaderName = sim.Player()->Name();
    club.LeaderLevel = sim.Player()->Level();
    club.MemberCount = 1;
    club.LeagueIndex = sim.Guild()->Proto()->StartingLeagueIndex;
    PublishGlobal(sim.EventDispatcher(), GuildInitializedEvent{std::move(club)});
    PublishGlobal(sim.EventDispatcher(), ModifyGroupIdRequest{reserved.GroupId, ModifyGroupIdOp::Set});
    ReportClubAction(sim, "initialize_guild", reserved.Name);
}

QZ_COMMAND(JoinGuildRequestCmd, "meta_sim_commands.join_guild_request", GroupId, GuildName, LevelRequirement, Privacy)
bool JoinGuildRequestCmd::CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const {
    return IsTooLong(GuildName) ? Refuse(failed, cTooLong) : HasNoClub(sim, failed);
}
void JoinGuildRequestCmd::Apply(MetaSimulation& sim) const {
    LeaveIfRemoved(sim);
    Guild& club = *sim.Guild();
    club.Descriptor.GroupId = GroupId;
    club.Descriptor.Name = GuildName;
    const Ref<Player> player = sim.Player();
    const bool isOpen = Privacy == Guild::Privacy::Public;
    club.AddMember({player->QzID(), player->Name(), isOpen ? Guild::MemberRank::Member : Guild::MemberRank::Pending,
                    player->Level()});
    PublishGlobal(sim.EventDispatcher(), ModifyGroupIdRequest{GroupId, ModifyGroupIdOp::Set});
    ReportClubAction(sim, "join_guild_request", PlayerID(sim));
}

LeaveGuildContext::LeaveGuildContext(const Ref<MetaSimulation>& sim, const SimCommand& command,
                                     const SharedViews& fetched)
    : MetaCommandContext(sim, command),
      StickerRequests(
          fetched.At(&MetaSharedKeys::GuildCollectableRequests).Cast<GuildCollectableRequestsSharedView>()) {
    if (const Ref<Object>* view = fetched.Find(&MetaSharedKeys::Guild)) Club = view->As<GuildSharedView>();
}
void LeaveGuildContext::Describe(DescriptionOf<LeaveGuildContext>& type) { type.Base<MetaCommandContext>(); }

QZ_COMMAND(LeaveGuildCmd, "meta_sim_commands.leave_guild")
void LeaveGuildCmd::Apply(Context& context) const {
    MetaSimulation& sim = *context.Sim();
    Guild& club = *sim.Guild();
    // Updates the player's copy first, because the next leader is chosen from it.
    if (const auto* current = context.Club ? context.Club->Payload.TryAs<JsonObject>() : nullptr;
        current && (*current)["id"] == JsonValue(club.Descriptor.GroupId))
        club.InitFromPayload(*current);
    const Ref<Player> player = sim.Player();
    GuildLeaveEvent leave{.GroupId = club.Descriptor.GroupId,
                          .MemberId = player->QzID(),
                          .MemberName = player->Name(),
                          .NewLeaderId = player->QzID(),
                          .NewLeaderName = player->Name(),
                          .IsLastMember = club.IsLastMember(),
                          .Descriptor = club.Descriptor};
    const bool isLeader = player->QzID() == club.Descriptor.LeaderId;
    if (isLeader) leave.NewLeaderLevel = INT64_MIN;
    if (const Guild::Member* leader = isLeader ? club.FindNewLeader() : nullptr) {
        leave.HasNewLeader = true;
        leave.NewLeaderId = leader->MemberId;
        leave.NewLeaderName = leader->Name;
        leave.NewLeaderLevel = leader->Level;
    }
    sim.Publish(leave);
    PublishGlobal(sim.EventDispatcher(), ModifyGroupIdRequest{leave.GroupId, ModifyGroupIdOp::Clear});
    // The names of the club's documents contain its id, so these changes must be requested before Leave() clears the
    // id.
    EndGuildCollectableRequests(sim, *context.StickerRequests);
    const auto removal = New<ClubZidorUpdateSharedDataOpCmd>();
    removal->QzidToDelete = player->QzID();
    PublishGlobal(sim.EventDispatcher(), RequestSharedValueOp{removal});
    club.Leave();
    ReportClubAction(sim, "leave_guild", PlayerID(sim), leave.GroupId);
}

QZ_COMMAND(DisbandGuildCmd, "meta_sim_commands.disband_guild")
void DisbandGuildCmd::Apply(MetaSimulation& sim) const {
    Guild& club = *sim.Guild();
    if (sim.Player()->QzID() != club.Descriptor.LeaderId) return;
    const std::string groupId = club.Descriptor.GroupId;
    club.Initialize();
    club.ResetToUnknownClub(); // blocks joining another club until the backend has confirmed the end of this one
    PublishGlobal(sim.EventDispatcher(), GuildDisbandedEvent{groupId});
    ReportClubAction(sim, "disband_guild", groupId, groupId);
}

FetchGuildContext::FetchGuildContext(const Ref<MetaSimulation>& sim, const SimCommand& command,
                                     const SharedViews& fetched)
    : MetaCommandContext(sim, command) {
    if (const Ref<Object>* view = fetched.Find(&MetaSharedKeys::Guild))
        GuildSharedView = view->As<Meta::GuildSharedView>();
    if (const Ref<Object>* view = fetched.Find(&MetaSharedKeys::GuildCollectableRequests))
        StickerRequests = view->As<GuildCollectableRequestsSharedView>();
    if (const Ref<Object>* view = fetched.Find(&MetaSharedKeys::ClubZidor)) Bingo = view->As<ClubZidorSharedView>();
}
void FetchGuildContext::Describe(DescriptionOf<FetchGuildContext>& type) {
    type.Base<MetaCommandContext>();
    type.Field("GuildSharedView", &FetchGuildContext::GuildSharedView);
    type.Property("PlayerManages", &FetchGuildContext::PlayerManages);
}
static const JsonObject* ClubIn(const FetchGuildContext& context) {
    return context.GuildSharedView ? context.GuildSharedView->Payload.TryAs<JsonObject>() : nullptr;
}
Guild::MembersById FetchGuildContext::Members() const {
    const JsonObject* club = ClubIn(*this);
    return club ? Guild::MembersIn(*club) : Guild::MembersById();
}
bool FetchGuildContext::PlayerManages() const {
    const Guild::MembersById members = Members();
    const Guild::Member* player = members.Find(Sim()->Player()->QzID());
    return player && player->IsManager();
}

Ref<FetchGuildContext> ManageGuildCmd::CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const {
    return New<Context>(sim, *this, fetched);
}
bool ManageGuildCmd::CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const {
    const MetaSimulation& sim = *context.Sim();
    const Guild::MembersById members = context.Members();
    const Guild::Member* manager = members.Find(sim.Player()->QzID());
    if (!manager || !manager->IsManager()) return Refuse(failed, "The player doesn't manage the club any more");
    const std::string reason = ReasonToRefuse(*manager, members, sim);
    return reason.empty() || Refuse(failed, reason);
}

static std::optional<Guild::MemberRank> RankOf(const MetaSimulation& sim) {
    const Guild::Member* player = sim.Guild()->Members().Find(sim.Player()->QzID());
    return player ? std::optional(player->Rank) : std::nullopt;
}
// Updates the player's copy of the club, and notifies the player if their rank has changed.
static void UpdateClub(MetaSimulation& sim, const JsonObject& payload) {
    Guild& club = *sim.Guild();
    const Guild::GuildDescriptor known = club.Descriptor;
    const std::optional<Guild::MemberRank> before = RankOf(sim);
    if (payload.IsEmpty()) { // the club has ended
        sim.Leagues()->ClaimThresholdRewards();
        club.Initialize();
    }
    club.InitFromPayload(payload);
    if (club.Descriptor.GroupId != known.GroupId || club.Descriptor.Name != known.Name)
        sim.Publish(PublishSocialPlayerEvent()); // the profile contains the club's name
    const std::optional<Guild::MemberRank> now = RankOf(sim);
    const bool isGone = club.NonPendingMemberCount() == 0;
    if (before && (now != before || isGone)) sim.Publish(GuildStandingChangedEvent{known.Name, *before, now, isGone});
}

// First updates the player's copy of the club, which may be outdated, because the backend also receives values that the
// command doesn't change, such as the leader and the league.
void ManageGuildCmd::Apply(Context& context) const {
    if (const JsonObject* club = ClubIn(context)) UpdateClub(*context.Sim(), *club);
    ApplyToClub(*context.Sim());
}

static std::string ReasonIfNoMember(const Guild::MembersById& members, int64_t id) {
    return members.Contains(id) ? std::string() : Format("{0} isn't a member of the club", id);
}
static std::string ReasonIfLeaderOrNoMember(const Guild::MembersById& members, int64_t id) {
    const Guild::Member* member = members.Find(id);
    return member && member->IsLeader() ? "The leader can't be demoted or removed" : ReasonIfNoMember(members, id);
}

// Updates the club's name on the league's scoreboards. Otherwise, they would show the old name until the club scores
// again.
static void RenameInLeague(MetaSimulation& sim) {
    const Guild& club = *sim.Guild();
    for (const auto& [id, cup] : sim.Leagues()->Events())
        if (const auto* standing = club.LeagueEvents.Find(id); standing && !standing->BucketId.empty())
            sim.Publish(cup->MakeScoreboardUpdate(standing->BucketId, 0));
    for (const auto& [id, season] : sim.Leagues()->Seasons())
        if (club.LeagueSeasons.Contains(id)) sim.Publish(season->MakeScoreboardUpdate(0));
}

QZ_COMMAND(RenameGuildCmd, "meta_sim_commands.rename_guild", RequestedName)
void RenameGuildCmd::ApplyToClub(MetaSimulation& sim) const {
    sim.Guild()->Descriptor.Name = RequestedName;
    ReserveName(sim, true);
    RenameInLeague(sim);
    PublishSample(sim);
    sim.Publish(PublishSocialPlayerEvent());
    ReportClubAction(sim, "rename_guild", RequestedName);
}

// Returns an error if the member's rank in the player's copy is outdated, because the new rank is computed from that
// copy.
static std::string ReasonIfRankOutdated(const Guild::MembersById& members, const MetaSimulation& sim, int64_t id) {
    const Guild::Member *member = members.Find(id), *known = sim.Guild()->Members().Find(id);
    return member && known && member->Rank != known->Rank ? "The member's rank has changed" : "";
}

static bool IsFull(const Guild::MembersById& members, const MetaSimulation& sim) {
    return std::ranges::count_if(members, [](const auto& each) { return !each.second.IsPending(); }) >=
           sim.Guild()->Proto()->MaxMembers;
}

QZ_COMMAND(PromoteGuildMemberCmd, "meta_sim_commands.promote_guild_member", MemberId)
std::string PromoteGuildMemberCmd::ReasonToRefuse(const Guild::Member& manager, const Guild::MembersById& members,
                                                  const MetaSimulation& sim) const {
    const Guild::Member* member = members.Find(MemberId);
    const int64_t leader = sim.Guild()->Descriptor.LeaderId; // becomes an officer when a new leader is appointed
    if (member && member->IsOfficer() && (!manager.IsLeader() || manager.MemberId != leader))
        return "Only the leader can name a new one";
    if (!sim.Guild()->HasMember(leader)) return "The club has no leader";
    if (member && member->IsPending() && IsFull(members, sim)) return "The club is full";
    const std::string reason = ReasonIfNoMember(members, MemberId);
    return reason.empty() ? ReasonIfRankOutdated(members, sim, MemberId) : reason;
}
void PromoteGuildMemberCmd::ApplyToClub(MetaSimulation& sim) const {
    sim.Guild()->PromoteMember(MemberId);
    ReportClubAction(sim, "promote_guild_member", std::to_string(MemberId));
}

QZ_COMMAND(DemoteGuildMemberCmd, "meta_sim_commands.demote_guild_member", MemberId, Profile)
std::string DemoteGuildMemberCmd::ReasonToRefuse(const Guild::Member&, const Guild::MembersById& members,
                                                 const MetaSimulation& sim) const {
    const std::string reason = ReasonIfLeaderOrNoMember(members, MemberId);
    return reason.empty() ? ReasonIfRankOutdated(members, sim, MemberId) : reason;
}
void DemoteGuildMemberCmd::ApplyToClub(MetaSimulation& sim) const {
    sim.Guild()->DemoteMember(MemberId);
    ReportClubAction(sim, "demote_guild_member", std::to_string(MemberId));
}

QZ_COMMAND(RemoveGuildMemberCmd, "meta_sim_commands.remove_guild_member", MemberId)
// If another manager has just admitted a pending player, the rank in this copy is outdated, and the player isn't
// removed.
std::string RemoveGuildMemberCmd::ReasonToRefuse(const Guild::Member&, const Guild::MembersById& members,
                                                 const MetaSimulation& sim) const {
    std::string reason = ReasonIfLeaderOrNoMember(members, MemberId);
    if (reason.empty()) reason = ReasonIfNoMember(sim.Guild()->Members(), MemberId);
    return reason.empty() ? ReasonIfRankOutdated(members, sim, MemberId) : reason;
}
FetchRequests RemoveGuildMemberCmd::MakeFetchRequests(const Ref<Simulation>&) const {
    return {New<GuildFetchRequest>(), New<SharedKeyFetchRequest>(MetaSharedKeys::GuildCollectableRequests),
            New<SharedKeyFetchRequest>(MetaSharedKeys::ClubZidor)};
}
void RemoveGuildMemberCmd::Apply(Context& context) const {
    // Mails the member the donated stickers and the rewards for a completed card in the club's bingo, because removed
    // members can no longer fetch the club's documents.
    SendGuildCollectables(*context.Sim(), MemberId, *context.StickerRequests,
                          FullCardPrize(context.Sim(), context.Bingo->ClubMemberData.Find(MemberId)));
    ManageGuildCmd::Apply(context);
}
void RemoveGuildMemberCmd::ApplyToClub(MetaSimulation& sim) const {
    sim.Guild()->RemoveMember(MemberId);
    const auto removal = New<ClubZidorUpdateSharedDataOpCmd>();
    removal->QzidToDelete = MemberId;
    PublishGlobal(sim.EventDispatcher(), RequestSharedValueOp{removal});
    PublishSample(sim);
    ReportClubAction(sim, "remove_guild_member", std::to_string(MemberId));
}

QZ_COMMAND(SetGuildLeaderCmd, "meta_sim_commands.set_guild_leader", QzID)
std::string SetGuildLeaderCmd::ReasonToRefuse(const Guild::Member& manager, const Guild::MembersById& members,
                                              const MetaSimulation&) const {
    return manager.IsLeader() ? ReasonIfNoMember(members, QzID) : "Only the leader can name a new one";
}
void SetGuildLeaderCmd::ApplyToClub(MetaSimulation& sim) const {
    sim.Guild()->Descriptor.LeaderId = QzID;
    ReportClubAction(sim, "set_guild_leader", std::to_string(QzID));
}

QZ_COMMAND(SetGuildNationalityCmd, "meta_sim_commands.set_guild_nationality", Nationality)
std::string SetGuildNationalityCmd::ReasonToRefuse(const Guild::Member&, const Guild::MembersById&,
                                                   const MetaSimulation&) const {
    return IsTooLong(Nationality) ? cTooLong : "";
}
void SetGuildNationalityCmd::ApplyToClub(MetaSimulation& sim) const {
    sim.Guild()->Descriptor.Nationality = Nationality;
    ReportClubAction(sim, "set_guild_nationality", Nationality);
}

QZ_COMMAND(UpdateGuildInfoCmd, "meta_sim_commands.update_guild_info", Descriptor)
std::string UpdateGuildInfoCmd::ReasonToRefuse(const Guild::Member&, const Guild::MembersById&,
                                               const MetaSimulation&) const {
    return IsTooLong(Descriptor) ? cTooLong : "";
}
void UpdateGuildInfoCmd::ApplyToClub(MetaSimulation& sim) const {
    Guild::GuildDescriptor& club = sim.Guild()->Descriptor; // the name stays: only RenameGuildCmd may change it
    club.Description = Descriptor.Description;
    club.Privacy = Descriptor.Privacy;
    club.LevelRequirement = Descriptor.LevelRequirement;
    club.PlayFrequency = Descriptor.PlayFrequency;
    club.Nationality = Descriptor.Nationality;
    PublishGlobal(sim.EventDispatcher(), GuildInfoChangedEvent{club});
    PublishSample(sim);
    ReportClubAction(sim, "update_guild_info", Descriptor.GroupId);
}

QZ_COMMAND(SyncGuildMemberCmd, "meta_sim_commands.sync_guild_member")
void SyncGuildMemberCmd::Apply(MetaSimulation& sim) const {
    const std::string& groupId = sim.Guild()->Descriptor.GroupId;
    const Ref<Player> player = sim.Player();
    PublishGlobal(sim.EventDispatcher(),
                  SyncGuildMemberEvent{groupId, player->QzID(), player->Level(), player->Name()});
    PublishGlobal(sim.EventDispatcher(), ModifyGroupIdRequest{groupId, ModifyGroupIdOp::Set});
    ReportClubAction(sim, "sync_guild_member", PlayerID(sim));
}

QZ_COMMAND(RefreshGuildTTLCmd, "meta_sim_commands.refresh_guild_ttl", MemberId)
void RefreshGuildTTLCmd::Apply(MetaSimulation& sim) const {
    const Guild& club = *sim.Guild();
    if (!club.PlayerIsMember()) return; // pending members must not keep an abandoned club alive
    PublishGlobal(sim.EventDispatcher(), GuildRefreshTTLEvent{club.Descriptor.GroupId, club.Proto()->TimeToLive});
    ReportClubAction(sim, "refresh_guild_ttl");
}

QZ_COMMAND(FetchGuildCmd, "meta_sim_commands.fetch_guild", PublishSample)
Ref<FetchGuildContext> FetchGuildCmd::CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const {
    return New<Context>(sim, *this, fetched);
}
bool FetchGuildCmd::CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const {
    return (context.GuildSharedView && context.GuildSharedView->Payload.Is<JsonObject>()) ||
           Refuse(failed, "Unable to find guild data!");
}
void FetchGuildCmd::Apply(Context& context) const {
    MetaSimulation& sim = *context.Sim();
    const Guild& club = *sim.Guild();
    // If the player was a member when the session started, this copy of the club was published for players who are
    // looking for a club. It may be outdated, so the current data is published below, even if the player has left
    // since.
    const bool wasPublished = club.PlayerIsMember();
    const auto& payload = context.GuildSharedView->Payload.As<JsonObject>();
    // If the club no longer exists, players must not find the published copy.
    if (payload.IsEmpty() && club.IsValid())
        PublishGlobal(sim.EventDispatcher(), GuildPublishSampleEvent{club.Descriptor, true});
    UpdateClub(sim, payload);
    if (PublishSample && club.IsGroupIdSet() && (wasPublished || club.PlayerIsMember())) Commands::PublishSample(sim);
    ReportClubAction(*context.Sim(), "fetch_guild");
}

QZ_COMMAND(SendGuildInviteCmd, "meta_sim_commands.send_guild_invite", guildId, playerId)
void SendGuildInviteCmd::Apply(MetaSimulation& sim) const {
    ReportClubAction(sim, "send_guild_invite", std::to_string(playerId), std::to_string(guildId));
}

} // namespace Brackwen::Sim::Meta::Commands
