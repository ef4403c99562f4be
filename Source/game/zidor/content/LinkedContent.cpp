#include "game/zidor/content/LinkedContent.h"

#include "content/ProtoDescription.h"
#include "game/MetaSimulation.h"
#include "game/pass/ProtoBattlePass.h"
#include "game/quests/ProtoQuestSlot.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::Proto {

CONTENT(ProtoScheduledEvent, Category("scheduled_events"), KEY(PreplacedPowerups, "preplaced_powerups").Validated(),
        KEY(BattlePass, "infinite_bar").Validated(), KEY(Quests, "quests").Resolved())
CONTENT(ProtoBonusRound, Category("bonus_round"), KEY(AddPercentBetChip, "add_percent_bet_chip"), KEY(Loot, "loot"))

} // namespace Brackwen::Sim::Proto
