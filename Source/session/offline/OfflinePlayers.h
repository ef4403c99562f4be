#pragma once
// The other players in offline play: a circle of fifty, who are on every scoreboard.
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

    OfflinePlayers(const Ref<IProtoResolver>& content, const IClock& clock); // the clock must outlive this

    Ref<SocialPlayerProfile> Find(int64_t id);
    // The others have different ranks on each board. An `included` player with a score gets the rank that belongs to
    // it, and one without a score gets any rank among the others, or the one right below.
    ScoreboardResponse MakeScoreboard(const ScoreboardRequest& request, const Ref<SocialPlayerProfile>& included = {},
                                      std::optional<int32_t> score = {});

private:
    BotPlayers _bots;
    const int64_t _seed;
    std::vector<Ref<SocialPlayerProfile>> _circle;
    Ref<SocialPlayerProfile> _stranger;
};

} // namespace Brackwen::Client
