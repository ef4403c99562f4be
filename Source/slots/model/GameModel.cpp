#include "slots/model/GameModel.h"

#include "slots/config/ConfigDocuments.h"
#include "slots/config/StageCompletion.h"

namespace ZodaDerira2 {

// The reply fills the models. An answer that isn't one is a failure, too.
static Routine RequestState(SlotGame& game, bool& hasAnswer) {
    const auto reply = std::make_shared<std::optional<std::string>>();
    co_await game.Host->PerformRequest(
        {.BasePath = game.Configuration.GameData.EndpointKey + "/state", .Method = RequestData::HttpMethod::Get},
        [reply](const std::string& text) { *reply = text; }, [](const std::string&) {});
    if (!*reply) co_return;
    try {
        game.Models.Receive(JsonValue::Parse(**reply).As<JsonObject>(), "state", DateTime());
        hasAnswer = true;
    } catch (const Exception& e) {
        QzLogger::LogError("Slots", "The state of {0}: {1}", game.Name, PlacedMessage(e));
    }
}

Routine LoadModel(SlotGame& game) {
    co_await LoadConfiguration(game);
    if (game.Configuration.Stages.Count() == 0) co_return;
    CompleteStages(game.Configuration);
    game.Models.Configure(game.Configuration.Models);
    game.Events->DispatchEvent(CoreEvents::GAME_CONFIG_LOADED);
    game.Events->DispatchEvent(CoreEvents::GAME_CONFIG_HANDLED_COMPLETE);

    bool hasAnswer = !game.Configuration.GameData.ShouldCallState;
    if (!hasAnswer) co_await RequestState(game, hasAnswer);
    game.HasRequestFailed = !hasAnswer;
    if (hasAnswer) game.Events->DispatchEvent(CoreEvents::MODEL_READY);
}

} // namespace ZodaDerira2
