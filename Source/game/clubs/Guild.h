#pragma once
// Guild is the player's copy of the club. The backend has the original. FetchGuildCmd updates the copy, and the other
// commands change both.
//
//     const Ref<Guild>& club = sim->Guild();
//     if (club->IsValid()) Show(club->Descriptor.Name, club->Members());
//     if (club->IsEditingAllowed()) …                            // the player may rename it, promote others, and so on
//     club->PromoteMember(id);                                   // also updates the backend (GuildEvents.h)
//
// A player without a club has a Guild with an empty group id. Players who are waiting for admission are pending members
// of the club. Features for full members only, such as leagues and the club's bingo game, must check PlayerIsMember().
#include "game/MetaSimObject.h"
#include "game/clubs/ProtoGuild.h"
#include "game/shared/BackendRequests.h"

namespace Brackwen::Sim::Meta {

class Player;

class Guild final : public MetaSimObject {
public:
    static constexpr std::string_view LogChannel = "Guilds";
    static constexpr int32_t cNotRanked = INT32_MAX;

    enum class MemberRank : int32_t { Leader, Officer, Member, Pending };
    enum class RankAction : int32_t { Promote, Demote };
    enum class Privacy : int32_t { Public, Private };
    enum class JoinRequestAction : int32_t { Approve, Deny };

    struct Insignia {
        std::string Pattern{"default"}, Emblem{"default"}, Color{"default"};
        static void Describe(DescriptionOf<Insignia>& type);
    };

    struct GuildDescriptor {
        Guild::Insignia Insignia;
        std::string GroupId; // the club's id in the backend; empty if the player has no club
        std::string Name;
        Guild::Privacy Privacy = Guild::Privacy::Public; // whether new members need approval
        std::string Description, MOTD, LevelRequirement, Nationality, PlayFrequency;
        int64_t LeaderId = 0, LeaderLevel = 0;
        std::string LeaderName;
        int64_t MemberCount = 0;
        std::string ChatChannel;
        int32_t LeagueIndex = 0; // index into ProtoGuild::Leagues

        bool IsValid() const { return !GroupId.empty() && !ChatChannel.empty(); } // true once loaded from the backend
        bool IsNameSet() const { return !Name.empty(); }

        // Reads a club from a search result.
        static GuildDescriptor CreateDescriptor(const JsonObject& found);
        static GuildDescriptor CreateInvalid(); // a placeholder for a club that can't be shown
        static Guild::Privacy ToPrivacy(std::string_view text);
        // Reads the club's properties, such as its leader and its description.
        void Initialize(const JsonObject& properties);
        void InitFromPayload(const JsonObject& club);
        static void Describe(DescriptionOf<GuildDescriptor>& type);
    };

    struct Member {
        int64_t MemberId = 0; // the member's player id
        std::string Name{"unknown"};
        MemberRank Rank = MemberRank::Leader;
        int64_t Level = 0;

        bool IsLeader() const noexcept { return Rank == MemberRank::Leader; }
        bool IsOfficer() const noexcept { return Rank == MemberRank::Officer; }
        bool IsMember() const noexcept { return Rank == MemberRank::Member; }
        bool IsPending() const noexcept { return Rank == MemberRank::Pending; }
        bool IsManager() const noexcept { return IsLeader() || IsOfficer(); }
        MemberRank NextRank(RankAction action) const; // returns the current rank if there is no further one
        static void Describe(DescriptionOf<Member>& type);
    };

    using MembersById = Dictionary<int64_t, Member>;
    static MembersById MembersIn(const JsonObject& club); // reads the members from the backend's data

    // Records that the player was rewarded for an upcoming ball whose number this member needs in the club's bingo
    // game. This prevents a second reward for the same help.
    struct BallHelp {
        int32_t Ball = 0; // the index of the ball; ball 0 is called next
        int64_t MemberId = 0;
        bool operator==(const BallHelp&) const = default;
        static void Describe(DescriptionOf<BallHelp>& type);
    };

    // The club's results in an event of its league.
    struct LeagueEventData {
        std::string BucketId; // identifies the group of clubs that compete in the event
        int32_t GroupSize = 0;
        int32_t Rank = cNotRanked;
        int64_t Score = 0;
        int64_t MyContribution = 0;
        int32_t LeagueIndex = 0; // the club's league when it entered the event
        std::string ToString() const;
        static void Describe(DescriptionOf<LeagueEventData>& type);
    };
    struct LeagueSeasonData {
        int32_t Rank = cNotRanked;
        int64_t Score = 0;
        int32_t LeagueReached = 0;
        static void Describe(DescriptionOf<LeagueSeasonData>& type);
    };

