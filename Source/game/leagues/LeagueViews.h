#pragma once
// Documents from the server about clubs in league events: their group of opponents, and their rank.
#include "game/shared/FetchRequest.h"

namespace Brackwen::Sim {
class SharedValueViewResolver;
}

namespace Brackwen::Sim::Meta {

// Requests a group of clubs of similar size, and adds the player's club to it.
class GuildTournamentBucketFetchRequest final : public FetchRequest {
public:
    const ISharedKey& SharedKey() const override;
    std::optional<JsonValue> ToJson() const override;

    std::string LeagueId, ScoreboardName;
    int32_t MaxSize = 0;
    int32_t MinMemberCount = 0, MaxMemberCount = 0;
    bool CreateNewBucket = false;
};
class GuildTournamentBucketSharedView final : public Object {
public:
    explicit GuildTournamentBucketSharedView(const JsonValue& json = {})
        : BucketId(json.Is<std::string>() ? json.As<std::string>() : "") {}
    static void Describe(DescriptionOf<GuildTournamentBucketSharedView>& type);
    const std::string BucketId; // empty if the club has no group
};

class GroupScoreboardEntryFetchRequest final : public FetchRequest {
public:
    GroupScoreboardEntryFetchRequest(std::string scoreboardName, std::string groupId)
        : ScoreboardName(std::move(scoreboardName)), GroupId(std::move(groupId)) {}
    const ISharedKey& SharedKey() const override;
    std::optional<JsonValue> ToJson() const override {
        return JsonObject{{"sb_name", ScoreboardName}, {"entry_id", GroupId}};
    }

    const std::string ScoreboardName, GroupId;
};
class GroupScoreboardEntrySharedView final : public Object {
public:
    explicit GroupScoreboardEntrySharedView(const JsonValue& json = {});
    static void Describe(DescriptionOf<GroupScoreboardEntrySharedView>& type);

    std::string EntryId; // empty if the club has no entry
    std::string BucketId, GroupName;
    int32_t Rank = 0, LeagueIndex = 0;
    int32_t GroupSize = 0; // the number of clubs in the bucket; 0 if unknown
    int64_t Score = 0, LeaderQzID = 0;
};

void RegisterLeagueViews(SharedValueViewResolver& views);

} // namespace Brackwen::Sim::Meta
