#include "session/Scoreboards.h"

#include "core/config/Json.h"
#include "game/HardCodedProtoIDs.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "runtime/numbers/Checked.h"
#include "session/MetaSessionProvider.h"

#include <algorithm>

namespace Brackwen::Client {

namespace IDs = HardCodedProtoIDs;

template<class T> static T Read(const JsonValue& json, std::string_view key, T byDefault = T()) {
    return Json::GetValue<T>(json, key, std::move(byDefault));
}

// Clamps scores that don't fit into an int32_t, because throwing would make the whole table unusable.
ScoreboardEntry ScoreboardEntry::FromJson(const JsonValue& json) {
    double score = 0;
    if (!Json::TryGetValue(json, "score", score)) throw InvalidOperationException("A row has no score.");
    return {.Id = Read<std::string>(json, "id"),
            .Rank = Read<int32_t>(json, "rank"),
            .Score = SaturateTo<int32_t>(score),
            .Qzid = Read<int64_t>(json, "qzid"),
            .Name = Read<std::string>(json, "name"),
            .GroupName = Read<std::string>(json, "group_name"),
            .PortraitKey = Read<int32_t>(json, "portrait_key"),
            .BadgeKey = Read<int32_t>(json, "badge_key"),
            .FrameKey = Read<int32_t>(json, "frame_key")};
}

GuildScoreboardEntry GuildScoreboardEntry::FromJson(const JsonValue& json) {
    return {.Id = Read<std::string>(json, "id"),
            .Rank = Read<int32_t>(json, "rank"),
            .Score = SaturateTo<int32_t>(Read<double>(json, "score")),
            .GuildName = Read<std::string>(json, "group_name"),
            .LeaderQzID = Read<int64_t>(json, "leader_qzid", -1),
            .LeaderName = Read<std::string>(json, "leader_name"),
            .LeagueIndex = Read<int32_t>(json, "league")};
}

static TimeSpan GetCacheLifetime(IProtoResolver& content) {
    const auto misc = content.GetOrDefaultByID<ProtoMiscellaneous>(IDs::Misc);
    const bool isSet = misc && misc->ScoreboardCacheExpiryTime != TimeSpan::Zero;
    return isSet ? misc->ScoreboardCacheExpiryTime : TimeSpan::FromMinutes(1);
}

static int32_t GetRowLimit(const ScoreboardRequest& request) { return request.Count == -1 ? INT32_MAX : request.Count; }

bool ScoreboardsClient::IsUsable(const Cached& cached, const ScoreboardRequest& request) const {
    const std::string& wanted = request.AlwaysIncludeEntryId;
    return _clock->Elapsed() < cached.expires && cached.request.Bucket == request.Bucket &&
           GetRowLimit(cached.request) >= GetRowLimit(request) &&
           (wanted.empty() || std::ranges::find(cached.rows, wanted, &ScoreboardEntry::Id) != cached.rows.end());
}

Task<std::vector<ScoreboardEntry>> ScoreboardsClient::GetIndividualScoreboard(ScoreboardRequest request) {
    const Cached* const cached = _cached.Find(request.ScoreboardName);
    if (cached && IsUsable(*cached, request)) co_return cached->rows;
    const ScoreboardResponse board = co_await _sessions->Session()->RequestScoreboard(request);
    std::vector<ScoreboardEntry> rows = board.Rows();
    for (ScoreboardEntry& row : rows) {
        if (row.PortraitKey == 0) row.PortraitKey = IDs::DefaultPortraitKey;
        if (row.FrameKey == 0) row.FrameKey = IDs::DefaultFrameKey;
    }
    _cached[request.ScoreboardName] = {request, rows, _clock->Elapsed() + GetCacheLifetime(*_content)};
    co_return rows;
}

Task<std::vector<GuildScoreboardEntry>> ScoreboardsClient::GetLeagueEventScoreboard(ScoreboardRequest request) {
    const GroupScoreboardResponse board = co_await _sessions->Session()->RequestGroupScoreboard(std::move(request));
    co_return board.Rows();
}

} // namespace Brackwen::Client
