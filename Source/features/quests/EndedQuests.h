#pragma once
// Finished quests go with their day or week. In a round of bingo nobody can claim them, so who plays over midnight gets
// what they bring by itself.
//
//     std::vector<GeneratedLoot> loot;
//     co_await ClaimEndedQuests(services, loot);        // before the new day begins
#include "features/MetaServices.h"
#include "game/loot/GeneratedLoot.h"

namespace Brackwen::Client {

// Those whose time is over, and their slot's own rewards. What they bring is added to `loot`, which has to live until
// then.
Task<> ClaimEndedQuests(MetaServices services, std::vector<GeneratedLoot>& loot);

} // namespace Brackwen::Client
