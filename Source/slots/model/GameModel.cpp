#include "slots/model/GameModel.h"

#include "slots/config/ConfigDocuments.h"
#include "slots/config/StageCompletion.h"
#include "slots/network/NetworkController.h"
#include "slots/scripts/LuaGameScriptsManager.h"

namespace ZodaDerira2 {

Routine LoadModel(SlotGame& game) {
    co_await LoadConfiguration(game);
    if (game.Configuration.Stages.Count() == 0) co_return;
    CompleteStages(game.Configuration);
    game.Models.Configure(game.Configuration.Models);
    game.Events->DispatchEvent(CoreEvents::GAME_CONFIG_LOADED, game.Configuration);
    co_await game.Service<LuaGameScriptsManager>().LoadShared();
    game.Events->DispatchEvent(CoreEvents::GAME_CONFIG_HANDLED_COMPLETE, game.Configuration);

    if (game.Configuration.GameData.ShouldCallState) {
        co_await game.Service<NetworkController>().ProcessRequest("MetaDataNetworkStrategy", "GetMetaData");
        if (game.HasRequestFailed) co_return;
    }
    game.Events->DispatchEvent(CoreEvents::MODEL_READY);
}

} // namespace ZodaDerira2
