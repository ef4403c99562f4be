#pragma once
// The other players of somebody who plays offline: a circle of fifty, whom he meets on every scoreboard.
//
//     OfflinePlayers others(content, clock);
//     others.Find(7)->Name                                  // of the circle; a stranger for any other id
//     ScoreboardResponse board = others.MakeScoreboard({.ScoreboardName = "chips", .Count = 10}, me, 1500);
#include "session/BotPlayers.h"
#include "session/IMetaServerSession.h"

namespace Brackwen::Client {

class OfflinePlayers {
public:
    static constexpr int32_t cCount = 50; // their ids are below it

    OfflinePlayers(const Ref<IProtoResolver>& content, const IClock& clock); // which outlives them

    Ref<SocialPlayerProfile> Find(int64_t id);
    // They stand at other places on each board. Who has a score stands where that belongs; whom else the request always
    // includes is anywhere among them, or right below.
    ScoreboardResponse MakeScoreboard(const ScoreboardRequest& request, const Ref<SocialPlayerProfile>& included = {},
                                      std::optional<int32_t> score = {});

private:
    BotPlayers _bots;
    const int64_t _seed;
    std::vector<Ref<SocialPlayerProfile>> _circle;
    Ref<SocialPlayerProfile> _stranger;
};

} // namespace Brackwen::Client
