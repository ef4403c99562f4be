#include "game/zidor/content/LinkedContent.h"

#include "content/ProtoDescription.h"
#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Proto {

CONTENT(ProtoBonusRound, Category("bonus_round"), KEY(AddPercentBetChip, "add_percent_bet_chip"), KEY(Loot, "loot"))

} // namespace Brackwen::Sim::Proto
