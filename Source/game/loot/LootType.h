#pragma once
// The kinds of rewards. Content uses their names, and players' data stores their numbers.
#include "content/Names.h"
#include "runtime/types/Describe.h"

namespace Brackwen::Sim {

enum class LootType : int32_t {
    None,
    Resource,
    Powerup,
    Gear, // never given
    CharacterExperience,
    PlayerExperience,
    MetaCharacter, // never given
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
