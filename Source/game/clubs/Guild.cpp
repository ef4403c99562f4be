#include "game/clubs/Guild.h"

#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/clubs/GuildEvents.h"
#include "game/leagues/Leagues.h"
#include "game/player/Player.h"
#include "game/resources/ResourceInventory.h"

#include <algorithm>

namespace Brackwen::Sim::Meta {

namespace IDs = HardCodedProtoIDs;

#define NESTED_ENUMERATION(TYPE, ...)                                                                                  \
    void Describe(DescriptionOf<Guild::TYPE>& type) {                                                                  \
        using Self = Guild::TYPE;                                                                                      \
        type.Inside<Guild>();                                                                                          \
        QZ_ENUMERATORS(__VA_ARGS__)                                                                                    \
    }
NESTED_ENUMERATION(MemberRank, Leader, Officer, Member, Pending)
NESTED_ENUMERATION(RankAction, Promote, Demote)
NESTED_ENUMERATION(Privacy, Public, Private)
NESTED_ENUMERATION(JoinRequestAction, Approve, Deny)

#define NESTED_RECORD(TYPE, ...)                                                                                       \
    void Guild::TYPE::Describe(DescriptionOf<TYPE>& type) {                                                            \
        using Self = TYPE;                                                                                             \
        type.Inside<Guild>().Mark(Serialization::SerializedType());                                                    \
        QZ_EACH(QZ_SERIALIZED_FIELD, __VA_ARGS__)                                                                      \
    }
NESTED_RECORD(Insignia, Pattern, Emblem, Color)
NESTED_RECORD(BallHelp, Ball, MemberId)
NESTED_RECORD(LeagueEventData, BucketId, GroupSize, Rank, Score, MyContribution, LeagueIndex)
NESTED_RECORD(LeagueSeasonData, Rank, Score, LeagueReached)

void Guild::GuildDescriptor::Describe(DescriptionOf<GuildDescriptor>& type) {
    using Self = GuildDescriptor;
    type.Inside<Guild>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, Insignia, GroupId, Name, Privacy, Description, MOTD, LevelRequirement, Nationality,
            PlayFrequency, LeaderId, LeaderLevel, LeaderName, MemberCount, ChatChannel, LeagueIndex)
    QZ_EACH(QZ_PROPERTY, IsValid, IsNameSet)
}
void Guild::Member::Describe(DescriptionOf<Member>& type) {
    using Self = Member;
    type.Inside<Guild>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, MemberId, Name, Rank, Level)
    QZ_EACH(QZ_PROPERTY, IsLeader, IsOfficer, IsMember, IsPending)
}

void Guild::Describe(DescriptionOf<Guild>& type) {
    using Self = Guild;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, Descriptor, _members, PreviousGroupId, ReservedGroupId, PaidBallHelp)
    type.Field("LeagueEvents", &Self::LeagueEvents);
    type.Field("LeagueSeasons", &Self::LeagueSeasons);
    type.Field("_leagueEvents", &Self::LeagueEvents).Mark(Serialization::SerializedField());
    type.Field("_leagueSeasons", &Self::LeagueSeasons).Mark(Serialization::SerializedField());
    QZ_EACH(QZ_PROPERTY, Proto, IsGroupIdSet, IsValid, PlayerIsMember, League, NextLeagueIfPromoted,
            NextLeagueIfDemoted, Members, MemberCount, NonPendingMemberCount, HasOfficer, IsAtCapacity,
            IsEditingAllowed, MetaSim, DisplayName)
    QZ_EACH(QZ_METHOD, HasMember, HasPendingMember, PlayerHasUnspentClubZidorBalls, PlayerHasGuildActionItems,
            PlayerHasUnaddressedClubManagementItems)
    type.Method("GetLeagueEventData", &Self::EventDataOf, {"eventId"});
    type.Method("GetLeagueSeasonData", &Self::SeasonDataOf, {"seasonId"});
}

