#include "game/clubs/GuildEvents.h"

namespace Brackwen::Sim::Meta::Commands {

QZ_RECORD(GuildNameReservedEvent, Name, GroupId, IsRename, MinNameLength, MaxNameLength)
QZ_RECORD(GuildInitializedEvent, Descriptor)
QZ_RECORD(GuildInfoChangedEvent, Descriptor)
QZ_RECORD(GuildDisbandedEvent, GroupId)
QZ_RECORD(GuildRefreshTTLEvent, GroupId, TimeToLive)
QZ_RECORD(GuildPublishSampleEvent, Descriptor, IsGone)
QZ_RECORD(GuildLeagueChangedEvent, PreviousLeague, NewLeague, LastCup)
QZ_RECORD(GuildJoinedEvent, MemberId, Level, MemberName, GroupId, Rank, MaxMembers)
QZ_RECORD(GuildLeaveEvent, GroupId, MemberId, MemberName, NewLeaderId, HasNewLeader, NewLeaderName, NewLeaderLevel,
          IsLastMember, Descriptor)
QZ_RECORD(GuildMemberRemovedEvent, GroupId, MemberId, MemberName, WasPending)
QZ_RECORD(GuildMemberPromotedEvent, MemberId, MemberName, Level, Rank, PreviousLeaderId, PreviousLeaderLevel,
          LeaderChanged, GroupId)
QZ_RECORD(GuildMemberDemotedEvent, MemberId, MemberName, Level, Rank, GroupId)
QZ_RECORD(SyncGuildMemberEvent, GroupId, MemberId, Level, Name)
QZ_RECORD(GuildCommandErrorEvent, Category, ErrorMessage)

} // namespace Brackwen::Sim::Meta::Commands
