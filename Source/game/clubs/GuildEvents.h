#pragma once
// Events in clubs. The server converts most of them to tasks for the backend (server/actions/ClubActions.cpp), so they
// contain all the data that the backend needs.
#include "game/clubs/Guild.h"

namespace Brackwen::Sim::Meta::Commands {

struct GuildNameReservedEvent {
    std::string Name, GroupId;
    bool IsRename = false;
    int32_t MinNameLength = 0, MaxNameLength = 0;
    static void Describe(DescriptionOf<GuildNameReservedEvent>& type);
};
struct GuildInitializedEvent {
    Guild::GuildDescriptor Descriptor;
    static void Describe(DescriptionOf<GuildInitializedEvent>& type);
};
struct GuildInfoChangedEvent {
    Guild::GuildDescriptor Descriptor;
    static void Describe(DescriptionOf<GuildInfoChangedEvent>& type);
};
struct GuildDisbandedEvent {
    std::string GroupId;
    static void Describe(DescriptionOf<GuildDisbandedEvent>& type);
};
struct GuildRefreshTTLEvent {
    std::string GroupId;
    TimeSpan TimeToLive;
    static void Describe(DescriptionOf<GuildRefreshTTLEvent>& type);
};
struct GuildPublishSampleEvent { // published for players who are looking for a club
    Guild::GuildDescriptor Descriptor;
    bool IsGone = false; // if true, players can no longer find the club
    static void Describe(DescriptionOf<GuildPublishSampleEvent>& type);
};
// A property of clubs in the backend: the end of the cup that last moved the club to another league, as a Unix
// timestamp in milliseconds.
inline constexpr const char* cLastCup = "last_cup";

struct GuildLeagueChangedEvent {
    int32_t PreviousLeague = 0, NewLeague = 0; // indexes into ProtoGuild::Leagues
    int64_t LastCup = 0;
    static void Describe(DescriptionOf<GuildLeagueChangedEvent>& type);
};

struct GuildJoinedEvent {
    int64_t MemberId = 0, Level = 0;
    std::string MemberName, GroupId;
    Guild::MemberRank Rank = Guild::MemberRank::Member;
    int32_t MaxMembers = 0;
    static void Describe(DescriptionOf<GuildJoinedEvent>& type);
};
struct GuildLeaveEvent {
    std::string GroupId;
    int64_t MemberId = 0;
    std::string MemberName;
    bool HasNewLeader = false; // if false, NewLeaderId and NewLeaderName are those of the leaving member
    int64_t NewLeaderId = 0;
    std::string NewLeaderName;
    int64_t NewLeaderLevel = 0; // INT64_MIN if the leader leaves without a successor
    bool IsLastMember = false;
    Guild::GuildDescriptor Descriptor; // the club before the member left
    static void Describe(DescriptionOf<GuildLeaveEvent>& type);
};
struct GuildMemberRemovedEvent {
    std::string GroupId;
    int64_t MemberId = 0;
    std::string MemberName;
    bool WasPending = false; // true if a request to join was refused
    static void Describe(DescriptionOf<GuildMemberRemovedEvent>& type);
};
struct GuildMemberPromotedEvent {
    int64_t MemberId = 0;
    std::string MemberName;
    int64_t Level = 0;
    std::string Rank; // the new rank
    int64_t PreviousLeaderId = 0, PreviousLeaderLevel = 0;
    bool LeaderChanged = false; // whether the member is now the leader
    std::string GroupId;
    static void Describe(DescriptionOf<GuildMemberPromotedEvent>& type);
};
struct GuildMemberDemotedEvent {
    int64_t MemberId = 0;
    std::string MemberName;
    int64_t Level = 0;
    std::string Rank;
    std::string GroupId;
    static void Describe(DescriptionOf<GuildMemberDemotedEvent>& type);
};
// Published when the client learns that others have changed the player's rank or removed the player, or that the club
// no longer exists.
struct GuildStandingChangedEvent {
    std::string GuildName;
    Guild::MemberRank Before = Guild::MemberRank::Member;
    std::optional<Guild::MemberRank> Now; // empty if the player is no longer a member
    bool IsGuildGone = false;
};
struct SyncGuildMemberEvent {
    std::string GroupId;
    int64_t MemberId = 0, Level = 0;
    std::string Name;
    static void Describe(DescriptionOf<SyncGuildMemberEvent>& type);
};
struct GuildCommandErrorEvent {
    std::string Category, ErrorMessage;
    static void Describe(DescriptionOf<GuildCommandErrorEvent>& type);
};

} // namespace Brackwen::Sim::Meta::Commands