Guild::MemberRank Guild::Member::NextRank(RankAction action) const {
    using enum MemberRank;
    static constexpr MemberRank cNext[][2] = {
        {Leader, Officer}, {Leader, Member}, {Officer, Member}, {Member, Pending}};
    // Damaged data may contain invalid ranks.
    const auto rank = static_cast<size_t>(Rank), step = static_cast<size_t>(action);
    return rank < std::size(cNext) && step < std::size(cNext[0]) ? cNext[rank][step] : Rank;
}

std::string Guild::LeagueEventData::ToString() const {
    return Format("LeagueEventData\n  BucketId: {0}\n  Rank: {1}\n  Score: {2}\n  MyContribution: {3}\n"
                  "  LeagueIndex: {4}",
                  BucketId, Rank, Score, MyContribution, LeagueIndex);
}

Ref<ProtoGuild> Guild::Proto() const {
    const Ref<Simulation> sim = Sim();
    return sim ? sim->ProtoResolver()->GetOrDefaultByID<ProtoGuild>(IDs::Guilds::Collection) : nullptr;
}

std::string Guild::DisplayName() const {
    const auto proto = Proto();
    if (Descriptor.IsNameSet() || !proto || !proto->DefaultName) return Descriptor.Name;
    return TextOf(proto->DefaultName->Evaluate(RefTo(const_cast<Guild*>(this))));
}

template<class T> static std::optional<T> ValueIn(const Dictionary<std::string, T>& records, const std::string& id) {
    const T* record = records.Find(id);
    return record ? std::optional(*record) : std::nullopt;
}
std::optional<Guild::LeagueEventData> Guild::EventDataOf(const std::string& eventId) const {
    return ValueIn(LeagueEvents, eventId);
}
std::optional<Guild::LeagueSeasonData> Guild::SeasonDataOf(const std::string& seasonId) const {
    return ValueIn(LeagueSeasons, seasonId);
}

void Guild::Initialize() {
    const auto proto = Proto();
    Descriptor = {};
    Descriptor.LeagueIndex = proto ? proto->StartingLeagueIndex : 0;
    _members.Clear();
    LeagueEvents.Clear();
    LeagueSeasons.Clear();
    const Ref<MetaSimulation> sim = MetaSim();
    if (sim && sim->Leagues()) sim->Leagues()->RemoveEndedSeasons(); // a new player has no leagues yet
}

void Guild::Leave() {
    MetaSim()->Leagues()->ClaimThresholdRewards();
    PreviousGroupId = Descriptor.GroupId;
    Initialize();
}
void Guild::ResetToUnknownClub() {
    Descriptor = {};
    Descriptor.GroupId = cUnknown;
    _members.Clear();
    // After this state was saved, the player may have founded a club with the reserved id. Another player may lead that
    // club by now, so the id must not be reused.
    ReservedGroupId.clear();
}

Ref<ProtoLeague> Guild::LeagueAt(int32_t steps) const {
    const auto proto = Proto();
    return proto ? proto->GetProtoLeague(Descriptor.LeagueIndex + steps) : nullptr;
}

int32_t Guild::NonPendingMemberCount() const {
    return static_cast<int32_t>(
        std::ranges::count_if(_members, [](const auto& each) { return !each.second.IsPending(); }));
}

bool Guild::HasPendingMember(int64_t id) const {
    const Member* member = _members.Find(id);
    return member && member->IsPending();
}

bool Guild::HasOfficer() const {
    return std::ranges::any_of(_members, [](const auto& each) { return each.second.IsOfficer(); });
}

bool Guild::IsAtCapacity() const {
    const auto proto = Proto();
    return proto && MemberCount() >= proto->MaxMembers;
}

bool Guild::IsEditingAllowed() const {
    const Member* player = _members.Find(MetaSim()->Player()->QzID());
    return player && player->IsManager();
}

bool Guild::PlayerIsMember() const {
    const Member* player = _members.Find(MetaSim()->Player()->QzID());
    return IsValid() && player && !player->IsPending();
}

// Returns false until the club is valid, because until then, this copy may lack the other members. A pending player is
// the last member if there are no full members.
bool Guild::IsLastMember() const { return IsValid() && NonPendingMemberCount() == (PlayerIsMember() ? 1 : 0); }

