#include "slots/game/GameApi.h"

#include "core/injection/Container.h"
#include "slots/game/SlotServices.h"
#include "slots/model/CurrencyClaimer.h"
#include "slots/model/GameModel.h"
#include "slots/stages/GameViewController.h"
#include "slots/stages/StageController.h"

namespace ZodaDerira2 {

void GameApi::Describe(DescriptionOf<GameApi>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Injects(&GameApi::_preferences);
}

void GameApi::Initialize() {
    DestroyGame();
    _game = New<SlotGame>(*this);
    _game->Stored = _preferences;
}

Routine GameApi::StartGame(std::string gameName, Ref<IGameApiContract> contract) {
    _game->Name = std::move(gameName);
    _game->Host = std::move(contract);
    _game->BILogger = _game->Host->ZodaDerira2BILogger();
    if (!_game->BILogger) _game->BILogger = New<DefaultZodaDerira2BILogger>();
    // Whoever waits for the start may go on after the machine's end, so the start itself belongs to the machine.
    RoutineHost& routines = GetWorld().Routines;
    const RoutineId loading = StartRoutine(Load(_game));
    while (routines.IsRunning(loading)) co_await NextFrame();
}

Routine GameApi::Load(Ref<SlotGame> game) {
    BeginServices(*game);
    Ref<SceneObject> model;
    co_await game->GetAsset("_common/zodaderira2", "Prefabs/GameRoot", model);
    if (!model) co_return QzLogger::LogError("Slots", "Failed to Load GameRoot: {0}", game->Name);
    const Ref<SceneObject> root = model->Instantiate(&Owner());
    _root = root.Get();
    BeginArt(*root);
    auto* view = root->GetBelow<GameViewController>();
    if (!view) view = &root->Add<GameViewController>();

    const RoutineId loading = StartRoutine(LoadModel(*game));
    const Handle<GameViewController> opened = view;
    view->Open();
    while (opened && !opened->IsInitialized()) {
        if (!GetWorld().Routines.IsRunning(loading) && !game->Service<StageController>().IsModelReady())
            co_return QzLogger::LogError("Slots", "{0} can't be loaded.", game->Name);
        co_await NextFrame();
    }
    if (opened) game->CurrencyWon.Add({this, &GameApi::OnCurrencyWon});
}

void GameApi::DestroyGame() {
    if (!_game) return;
    _game->Service<CurrencyClaimer>().ClaimAll();
    _game->CurrencyWon.Clear();
    if (auto* view = _root ? _root->GetBelow<GameViewController>() : nullptr) view->Close();
    GetWorld().Routines.StopAll(WeakTo<Object>(this)); // they hold the game without owning it
    if (_root) GetWorld().DestroyNow(*_root);
}

} // namespace ZodaDerira2
