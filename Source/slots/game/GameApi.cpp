#include "slots/game/GameApi.h"

#include "core/injection/Container.h"
#include "engine/audio/AudioEvents.h"
#include "engine/device/Preferences.h"
#include "engine/ui/Image.h"
#include "slots/game/SlotServices.h"
#include "slots/model/CurrencyClaimer.h"
#include "slots/model/GameModel.h"
#include "slots/scene/SceneObjects.h"
#include "slots/stages/GameViewController.h"
#include "slots/stages/StageController.h"

namespace ZodaDerira2 {

void GameApi::Describe(DescriptionOf<GameApi>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Injects(&GameApi::_preferences).InjectsIfThere(&GameApi::_audio);
}

void GameApi::Initialize() {
    DestroyGame();
    _game = New<SlotGame>(*this);
    _game->Stored = _preferences;
    _game->Audio = _audio;
}

void GameApi::RegisterEvent(EventName event, EventHandler handler) {
    if (!_game) Initialize();
    _game->Events->RegisterEvent(event, std::move(handler));
}

// Creates a curtain that hides the machine during startup, for hosts without a loading screen.
static Ref<SceneObject> MakeCurtain(SceneObject& parent) {
    const auto curtain = New<SceneObject>();
    curtain->Name = "Curtain";
    curtain->Place.anchorMin = {0, 0};
    curtain->Place.anchorMax = {1, 1};
    curtain->Place.size = {};
    auto& canvas = curtain->Add<Canvas>();
    canvas._overridesSorting = true;
    canvas._sortingOrder = 1; // above everything that the machine creates during startup
    curtain->Add<Image>()._color = {0, 0, 0, 1};
    SetAlpha(*curtain, 0);
    curtain->SetParent(&parent);
    return curtain;
}

Routine GameApi::StartGame(std::string gameName, Ref<IGameApiContract> contract) {
    _game->Name = std::move(gameName);
    _game->Host = std::move(contract);
    _game->BILogger = _game->Host->ZodaDerira2BILogger();
    if (!_game->BILogger) _game->BILogger = New<DefaultZodaDerira2BILogger>();
    // The caller's routine may outlive the machine. The machine therefore starts in a routine of its own that ends with
    // the machine.
    RoutineHost& routines = GetWorld().Routines;
    const RoutineId loading =
        StartRoutine(_game->Host->EnableTransitionFlow() ? LoadBehindCurtain(_game) : Load(_game));
    while (routines.IsRunning(loading)) co_await NextFrame();
}

Routine GameApi::LoadBehindCurtain(Ref<SlotGame> game) {
    const Ref<SceneObject> curtain = MakeCurtain(Owner());
    _curtain = curtain.Get();
    co_await Fade(*curtain, 0.2f, 0, 1);
    co_await Load(game);
    co_await Fade(*curtain, 1, 1, 0);
    GetWorld().Destroy(*curtain);
}

// Startup fails if INIT_COMPLETE isn't sent within cMaxSeconds, or within cMaxIdleSeconds after the last sequence,
// because routines of the sequence may still send it. Time spent loading doesn't count. Each frame counts as at most a
// tenth of a second, because the program may have been suspended.
static constexpr float cMaxSeconds = 60, cMaxIdleSeconds = 5;

Routine GameApi::Load(Ref<SlotGame> game) {
    CreateInitialServices(*game);
    QzLogger::LogNormal("Slots", "Context Created");
    QzLogger::LogNormal("Slots", "GAME CONTROLLER : INITIALIZE [{0}]", game->Name);
    Ref<SceneObject> model;
    co_await game->GetAsset("_common/zodaderira2", "Prefabs/GameRoot", model);
    if (!model) co_return QzLogger::LogError("Slots", "Failed to Load GameRoot: {0}", game->Name);
    const Ref<SceneObject> root = model->Instantiate(&Owner());
    _root = root.Get();
    InitializeArt(*root);
    auto* view = root->GetBelow<GameViewController>();
    if (!view) view = &root->Add<GameViewController>();

    const RoutineId loading = StartRoutine(LoadModel(*game));
    const Handle<GameViewController> opened = view;
    view->Open();
    float seconds = 0, idle = 0;
    while (opened && !opened->IsInitialized()) {
        const bool isLoading = GetWorld().Routines.IsRunning(loading);
        if (!isLoading && !game->Service<StageController>().IsModelReady())
            co_return QzLogger::LogError("Slots", "{0} can't be loaded.", game->Name);
        const float frame = isLoading || opened->IsLoading() ? 0 : std::min(GetWorld().FrameSeconds(), 0.1f);
        seconds += frame;
        idle = opened->IsInSequence() ? 0 : idle + frame;
        if (seconds > cMaxSeconds || idle > cMaxIdleSeconds)
            co_return QzLogger::LogError("Slots",
                                         "{0} can't start: nothing has sent INIT_COMPLETE. Its last state is {1}.",
                                         game->Name, game->CurrentState);
        co_await NextFrame();
    }
    if (opened) game->CurrencyWon.Add({this, &GameApi::OnCurrencyWon});
}

void GameApi::DestroyGame() {
    if (!_game) return;
    _game->Service<CurrencyClaimer>().ClaimAll();
    _game->CurrencyWon.Clear();
    if (auto* view = _root ? _root->GetBelow<GameViewController>() : nullptr) view->Close();
    GetWorld().Routines.StopAll(WeakTo<Object>(this)); // these routines use the game without keeping it alive
    for (const auto& part : {_root, _curtain})
        if (part) GetWorld().DestroyNow(*part);
}

} // namespace ZodaDerira2
