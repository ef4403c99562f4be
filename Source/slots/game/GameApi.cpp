#include "slots/game/GameApi.h"

#include "core/injection/Container.h"
#include "slots/game/SlotServices.h"
#include "slots/model/CurrencyClaimer.h"
#include "slots/model/GameModel.h"
#include "slots/stages/GameViewController.h"

namespace ZodaDerira2 {

void GameApi::Describe(DescriptionOf<GameApi>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Injects(&GameApi::_preferences);
}

void GameApi::Initialize() {
    _game = New<SlotGame>(*this);
    _game->Stored = _preferences;
}

Routine GameApi::StartGame(std::string gameName, Ref<IGameApiContract> contract) {
    const Ref<SlotGame> game = _game;
    game->Name = std::move(gameName);
    game->Host = std::move(contract);
    BeginServices(*game);

    Ref<SceneObject> model;
    co_await game->GetAsset("_common/zodaderira2", "Prefabs/GameRoot", model);
    if (!model) co_return QzLogger::LogError("Slots", "Failed to Load GameRoot: {0}", game->Name);
    const Ref<SceneObject> root = model->Instantiate(&Owner());
    _root = root.Get();
    auto* view = root->GetBelow<GameViewController>();
    if (!view) view = &root->Add<GameViewController>();

    StartRoutine(LoadModel(*game));
    view->Open();
    const Handle<GameViewController> opened = view;
    while (opened && !opened->IsInitialized()) co_await NextFrame();
    if (opened) game->CurrencyWon.Add({this, &GameApi::OnCurrencyWon});
}

void GameApi::DestroyGame() {
    if (!_game) return;
    _game->Service<CurrencyClaimer>().ClaimAll();
    _game->CurrencyWon.Clear();
    if (!_root) return;
    if (auto* view = _root->GetBelow<GameViewController>()) view->Close();
    GetWorld().DestroyNow(*_root);
}

} // namespace ZodaDerira2
