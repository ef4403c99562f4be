#pragma once
// Finished quests disappear with their day or week. They can't be claimed in a round of bingo, so players who play over
// midnight get the rewards automatically.
//
//     std::vector<GeneratedLoot> loot;
//     co_await ClaimEndedQuests(services, loot);        // before the new day begins
#include "features/MetaServices.h"
#include "game/loot/GeneratedLoot.h"

namespace Brackwen::Client {

// Claims the quests whose time is over, and their slots' own rewards. The rewards are added to `loot`, which must live
// until then.
Task<> ClaimEndedQuests(MetaServices services, std::vector<GeneratedLoot>& loot);

} // namespace Brackwen::Client
