#include "game/zidor/ParticipateZidorEvent.h"

#include "game/adventures/Adventure.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::Meta {

QZ_RECORD(ParticipateZidorEvent, AdventurePoint, ZidorRoom)

} // namespace Brackwen::Sim::Meta
