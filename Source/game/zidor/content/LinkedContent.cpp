#include "game/zidor/content/LinkedContent.h"

#include "content/ProtoDescription.h"
#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoBonusRound, Category("bonus_round"), QZ_KEY(AddPercentBetChip, "add_percent_bet_chip"),
           QZ_KEY(Loot, "loot").Validated())

} // namespace Brackwen::Sim::Proto
