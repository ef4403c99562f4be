#pragma once
// The other players in offline play. The same fifty players appear on every scoreboard.
//
//     OfflinePlayers others(content, clock);
//     others.Find(7)->Name                                  // one of the fifty; any other id returns a stranger
//     ScoreboardResponse board = others.MakeScoreboard({.ScoreboardName = "chips", .Count = 10}, me, 1500);
#include "session/BotPlayers.h"
#include "session/IMetaServerSession.h"

namespace Brackwen::Client {

class OfflinePlayers {
public:
    static constexpr int32_t cCount = 50; // the players' ids are 0 to 49

    OfflinePlayers(const Ref<IProtoResolver>& content, const IClock& clock); // `clock` must outlive this object

    Ref<SocialPlayerProfile> Find(int64_t id);
    // Each board ranks the fifty players differently. The `included` player is ranked by `score`. Without a score, the
    // rank is random: within the requested rows, or directly below them.
    ScoreboardResponse MakeScoreboard(const ScoreboardRequest& request, const Ref<SocialPlayerProfile>& included = {},
                                      std::optional<int32_t> score = {});

private:
    BotPlayers _bots;
    const int64_t _seed;
    std::vector<Ref<SocialPlayerProfile>> _players;
    Ref<SocialPlayerProfile> _stranger;
};

} // namespace Brackwen::Client
