#include "session/offline/OfflinePlayers.h"

#include <algorithm>

namespace Brackwen::Client {

OfflinePlayers::OfflinePlayers(const Ref<IProtoResolver>& content, const IClock& clock)
    : _bots(content, clock), _random(clock.UtcNow().Ticks()) {
    for (int32_t id = 0; id < cCount; ++id) _circle.push_back(_bots.Meet(id));
}

Ref<SocialPlayerProfile> OfflinePlayers::Find(int64_t id) {
    return id >= 0 && id < cCount ? _circle[static_cast<size_t>(id)] : _bots.Meet(id);
}

static ScoreboardEntry RowOf(const SocialPlayerProfile& player, std::string id, int32_t place) {
    return {.Id = std::move(id),
            .Rank = place + 1,
            .Score = (OfflinePlayers::cCount - place + 1) * 120,
            .Qzid = player.Qzid(),
            .Name = player.Name,
            .GroupName = player.GroupName,
            .PortraitKey = player.PortraitKey,
            .BadgeKey = player.BadgeKey,
            .FrameKey = player.FrameKey};
}

ScoreboardResponse OfflinePlayers::MakeScoreboard(const ScoreboardRequest& request,
                                                  const Ref<SocialPlayerProfile>& included) {
    std::vector<Ref<SocialPlayerProfile>> players = _circle;
    std::erase_if(players, [&](const auto& player) { return included && player->Qzid() == included->Qzid(); });
    const auto last = static_cast<int32_t>(players.size()) - 1;
    const int32_t count = request.Count < 0 ? cCount : std::min(request.Count, cCount);
    const int32_t ownPlace = included ? _random.Range(0, count) : -1;
    ScoreboardResponse board;
    if (included) board.SpecificEntry = RowOf(*included, request.AlwaysIncludeEntryId, ownPlace);
    for (int32_t place = 0, next = 0; place < count; ++place) {
        if (place == ownPlace) {
            board.Table.push_back(*board.SpecificEntry);
        } else if (next <= last) {
            std::swap(players[static_cast<size_t>(next)], players[static_cast<size_t>(_random.Range(next, last))]);
            const SocialPlayerProfile& player = *players[static_cast<size_t>(next++)];
            board.Table.push_back(RowOf(player, std::to_string(player.Qzid()), place));
        }
    }
    return board;
}

} // namespace Brackwen::Client