    static void Describe(DescriptionOf<Guild>& type);

    Ref<ProtoGuild> Proto() const; // null outside of a simulation, or without content

    // Resets the object to the state of a player without a club.
    void Initialize();
    // Claims the rewards for the club's score in cups, stores the club's id in PreviousGroupId, and calls Initialize().
    void Leave();
    // Marks the player's club as unknown, so that the game requests it from the backend. Used when the player continues
    // from another saved state, or has disbanded the club.
    void ResetToUnknownClub();
    void InitFromPayload(const JsonObject& club);

    bool IsGroupIdSet() const { return !Descriptor.GroupId.empty(); }
    bool IsValid() const { return Descriptor.IsValid(); }
    bool IsClubUnknown() const { return Descriptor.GroupId == cUnknown; } // true until the backend reports the club
    std::string DisplayName() const;                                      // the club's name, or the content's default
    bool PlayerIsMember() const; // false for pending members, or if the club isn't valid
    Ref<ProtoLeague> League() const { return LeagueAt(0); }
    Ref<ProtoLeague> NextLeagueIfPromoted() const { return LeagueAt(1); }
    Ref<ProtoLeague> NextLeagueIfDemoted() const { return LeagueAt(-1); }

    // Returns the members in the order in which they joined. If levels are equal, FindNewLeader() prefers the earlier
    // member.
    const MembersById& Members() const noexcept { return _members; }
    int32_t MemberCount() const { return _members.Count(); } // includes pending members
    int32_t NonPendingMemberCount() const;
    bool HasMember(int64_t id) const { return _members.Contains(id); }
    bool HasPendingMember(int64_t id) const;
    bool HasOfficer() const;
    bool IsAtCapacity() const;
    bool IsEditingAllowed() const; // whether the player may edit the club
    bool IsLastMember() const;     // whether no full member remains when the player leaves
    static MemberRank ToRank(std::string_view text);

    void AddMember(Member member);
    void RemoveMember(int64_t id); // throws KeyNotFoundException if there is no such member
    // Both functions do nothing if there is no further rank.
    void PromoteMember(int64_t id);
    void DemoteMember(int64_t id);
    bool SyncPlayerLevel(const Ref<Player>& player); // returns whether the member's record has changed
    // Returns the highest-level officer other than the player, or else the highest-level ordinary member. Returns null
    // if there is neither.
    const Member* FindNewLeader() const;

    LeagueEventData* GetLeagueEventData(const std::string& eventId) { return LeagueEvents.Find(eventId); }
    LeagueSeasonData* GetLeagueSeasonData(const std::string& seasonId) { return LeagueSeasons.Find(seasonId); }
    // Returns the data that scoreboards show in addition to the club's score.
    ScoreboardHashMods GetGroupScoreboardEntryHashMods() const;

    // Whether anything in the club needs the player's attention.
    bool PlayerHasGuildActionItems() const;
    bool PlayerHasUnspentClubZidorBalls() const;
    bool PlayerHasUnaddressedClubManagementItems() const;

    void PublishError(std::string category, std::string error);

    GuildDescriptor Descriptor;
    std::string PreviousGroupId; // the club that the player last left
    std::string ReservedGroupId; // the id that is reserved for the club that the player is founding
    Dictionary<std::string, LeagueEventData> LeagueEvents;
    Dictionary<std::string, LeagueSeasonData> LeagueSeasons;
    std::vector<BallHelp> PaidBallHelp;

private:
    // For expressions in the content. Both functions return an empty optional if there is no record.
    std::optional<LeagueEventData> EventDataOf(const std::string& eventId) const;
    std::optional<LeagueSeasonData> SeasonDataOf(const std::string& seasonId) const;

    Ref<ProtoLeague> LeagueAt(int32_t steps) const;
    const Member* FindMemberWithHighestLevel(MemberRank rank) const;
    int64_t LevelOf(const Member& member) const;

    static constexpr const char* cUnknown = "?"; // the group id until the backend reports the actual one

    MembersById _members;
};
void Describe(DescriptionOf<Guild::MemberRank>& type);
void Describe(DescriptionOf<Guild::RankAction>& type);
void Describe(DescriptionOf<Guild::Privacy>& type);
void Describe(DescriptionOf<Guild::JoinRequestAction>& type);

} // namespace Brackwen::Sim::Meta
