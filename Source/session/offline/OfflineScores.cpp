#include "session/offline/OfflineScores.h"

#include <algorithm>
#include <limits>

namespace Brackwen::Client {

static constexpr const char* cScores = "own_scores"; // {board: {"score": …, "delete_ms": …}}

static int64_t NumberOr0(const JsonValue& value) { return value.IsNull() ? 0 : value.As<int64_t>(); }

// Also removes the scores of boards that a server would have deleted by now.
void UpdateOfflineScore(OfflineSharedDataProvider& documents, const JsonValue& update, DateTime now) {
    const JsonValue former = documents.FetchSharedValue(cScores);
    JsonObject scores;
    if (const JsonObject* boards = former.TryAs<JsonObject>())
        for (const auto& [name, board] : *boards)
            if (const JsonValue& end = board["delete_ms"]; end.IsNull() || end.As<int64_t>() > now.ToUnixMilliseconds())
                scores.Set(name, board);
    const std::string& name = update["sb_name"].As<std::string>();
    const JsonValue& newScore = update["value"];
    const int64_t score =
        newScore.IsNull() ? NumberOr0(scores[name]["score"]) + NumberOr0(update["delta"]) : NumberOr0(newScore);
    scores.Set(name, JsonObject{{"score", score}, {"delete_ms", update["new_sb_opts"]["cfg"]["delete_ms"]}});
    documents.CommitSharedValue(cScores, scores);
}

int32_t OfflineScoreOn(const std::string& scoreboard, const OfflineSharedDataProvider& documents) {
    const int64_t score = NumberOr0(documents.FetchSharedValue(cScores)[scoreboard]["score"]);
    return static_cast<int32_t>(std::min<int64_t>(score, std::numeric_limits<int32_t>::max()));
}

} // namespace Brackwen::Client
