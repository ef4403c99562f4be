#include "slots/game/SlotServices.h"

#include "slots/bonus/boost/BetTierController.h"
#include "slots/model/WagerController.h"
#include "slots/stages/StageController.h"

namespace ZodaDerira2 {

void CreateInitialServices(SlotGame& game) {
    game.Service<StageController>();
    game.Service<WagerController>();
    game.Service<BetTierController>();
}

} // namespace ZodaDerira2
