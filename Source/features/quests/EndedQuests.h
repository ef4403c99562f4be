#pragma once
// Claims completed quests of a past day or week before they are removed. Otherwise, players who play past midnight
// could lose the rewards, because quests can't be claimed during a round of bingo.
//
//     std::vector<GeneratedLoot> loot;
//     co_await ClaimEndedQuests(services, loot);        // before the new day starts
#include "features/MetaServices.h"
#include "game/loot/GeneratedLoot.h"

namespace Brackwen::Client {

// Claims completed quests whose time has expired, and the progress rewards of their slots. The rewards are appended to
// `loot`, so `loot` must outlive the task.
Task<> ClaimEndedQuests(MetaServices services, std::vector<GeneratedLoot>& loot);

} // namespace Brackwen::Client
