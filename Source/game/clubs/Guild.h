#pragma once
// The player's copy of the club. The club itself is kept by the backend: FetchGuildCmd updates this copy, and the other
// commands change both.
//
//     const Ref<Guild>& club = sim->Guild();
//     if (club->IsValid()) Show(club->Descriptor.Name, club->Members());
//     if (club->IsEditingAllowed()) …                            // the player may rename it, promote others, and so on
//     club->PromoteMember(id);                                   // tells the backend, too: GuildEvents.h
//
// A player without a club has a Guild without a group id. Players who wait to be let in are pending members of the
// club. Features for full members only, such as the club's leagues and its bingo game, check PlayerIsMember().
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
        std::string GroupId; // identifies the club in the backend; empty if there is none
        std::string Name;
        Guild::Privacy Privacy = Guild::Privacy::Public; // whether members have to be let in
        std::string Description, MOTD, LevelRequirement, Nationality, PlayFrequency;
        int64_t LeaderId = 0, LeaderLevel = 0;
        std::string LeaderName;
        int64_t MemberCount = 0;
        std::string ChatChannel;
        int32_t LeagueIndex = 0; // in the content's ladder

        bool IsValid() const { return !GroupId.empty() && !ChatChannel.empty(); } // the backend has sent its data
        bool IsNameSet() const { return !Name.empty(); }

        // Reads a club that a search has found.
        static GuildDescriptor CreateDescriptor(const JsonObject& found);
        static GuildDescriptor CreateInvalid(); // a placeholder for a club that can't be shown
        static Guild::Privacy ToPrivacy(std::string_view text);
        // Reads the properties of the club, such as its leader and its description.
        void Initialize(const JsonObject& properties);
        void InitFromPayload(const JsonObject& club);
        static void Describe(DescriptionOf<GuildDescriptor>& type);
    };

    struct Member {
        int64_t MemberId = 0; // the player
        std::string Name{"unknown"};
        MemberRank Rank = MemberRank::Leader;
        int64_t Level = 0;

        bool IsLeader() const noexcept { return Rank == MemberRank::Leader; }
        bool IsOfficer() const noexcept { return Rank == MemberRank::Officer; }
        bool IsMember() const noexcept { return Rank == MemberRank::Member; }
        bool IsPending() const noexcept { return Rank == MemberRank::Pending; }
        bool IsManager() const noexcept { return IsLeader() || IsOfficer(); }
        MemberRank NextRank(RankAction action) const; // the same if there is no further one
        static void Describe(DescriptionOf<Member>& type);
    };

    using MembersById = Dictionary<int64_t, Member>;
    static MembersById MembersIn(const JsonObject& club); // as the backend describes it

    // The player was rewarded because one of their next balls has a number that this member needs in the club's bingo
    // game. This is stored so that the same help isn't rewarded twice.
    struct BallHelp {
        int32_t Ball = 0; // the index of the ball: 0 is called next
        int64_t MemberId = 0;
        bool operator==(const BallHelp&) const = default;
        static void Describe(DescriptionOf<BallHelp>& type);
    };

    // How the club is doing in an event of its league, and in the season.
    struct LeagueEventData {
        std::string BucketId; // the clubs that it plays against
        int32_t GroupSize = 0;
        int32_t Rank = cNotRanked;
        int64_t Score = 0;
        int64_t MyContribution = 0;
        int32_t LeagueIndex = 0; // when it entered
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

    Ref<ProtoGuild> Proto() const; // null without content

    // Clears everything: the player has no club.
    void Initialize();
    void Leave(); // claims what its score in cups has earned, and remembers which club it was
    // For a player who continues from another saved state: lets the game ask the backend which club the player is in,
    // if any.
    void AskAgain();
    void InitFromPayload(const JsonObject& club);

    bool IsGroupIdSet() const { return !Descriptor.GroupId.empty(); }
    bool IsValid() const { return Descriptor.IsValid(); }
    bool IsAwaited() const { return Descriptor.GroupId == cAsked; } // the backend has yet to say which club it is
    std::string DisplayName() const;                                // its name, or the content's default name
    bool PlayerIsMember() const;                                    // false if pending, or if the club isn't valid
    Ref<ProtoLeague> League() const { return LeagueAt(0); }
    Ref<ProtoLeague> NextLeagueIfPromoted() const { return LeagueAt(1); }
    Ref<ProtoLeague> NextLeagueIfDemoted() const { return LeagueAt(-1); }

    // In the order in which they joined. If levels are equal, FindNewLeader() returns the earlier member.
    const MembersById& Members() const noexcept { return _members; }
    int32_t MemberCount() const { return _members.Count(); } // including pending ones
    int32_t NonPendingMemberCount() const;
    bool HasMember(int64_t id) const { return _members.Contains(id); }
    bool HasPendingMember(int64_t id) const;
    bool HasOfficer() const;
    bool IsAtCapacity() const;
    bool IsEditingAllowed() const; // whether the player may edit the club
    bool IsLastMember() const;     // whether nobody is left when the player leaves
    static MemberRank ToRank(std::string_view text);

    void AddMember(Member member);
    void RemoveMember(int64_t id); // throws KeyNotFoundException if there is no such member
    // Does nothing if there is no further rank.
    void PromoteMember(int64_t id);
    void DemoteMember(int64_t id);
    bool SyncPlayerLevel(const Ref<Player>& player); // true if the player's record has changed
    // The other officer with the highest level, or else the other member with the highest. Null if there is neither.
    const Member* FindNewLeader() const;

    LeagueEventData* GetLeagueEventData(const std::string& eventId) { return LeagueEvents.Find(eventId); }
    LeagueSeasonData* GetLeagueSeasonData(const std::string& seasonId) { return LeagueSeasons.Find(seasonId); }
    // Returns what scoreboards show in addition to the club's score.
    ScoreboardHashMods GetGroupScoreboardEntryHashMods() const;

    // Whether something waits for the player in the club.
    bool PlayerHasGuildActionItems() const;
    bool PlayerHasUnspentClubZidorBalls() const;
    bool PlayerHasUnaddressedClubManagementItems() const;

    void PublishError(std::string category, std::string error);

    GuildDescriptor Descriptor;
    std::string PreviousGroupId; // the club that the player last left
    std::string ReservedGroupId; // the club whose name the player has reserved, until it is founded
    Dictionary<std::string, LeagueEventData> LeagueEvents;
    Dictionary<std::string, LeagueSeasonData> LeagueSeasons;
    std::vector<BallHelp> PaidBallHelp;

private:
    // For content. Empty if there is no record.
    std::optional<LeagueEventData> EventDataOf(const std::string& eventId) const;
    std::optional<LeagueSeasonData> SeasonDataOf(const std::string& seasonId) const;

    Ref<ProtoLeague> LeagueAt(int32_t steps) const;
    const Member* FindHighest(MemberRank rank) const;
    int64_t LevelOf(const Member& member) const;

    static constexpr const char* cAsked = "?"; // the group id until the backend says which club it is

    MembersById _members;
};
void Describe(DescriptionOf<Guild::MemberRank>& type);
void Describe(DescriptionOf<Guild::RankAction>& type);
void Describe(DescriptionOf<Guild::Privacy>& type);
void Describe(DescriptionOf<Guild::JoinRequestAction>& type);

} // namespace Brackwen::Sim::Meta
