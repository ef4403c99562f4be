#include "game/leagues/LeagueViews.h"

#include "core/config/Json.h"
#include "game/shared/MetaSharedKeys.h"
#include "game/shared/SharedValueViewResolver.h"

namespace Brackwen::Sim::Meta {

QZ_RECORD(GuildTournamentBucketSharedView, BucketId)
QZ_RECORD(GroupScoreboardEntrySharedView, EntryId, BucketId, GroupName, Rank, LeagueIndex, Score, LeaderQzID)

const ISharedKey& GuildTournamentBucketFetchRequest::SharedKey() const {
    return MetaSharedKeys::GuildSeasonTournamentBucket;
}
std::optional<JsonValue> GuildTournamentBucketFetchRequest::ToJson() const {
    return JsonObject{{"league_id", LeagueId},
                      {"sb_name", ScoreboardName},
                      {"max_size", MaxSize},
                      {"min_member_count", MinMemberCount},
                      {"max_member_count", MaxMemberCount},
                      {"create_new_bucket", CreateNewBucket}};
}

const ISharedKey& GroupScoreboardEntryFetchRequest::SharedKey() const { return MetaSharedKeys::GroupScoreboardEntry; }

GroupScoreboardEntrySharedView::GroupScoreboardEntrySharedView(const JsonValue& json) {
    if (json["id"].IsNull()) return;
    EntryId = Json::GetValue<std::string>(json, "id");
    BucketId = Json::GetValue<std::string>(json, "bucket");
    Rank = Json::GetValue<int32_t>(json, "rank");
    Score = Json::GetValue<int64_t>(json, "score");
    GroupSize = Json::GetValue<int32_t>(json, "bucket_size");
    GroupName = Json::GetValue<std::string>(json, "group_name");
    LeaderQzID = Json::GetValue<int64_t>(json, "leader_qzid", -1);
    LeagueIndex = Json::GetValue<int32_t>(json, "league");
}

void RegisterLeagueViews(SharedValueViewResolver& views) {
    views.RegisterView<GuildTournamentBucketSharedView>(MetaSharedKeys::GuildSeasonTournamentBucket);
    views.RegisterView<GroupScoreboardEntrySharedView>(MetaSharedKeys::GroupScoreboardEntry);
}

} // namespace Brackwen::Sim::Meta