void Guild::AddMember(Member member) {
    const auto proto = Proto();
    const GuildJoinedEvent joined{member.MemberId,    member.Level, member.Name,
                                  Descriptor.GroupId, member.Rank,  proto ? proto->MaxMembers : INT32_MIN};
    _members[member.MemberId] = std::move(member);
    Publish(joined);
}

void Guild::RemoveMember(int64_t id) {
    const Member removed = _members.At(id);
    _members.Remove(id);
    Descriptor.MemberCount = NonPendingMemberCount();
    Publish(GuildMemberRemovedEvent{Descriptor.GroupId, id, removed.Name, removed.IsPending()});
}

int64_t Guild::LevelOf(const Member& member) const {
    const Ref<Player> player = MetaSim()->Player();
    return member.MemberId == player->QzID() ? player->Level() : member.Level;
}

// The descriptor keeps the previous leader until the backend reports the new one.
void Guild::PromoteMember(int64_t id) {
    Member* member = _members.Find(id);
    const Member* leader = _members.Find(Descriptor.LeaderId);
    if (!member || !leader || member->IsLeader()) return;
    member->Rank = member->NextRank(RankAction::Promote);
    Publish(GuildMemberPromotedEvent{id, member->Name, LevelOf(*member), TextOf(member->Rank), leader->MemberId,
                                     leader->Level, member->IsLeader(), Descriptor.GroupId});
}

void Guild::DemoteMember(int64_t id) {
    Member* member = _members.Find(id);
    if (!member || member->NextRank(RankAction::Demote) == member->Rank) return;
    member->Rank = member->NextRank(RankAction::Demote);
    Publish(GuildMemberDemotedEvent{id, member->Name, LevelOf(*member), TextOf(member->Rank), Descriptor.GroupId});
}

bool Guild::SyncPlayerLevel(const Ref<Player>& player) {
    Member* member = player ? _members.Find(player->QzID()) : nullptr;
    if (!member) return false;
    // Customer support may have changed the name.
    const bool hasOldName = std::exchange(member->Name, player->Name()) != player->Name();
    return std::exchange(member->Level, player->Level()) != player->Level() || hasOldName;
}

const Guild::Member* Guild::FindMemberWithHighestLevel(MemberRank rank) const {
    const int64_t player = MetaSim()->Player()->QzID();
    const Member* highest = nullptr;
    for (const auto& [id, member] : _members)
        if (id != player && member.Rank == rank && (!highest || member.Level > highest->Level)) highest = &member;
    return highest;
}

const Guild::Member* Guild::FindNewLeader() const {
    const Member* officer = FindMemberWithHighestLevel(MemberRank::Officer);
    return officer ? officer : FindMemberWithHighestLevel(MemberRank::Member);
}

ScoreboardHashMods Guild::GetGroupScoreboardEntryHashMods() const {
    return {{"group_name", {.SetValue = Descriptor.Name}},
            {"leader_qzid", {.SetValue = std::to_string(Descriptor.LeaderId)}},
            {"leader_name", {.SetValue = Descriptor.LeaderName}},
            {"league", {.SetValue = std::to_string(Descriptor.LeagueIndex)}}};
}

bool Guild::PlayerHasGuildActionItems() const {
    return PlayerIsMember() && (PlayerHasUnspentClubZidorBalls() || PlayerHasUnaddressedClubManagementItems());
}

bool Guild::PlayerHasUnspentClubZidorBalls() const {
    const Ref<Resource> balls = MetaSim()->Resources()->Find(IDs::Resources::ClubZidorBall);
    return balls && balls->Current() > 0; // `balls` is null if a release has removed the resource
}

bool Guild::PlayerHasUnaddressedClubManagementItems() const {
    return IsEditingAllowed() && NonPendingMemberCount() < MemberCount();
}

void Guild::PublishError(std::string category, std::string error) {
    QzLogger::LogError(LogChannel, "{0}: {1}", category, error);
    QzLogger::LogDebug("Guild (SimObject)", "Error: {0} : {1}", category, error);
    Publish(GuildCommandErrorEvent{std::move(category), std::move(error)});
}

} // namespace Brackwen::Sim::Meta
