#pragma once
// The other players in offline play: the same fifty fill all scoreboards.
//
//     OfflinePlayers others(content, clock);
//     others.Find(7)->Name                                  // one of the fifty; a stranger for any other id
//     ScoreboardResponse board = others.MakeScoreboard({.ScoreboardName = "chips", .Count = 10}, me, 1500);
#include "session/BotPlayers.h"
#include "session/IMetaServerSession.h"

namespace Brackwen::Client {

class OfflinePlayers {
public:
    static constexpr int32_t cCount = 50; // their ids are 0 to 49

    OfflinePlayers(const Ref<IProtoResolver>& content, const IClock& clock); // the clock must outlive this

    Ref<SocialPlayerProfile> Find(int64_t id);
    // Each board ranks the others differently. An `included` player is ranked by `score`. Without a score, the rank is
    // random, and at worst right below the requested rows.
    ScoreboardResponse MakeScoreboard(const ScoreboardRequest& request, const Ref<SocialPlayerProfile>& included = {},
                                      std::optional<int32_t> score = {});

private:
    BotPlayers _bots;
    const int64_t _seed;
    std::vector<Ref<SocialPlayerProfile>> _circle;
    Ref<SocialPlayerProfile> _stranger;
};

} // namespace Brackwen::Client
