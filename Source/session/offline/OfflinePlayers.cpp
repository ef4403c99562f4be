#include "session/offline/OfflinePlayers.h"

#include "core/hashing/FNVHasher.h"

#include <algorithm>

namespace Brackwen::Client {

using Core::Hashing::HashingExt::FNVHash;

OfflinePlayers::OfflinePlayers(const Ref<IProtoResolver>& content, const IClock& clock)
    : _bots(content, clock), _seed(clock.UtcNow().Ticks()) {
    for (int32_t id = 0; id < cCount; ++id) _players.push_back(_bots.CreateProfile(id));
    _stranger = _bots.CreateProfile(cCount);
}

Ref<SocialPlayerProfile> OfflinePlayers::Find(int64_t id) {
    return id >= 0 && id < cCount ? _players[static_cast<size_t>(id)] : _bots.CreateProfile(id);
}

static constexpr int32_t cStep = 120; // the difference in score between adjacent places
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
    LCGRandom random(_seed + FNVHash(request.ScoreboardName)); // each board always has the same order
    std::vector<Ref<SocialPlayerProfile>> players = _players;
    // If the list contains `included`, a stranger takes that place, because `included` gets a separate row below.
    if (included)
        std::ranges::replace_if(
            players, [&](const auto& player) { return player->Qzid() == included->Qzid(); }, _stranger);
    const auto last = static_cast<int32_t>(players.size()) - 1;
    const int32_t count = request.Count < 0 ? cCount : std::min(request.Count, cCount);
    int32_t ownPlace = -1;
    ScoreboardResponse board;
    if (included) {
        ownPlace = score ? std::clamp(cCount + 1 - *score / cStep, 0, cCount) : random.Range(0, count);
        const std::string& requestedId = request.AlwaysIncludeEntryId;
        board.SpecificEntry =
            RowOf(*included, requestedId.empty() ? std::to_string(included->Qzid()) : requestedId, ownPlace);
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
