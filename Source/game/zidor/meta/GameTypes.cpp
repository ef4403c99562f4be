#include "game/MetaTypes.h"

#include "game/MetaSimulation.h"
#include "game/commands/SimCommandHandlers.h"
#include "game/zidor/meta/AwardLoot.h"
#include "game/zidor/meta/AwardLootScriptedGame.h"
#include "game/zidor/meta/GameChoices.h"
#include "game/zidor/meta/StartGame.h"

namespace Brackwen::Sim {

void RegisterMetaGameTypes() {
    SimCommandHandlers::Register(
        {&TypeOf<AwardLootCmd>(), &TypeOf<AwardLootScriptedGameCmd>(), &TypeOf<DEBUG_MidGameStateCmd>(),
         &TypeOf<EndZidorGameCmd>(), &TypeOf<FourCardsNoDaubHintCmd>(), &TypeOf<GiveOutOfChipsConsolationCmd>(),
         &TypeOf<MarkScriptedGameInProgressCmd>(), &TypeOf<NotEnoughResourceForPreviousBetCmd>(),
         &TypeOf<NotEnoughResourcesCmd>(), &TypeOf<PlayerSelectedZidorCardsCmd>(), &TypeOf<RoomSelectedCmd>(),
         &TypeOf<SetPreviousBetLevelCmd>(), &TypeOf<StartGameSessionCmd>(), &TypeOf<StartZidorGameCmd>()});
}

} // namespace Brackwen::Sim
