#include "game/quests/GenericQuestUpdate.h"

namespace Brackwen::Sim::Proto {

QZ_RECORD(GenericQuestUpdate, CommandId)

} // namespace Brackwen::Sim::Proto
