#include "game/loot/Gacha.h"

#include "content/ProtoDescription.h"

namespace Brackwen::Sim::Proto {

CONTENT(ProtoGacha, Category("gacha"))

} // namespace Brackwen::Sim::Proto
