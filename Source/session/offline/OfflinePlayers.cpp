#include "session/offline/OfflinePlayers.h"

#include "core/hashing/FNVHasher.h"

#include <algorithm>

namespace Brackwen::Client {

using Core::Hashing::HashingExt::FNVHash;

OfflinePlayers::OfflinePlayers(const Ref<IProtoResolver>& content, const IClock& clock)
    : _bots(content, clock), _seed(clock.UtcNow().Ticks()) {
    for (int32_t id = 0; id < cCount; ++id) _circle.push_back(_bots.Meet(id));
    _stranger = _bots.Meet(cCount);
}

Ref<SocialPlayerProfile> OfflinePlayers::Find(int64_t id) {
    return id >= 0 && id < cCount ? _circle[static_cast<size_t>(id)] : _bots.Meet(id);
}

static constexpr int32_t cStep = 120; // points between two neighbouring places
static int32_t ScoreAt(int32_t place) { return (OfflinePlayers::cCount - place + 1) * cStep; }

static ScoreboardEntry RowOf(const SocialPlayerProfile& player, std::string id, int32_t place) {
    return {.Id = std::move(id),
            .Rank = place + 1,
            .Score = ScoreAt(place),
            .Qzid = player.Qzid(),
            .Name = player.Name,
            .GroupName = player.GroupName,
            .PortraitKey = player.PortraitKey,
            .BadgeKey = player.BadgeKey,
            .FrameKey = player.FrameKey};
}

ScoreboardResponse OfflinePlayers::MakeScoreboard(const ScoreboardRequest& request,
                                                  const Ref<SocialPlayerProfile>& included,
                                                  std::optional<int32_t> score) {
    LCGRandom random(_seed + FNVHash(request.ScoreboardName)); // a board has the same order each time
    std::vector<Ref<SocialPlayerProfile>> players = _circle;
    // If the list contains `included`, a stranger takes that place: `included` gets a row of their own below.
    if (included)
        std::ranges::replace_if(
            players, [&](const auto& player) { return player->Qzid() == included->Qzid(); }, _stranger);
    const auto last = static_cast<int32_t>(players.size()) - 1;
    const int32_t count = request.Count < 0 ? cCount : std::min(request.Count, cCount);
    int32_t ownPlace = -1;
    ScoreboardResponse board;
    if (included) {
        ownPlace = score ? std::clamp(cCount + 1 - *score / cStep, 0, cCount) : random.Range(0, count);
        const std::string& asked = request.AlwaysIncludeEntryId;
        board.SpecificEntry = RowOf(*included, asked.empty() ? std::to_string(included->Qzid()) : asked, ownPlace);
        board.SpecificEntry->Score = score.value_or(board.SpecificEntry->Score);
    }
    for (int32_t place = 0, next = 0; place < count; ++place) {
        if (place == ownPlace) {
            board.Table.push_back(*board.SpecificEntry);
        } else if (next <= last) {
            std::swap(players[static_cast<size_t>(next)], players[static_cast<size_t>(random.Range(next, last))]);
            const SocialPlayerProfile& player = *players[static_cast<size_t>(next++)];
            board.Table.push_back(RowOf(player, std::to_string(player.Qzid()), place));
        }
    }
    return board;
}

} // namespace Brackwen::Client
