#include "features/minigames/SlotsEngine.h"

#include "core/injection/Container.h"
#include "engine/ui/Screen.h"
#include "runtime/tasks/UnseenFailures.h"
#include "screens/ui/actions/ActionParams.h"
#include "session/commands/CommandBatch.h"
#include "slots/game/GameApi.h"
#include "slots/model/WagerController.h"
#include "slots/screens/Dialog.h"

namespace Brackwen::Client {

using ZodaDerira2::GameApi, ZodaDerira2::HandlerOf;

static constexpr float cCoverSeconds = 0.9f; // time until the cover hides the screen
// LocalPopupLayer3 stays visible, because the store opens there, above the machine.
static constexpr UILayerId cLayersToHide[] = {UILayerId::FullScreenOverlayLayer, UILayerId::LocalPopupLayer,
                                              UILayerId::NavHUDLayer, UILayerId::LocalPopupLayer2};

void SlotsEngine::Describe(DescriptionOf<SlotsEngine>& type) {
    using Self = SlotsEngine;
    type.Base<Object>();
    type.Constructor<>();
    type.Injects(&Self::_actions, &Self::_batch, &Self::_contract, &Self::_ui);
}

void SlotsEngine::StartSlots(const std::string& gameID) {
    StopSlots();
    _isRunning = _isCovered = true;
    _actions->TryTriggerAction("hide_strip_scene");
    _actions->TryTriggerAction("show_ball_loading", LoadingMessages::Loading);
    _start = _ui.Lock()->GetWorld().Routines.Start(Start(gameID), RefTo(this));
}

Routine SlotsEngine::Start(std::string gameID) {
    co_await TimeSpan::FromSeconds(cCoverSeconds);
    HideLobby();
    const Ref<UIManager> ui = _ui.Lock();
    SceneObject& object = *ui->Owner().Find("SlotMachine");
    _spareObject = object.Instantiate(nullptr);
    object.SetActive(true);
    GameApi& machine = object.Add<GameApi>();
    _machine = &machine;
    machine.Initialize();
    Listen(machine);
    _contract->Init(ui->GetWorld().Routines);
    try {
        co_await machine.StartGame(std::move(gameID), _contract);
    } catch (...) {
        ReportUnseenFailure(std::current_exception());
    }
    _batch->FlushPendingBatch(); // sends the first bet, so that the first spin doesn't have to wait for it
    if (!_isCovered) co_return;
    Uncover();
    _actions->TryTriggerAction("Close");
    ui->StackPanelManager->ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, Translated("Out of order"),
                                                     Translated("This machine can't be played right now."), true);
}

void SlotsEngine::HideLobby() {
    for (const UILayerId id : cLayersToHide)
        if (SceneObject* layer = _ui.Lock()->Owner().Find(LayerName(id))) {
            layer->SetActive(false);
            _hiddenLayers.emplace_back(layer);
        }
}

void SlotsEngine::Listen(GameApi& machine) {
    using Self = SlotsEngine;
    machine.RegisterEvent("INIT_COMPLETE", HandlerOf(this, &Self::Uncover));
    machine.RegisterEvent("CHANGE_WAGER_COMPLETE", HandlerOf(this, &Self::OnWagerChanged));
    machine.RegisterEvent("DiamondCelebrationBegin", HandlerOf(this, &Self::OnDiamondCelebration));
    machine.RegisterEvent("ClaimDiamonds", HandlerOf(_contract.Get(), &SlotsGameApiContract::HandleDiamondCelebration));
    machine.RegisterEvent("CHANGE_STATE", HandlerOf(this, &Self::OnStateChanged));
}

void SlotsEngine::Uncover() {
    if (std::exchange(_isCovered, false)) _actions->TryTriggerAction("hide_ball_loading");
}

void SlotsEngine::OnWagerChanged(const Value& bet) {
    if (!bet.Is<ZodaDerira2::BetResponse>()) return;
    const auto& chosen = bet.As<ZodaDerira2::BetResponse>();
    _contract->SetWager(chosen._betIndex, chosen._totalBet);
}
void SlotsEngine::OnDiamondCelebration() { _machine->DispatchEvent("DiamondCelebrationComplete"); }
void SlotsEngine::OnStateChanged(const Value& state) {
    if (state.Is<std::string>()) _contract->HandleChangeStateEvent(state.As<std::string>());
}

bool SlotsEngine::CloseDialog() {
    auto* const dialog = _machine ? _machine->Owner().GetBelow<ZodaDerira2::Dialog>(Among::Active) : nullptr;
    if (dialog) dialog->Close();
    return dialog;
}

void SlotsEngine::StopSlots() {
    if (!std::exchange(_isRunning, false)) return;
    const Ref<UIManager> ui = _ui.Lock();
    World& world = ui->GetWorld();
    world.Routines.Stop(_start); // otherwise, it would continue starting the machine
    if (_machine) {
        _machine->DestroyGame(); // pays out wins that are still being celebrated
        _contract->Shutdown();
        SceneObject& object = _machine->Owner();
        std::exchange(_spareObject, nullptr)->SetParent(object.Parent(), object.Index());
        world.DestroyNow(object);
        Screen::Of(*ui).StaysAwake = true; // turned off by the machine
    }
    Uncover();
    _actions->TryTriggerAction("show_strip_scene");
    for (const auto& layer : std::exchange(_hiddenLayers, {}))
        if (layer) layer->SetActive(true);
}

} // namespace Brackwen::Client
