#include "slots/game/SlotServices.h"

#include "slots/stages/StageController.h"

namespace ZodaDerira2 {

void BeginServices(SlotGame& game) { game.Service<StageController>(); }

} // namespace ZodaDerira2
