#pragma once
// Fetches scoreboards of players or clubs from the server. Scoreboards of players are cached briefly, so that a screen
// can be reopened without delay.
//
//     const auto scoreboards = services->Resolve<ScoreboardsClient>();
//     const auto rows = co_await scoreboards->GetIndividualScoreboard(
//         {.ScoreboardName = "chips", .Count = 50, .AlwaysIncludeEntryId = myID});
#include "content/IProtoResolver.h"
#include "content/Names.h"
#include "runtime/json/JsonValue.h"
#include "runtime/tasks/Task.h"
#include "runtime/time/Clock.h"

#include <algorithm>
#include <optional>

namespace Brackwen::Client {

struct ScoreboardEntry {
    std::string Id;
    int32_t Rank = 0, Score = 0;
    int64_t Qzid = 0; // the player's id
    std::string Name, GroupName;
    int32_t PortraitKey = 0, BadgeKey = 0, FrameKey = 0; // content ids of the portrait's parts

    static ScoreboardEntry FromJson(const JsonValue& json); // throws InvalidOperationException if the score is missing
};

struct GuildScoreboardEntry {
    std::string Id;
    int32_t Rank = 0, Score = 0;
    std::string GuildName;
    int64_t LeaderQzID = -1;
    std::string LeaderName;
    int32_t LeagueIndex = 0;

    static GuildScoreboardEntry FromJson(const JsonValue& json);
};

template<class Entry> struct Scoreboard {
    std::vector<Entry> Table;
    std::optional<Entry> SpecificEntry; // the entry requested by AlwaysIncludeEntryId, regardless of its rank

    // Reads {"board": […], "entry": {…}}. Skips entries without an id or rank.
    static Scoreboard FromJson(const JsonValue& json) {
        const auto isEntry = [](const JsonValue& row) { return !row["id"].IsNull() && !row["rank"].IsNull(); };
        Scoreboard board;
        if (const JsonArray* rows = json["board"].TryAs<JsonArray>())
            for (const JsonValue& row : *rows)
                if (isEntry(row)) board.Table.push_back(Entry::FromJson(row));
        if (isEntry(json["entry"])) board.SpecificEntry = Entry::FromJson(json["entry"]);
        return board;
    }
    // Returns the table, followed by SpecificEntry unless a row already has its rank.
    std::vector<Entry> Rows() const {
        std::vector<Entry> rows = Table;
        if (SpecificEntry && std::ranges::find(rows, SpecificEntry->Rank, &Entry::Rank) == rows.end())
            rows.push_back(*SpecificEntry);
        return rows;
    }
};
using ScoreboardResponse = Scoreboard<ScoreboardEntry>;
using GroupScoreboardResponse = Scoreboard<GuildScoreboardEntry>;

struct ScoreboardRequest {
    std::string ScoreboardName;
    int32_t Count = -1; // maximum number of rows; -1 for all
    std::string AlwaysIncludeEntryId = {}, Bucket = {};
};

class MetaSessionProvider;

class ScoreboardsClient final : public Object {
public:
    ScoreboardsClient(Ref<IClock> clock, Ref<IProtoResolver> content, Ref<MetaSessionProvider> sessions)
        : _clock(std::move(clock)), _content(std::move(content)), _sessions(std::move(sessions)) {}

    Task<std::vector<ScoreboardEntry>> GetIndividualScoreboard(ScoreboardRequest request);
    Task<std::vector<GuildScoreboardEntry>> GetLeagueEventScoreboard(ScoreboardRequest request);
    void InvalidateCachedScoreboard(const std::string& scoreboardName) { _cached.Remove(scoreboardName); }

private:
    struct Cached {
        ScoreboardRequest request;
        std::vector<ScoreboardEntry> rows;
        TimeSpan expires;
    };
    bool IsUsable(const Cached& cached, const ScoreboardRequest& request) const;

    const Ref<IClock> _clock;
    const Ref<IProtoResolver> _content;
    const Ref<MetaSessionProvider> _sessions;
    Dictionary<std::string, Cached> _cached;
};

} // namespace Brackwen::Client
