// Players and clubs have separate documents: {"london_5": {"42": {"score": 900, "bucket": "default", "name": "Ann"}}}.
#include "service/Scoreboards.h"

#include "core/config/Json.h"
#include "runtime/text/Format.h"
#include "runtime/text/Parse.h"

#include <algorithm>

namespace Brackwen::Client::Testing {

static constexpr const char* cDefaultBucket = "default";
static constexpr const char* cEnds = "scoreboard_ends"; // when each scoreboard is deleted, in milliseconds since 1970

static std::string DocumentOf(const std::string& whose) { return "scoreboards_" + whose; }
static std::string TextIn(const JsonValue& json, std::string_view key) {
    return Json::GetValue<std::string>(json, key);
}

static void ApplyUpdate(JsonObject& row, const JsonValue& update, const JsonValue& texts) {
    const auto score = Json::GetValue(row, "score", Json::GetValue<int64_t>(update, "initial_value"));
    row.Set("score", Json::GetValue(update, "value", score + Json::GetValue<int64_t>(update, "delta")));
    if (const JsonObject* all = texts.TryAs<JsonObject>())
        for (const auto& [name, change] : *all)
            row.Set(name, change.As<JsonObject>().Contains("value")
                              ? change["value"]
                              : Json::GetValue(row, name, Json::GetValue<int64_t>(change, "initial_value")) +
                                    Json::GetValue<int64_t>(change, "delta"));
}

static JsonObject& RowOf(Records& records, const std::string& whose, const std::string& board, const std::string& id) {
    JsonValue& rows = records.Edit(DocumentOf(whose)).Edit(board);
    if (rows.IsNull()) rows = JsonObject();
    JsonValue& row = rows.Edit<JsonObject>().Edit(id);
    if (row.IsNull()) row = JsonObject{{"id", id}, {"bucket", cDefaultBucket}};
    return row.Edit<JsonObject>();
}

// Copies the club's name, leader and league from the club's record, because games may send outdated values.
static void SetClubFields(Records& records, JsonObject& row, const std::string& club) {
    const JsonValue group = records["groups"][club], properties = group["properties"];
    row.Set("group_name", group["name"]);
    row.Set("leader_qzid", properties["leader_id"]);
    for (const char* name : {"leader_name", "league"}) row.Set(name, properties[name]);
}

// Removes expired scoreboards of players, except for the one that is being updated. The scoreboards of clubs are kept,
// because the prizes of members who return later depend on them.
static void RemoveEnded(Records& records, const std::string& board, const JsonValue& end, DateTime now) {
    if (!end.IsNull() && records[cEnds][board] != end) records.Edit(cEnds).Set(board, end);
    const JsonObject ends = records[cEnds];
    for (const auto& [ended, time] : ends)
        if (ended != board && time.As<int64_t>() <= now.ToUnixMilliseconds())
            for (const std::string& document : {DocumentOf("players"), std::string(cEnds)})
                records.Edit(document).Remove(ended);
}

void UpdateScoreboard(Records& records, const JsonValue& update, DateTime now) {
    const std::string board = TextIn(update, "sb_name"), id = TextIn(update, "entry_id");
    RemoveEnded(records, board, update["new_sb_opts"]["cfg"]["delete_ms"], now);
    const std::string club = TextIn(update, "group"), bucket = TextIn(update, "group_bucket");
    if (Json::GetValue<bool>(update, "delete")) {
        if (JsonValue& rows = records.Edit(DocumentOf("players")).Edit(board); !rows.IsNull())
            rows.Edit<JsonObject>().Remove(id);
        return;
    }
    if (!id.empty()) {
        JsonObject& row = RowOf(records, "players", board, id);
        ApplyUpdate(row, update, update["hash_mods"]);
        row.Set("bucket", update["bucket"]);
    }
    if (!records["groups"].Contains(club)) return; // the game may not know yet that its club was disbanded
    JsonObject& row = RowOf(records, "clubs", board, club);
    ApplyUpdate(row, update, update["group_hash_mods"]);
    SetClubFields(records, row, club);
    if (!bucket.empty()) row.Set("bucket", bucket);
}

void RemoveFromScoreboards(Records& records, const std::string& club) {
    for (auto& [board, rows] : records.Edit(DocumentOf("clubs")).Edit()) rows.Edit<JsonObject>().Remove(club);
}

// Returns the rows of a bucket with their ranks, best first.
static std::vector<JsonObject> RankRows(const JsonValue& board, const std::string& bucket) {
    std::vector<JsonObject> rows;
    if (const JsonObject* all = board.TryAs<JsonObject>())
        for (const auto& [id, row] : *all)
            if (TextIn(row, "bucket") == bucket) rows.push_back(row.As<JsonObject>());
    std::ranges::stable_sort(rows, std::greater(),
                             [](const JsonObject& row) { return Json::GetValue<int64_t>(row, "score"); });
    for (size_t rank = 0; rank < rows.size(); ++rank) rows[rank].Set("rank", rank + 1);
    return rows;
}

// The leader may have chosen a name since the club's last points. The name in the club's properties may be outdated.
static void UpdateLeaderName(Records& records, JsonObject& row) {
    const JsonValue group = records["groups"][TextIn(row, "id")];
    const JsonValue leader = group["members"][group["properties"]["leader_id"].ToJson()];
    if (!leader.IsNull()) row.Set("leader_name", leader["name"]);
}

JsonObject ReadScoreboard(Records& records, const std::string& whose, const Form& form) {
    const std::string bucket = FieldIn(form, "bucket"), wanted = FieldIn(form, "entry_id");
    const size_t size = TryParse<size_t>(FieldIn(form, "size")).value_or(SIZE_MAX);
    JsonObject answer{{"board", JsonArray()}};
    for (JsonObject row :
         RankRows(records[DocumentOf(whose)][FieldIn(form, "sb_name")], bucket.empty() ? cDefaultBucket : bucket)) {
        if (whose == "clubs") UpdateLeaderName(records, row);
        if (auto& board = answer.Edit("board").Edit<JsonArray>(); board.Count() < size) board.Add(row);
        if (row["id"] == wanted) answer.Set("entry", row);
    }
    return answer;
}

JsonValue FindClubsEntry(Records& records, const JsonValue& request) {
    const JsonValue board = records[DocumentOf("clubs")][TextIn(request, "sb_name")];
    const JsonValue known = board[TextIn(request, "entry_id")];
    const std::vector<JsonObject> rows = RankRows(board, TextIn(known, "bucket"));
    for (JsonObject row : rows)
        if (row["id"] == request["entry_id"]) {
            row.Set("bucket_size", rows.size());
            return row;
        }
    return {};
}

JsonValue FindClubsBucket(Records& records, const JsonValue& request, const std::string& club) {
    if (club.empty()) return {};
    const std::string board = TextIn(request, "sb_name");
    const size_t maxSize = std::max<size_t>(1, Json::GetValue<size_t>(request, "max_size", 10)); // games may send 0
    JsonObject& row = RowOf(records, "clubs", board, club);
    if (row["bucket"] != cDefaultBucket) return row["bucket"];
    const JsonValue rows = records[DocumentOf("clubs")][board];
    const JsonValue properties = records["groups"][club]["properties"];
    std::string bucket;
    for (int32_t number = 1; bucket.empty() || RankRows(rows, bucket).size() >= maxSize; ++number)
        bucket = Format("{0}_{1}", Json::GetValue<int32_t>(properties, "league"), number);
    JsonObject& entered = RowOf(records, "clubs", board, club);
    entered.Set("bucket", bucket);
    entered.Set("score", Json::GetValue<int64_t>(entered, "score"));
    SetClubFields(records, entered, club);
    return bucket;
}

} // namespace Brackwen::Client::Testing
