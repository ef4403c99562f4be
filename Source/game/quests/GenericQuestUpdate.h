#pragma once
// Something that the player did and that quests may ask for by name: "claim_daily_reward", "show_lp_store".
#include "content/Names.h"
#include "runtime/types/Describe.h"

namespace Brackwen::Sim::Proto {

struct GenericQuestUpdate {
    std::string CommandId;
    static void Describe(DescriptionOf<GenericQuestUpdate>& type);
};

} // namespace Brackwen::Sim::Proto
