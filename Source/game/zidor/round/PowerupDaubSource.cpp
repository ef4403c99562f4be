#include "game/zidor/round/PowerupDaubSource.h"

#include "game/zidor/content/ProtoPowerup.h"

namespace Vintrel::Sim::ZidorSim {

QZ_SERIALIZED_RECORD(PowerupDaubSource, _cardIndex, _number, _powerupProto)

} // namespace Vintrel::Sim::ZidorSim
