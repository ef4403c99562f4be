#include "client/features/minigames/MinigameTypes.h"

#include "client/features/minigames/DiceMinigame.h"
#include "client/features/minigames/MinigameDialogs.h"
#include "client/features/minigames/SlotsGameApiContract.h"
#include "core/injection/Container.h"
#include "runtime/types/Types.h"

namespace Brackwen::Client {

void RegisterMinigameTypes() {
    Types::Register({&TypeOf<MinigameSelectDialog>(), &TypeOf<SlotsMinigameDialog>(), &TypeOf<BasicMinigameDialog>(),
                     &TypeOf<DiceMinigame>()});
}

void InstallMinigames(Container& container) { container.AddSingle<SlotsGameApiContract>(); }

} // namespace Brackwen::Client
