#pragma once
// Claims finished quests before they disappear with their day or week. Players can't claim quests during a round of
// bingo, and may play past midnight.
//
//     std::vector<GeneratedLoot> loot;
//     co_await ClaimEndedQuests(services, loot);        // before the new day begins
#include "features/MetaServices.h"
#include "game/loot/GeneratedLoot.h"

namespace Brackwen::Client {

// Claims the quests whose time is over, and their slots' own rewards. The rewards are added to `loot`, which must exist
// until the task has ended.
Task<> ClaimEndedQuests(MetaServices services, std::vector<GeneratedLoot>& loot);

} // namespace Brackwen::Client
