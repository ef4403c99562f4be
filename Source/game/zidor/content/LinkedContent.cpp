#include "game/zidor/content/LinkedContent.h"

#include "content/ProtoDescription.h"

namespace Brackwen::Sim::Proto {

CONTENT(ProtoBotSettings, Category("bot_settings"))
CONTENT(ProtoScheduledEvent, Category("scheduled_events"))
CONTENT(ProtoBonusRound, Category("bonus_round"))
CONTENT(ProtoFTUESequence, Category("ftue_sequence"))

} // namespace Brackwen::Sim::Proto
