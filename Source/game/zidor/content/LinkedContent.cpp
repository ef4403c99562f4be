#include "game/zidor/content/LinkedContent.h"

#include "content/ProtoDescription.h"
#include "game/MetaSimulation.h"
#include "game/pass/ProtoBattlePass.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::Proto {

CONTENT(ProtoBonusRound, Category("bonus_round"))
CONTENT(ProtoFTUESequence, Category("ftue_sequence"))
CONTENT(ProtoScheduledEvent, Category("scheduled_events"), KEY(PreplacedPowerups, "preplaced_powerups").Validated(),
        KEY(BattlePass, "infinite_bar").Validated())

} // namespace Brackwen::Sim::Proto
