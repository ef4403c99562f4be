#pragma once
// The types of rewards. Content refers to the names of the enumerators, and players' data contains their values.
#include "content/Names.h"
#include "runtime/types/Describe.h"

namespace Brackwen::Sim {

enum class LootType : int32_t {
    None,
    Resource,
    Powerup,
    Gear, // never granted
    CharacterExperience,
    PlayerExperience,
    MetaCharacter, // never granted
    LootContainer,
    Mail,
    GlobalPowerup,
    PlayerTitleOption,
    PortraitItem,
    PrizeBox,
    BattlePassEmptyMilestone, // a milestone without a reward
};
void Describe(DescriptionOf<LootType>& type);

} // namespace Brackwen::Sim
