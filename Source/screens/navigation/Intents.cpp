#include "screens/navigation/Intents.h"

namespace Brackwen::Client {

QZ_ENUMERATION(MetaGameSubState, Territory, Quests, Guild, Gacha)

} // namespace Brackwen::Client
