#pragma once
// An event for quests that count the player's actions by name, such as "claim_daily_reward" or "show_lp_store".
#include "content/Names.h"
#include "runtime/types/Describe.h"

namespace Brackwen::Sim::Proto {

struct GenericQuestUpdate {
    std::string CommandId;
    static void Describe(DescriptionOf<GenericQuestUpdate>& type);
};

} // namespace Brackwen::Sim::Proto
