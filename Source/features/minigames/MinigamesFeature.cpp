#include "features/minigames/DiceMinigame.h"
#include "features/minigames/MinigameDialogs.h"
#include "features/minigames/SlotsEngine.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature MinigamesFeature() {
    return {.Components = {&TypeOf<MinigameSelectDialog>(), &TypeOf<SlotsMinigameDialog>(),
                           &TypeOf<BasicMinigameDialog>(), &TypeOf<DiceMinigame>()},
            .Install = [](Container& services) {
                services.AddSingle<SlotsGameApiContract>();
                services.AddSingle<SlotsEngine, ISlotsEngine>();
            }};
}

} // namespace Brackwen::Client
