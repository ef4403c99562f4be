#include "features/minigames/MinigameDialogs.h"

#include "core/events/Publish.h"
#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "features/minigames/MinigameSelectDataProvider.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/store/EconEQMetaData.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

static constexpr float cFadeSeconds = 0.4f, cCountSeconds = 1.35f;

void MinigameSelectDialog::Describe(DescriptionOf<MinigameSelectDialog>& type) {
    using Self = MinigameSelectDialog;
    type.Base<BrackwenStackedPanel>();
    type.Constructor<>();
    type.Injects(&Self::_metaSimProvider, &Self::_protoResolver);
}

void MinigameSelectDialog::Show() {
    _actions.On(_uiActionReg, "Close", this, &MinigameSelectDialog::OnClose);
    if (_audio) _audio->SetMusic("music_slots_lobby");
    _uiActionReg->TryTriggerAction("hide_territory_ui");
    _uiActionReg->TryTriggerAction("minigame_scene_ready");
    BrackwenStackedPanel::Show();
}

// Called no matter how the player leaves the dialog, even if a notice takes them to the quests.
void MinigameSelectDialog::Hide() {
    _actions.UnsubscribeAll();
    if (_audio) _audio->SetMusic("music_lobby");
    BrackwenStackedPanel::Hide();
    for (const char* action : {"minigame_select_closed", "show_territory_ui", "minigame_scene_closed"})
        _uiActionReg->TryTriggerAction(action);
}

void MinigameSelectDialog::OnClose() {
    const auto options = GetDataProvider<MinigameSelectDataProvider>();
    if (options && options->IsMinigameOpen()) {
        const auto misc = _protoResolver->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
        const auto& tutorialCondition = misc->ShowSlotsSelectExitFTUE;
        if (tutorialCondition && tutorialCondition->Evaluate(New<MetaSimContext>(_metaSimProvider->Sim())))
            PublishGlobal(Sim::ClientEventDomains::Presentation(), EnteredSlotsSelectFromSlotsEvent{});
        else
            _uiActionReg->TryTriggerAction("highlight_back_button");
        return;
    }
    CloseWithoutAction();
}

void SlotsMinigameDialog::Describe(DescriptionOf<SlotsMinigameDialog>& type) {
    type.Base<BrackwenStackedPanel>();
    type.Constructor<>();
    type.Injects(&SlotsMinigameDialog::_metaSimProvider);
    type.InjectsIfThere(&SlotsMinigameDialog::_engine);
}

void SlotsMinigameDialog::Show() {
    const auto slots = GetDataProvider<SlotsMinigameDataProvider>();
    if (slots && slots->Minigame()) {
        const ProtoSlotsGame& machine = *slots->Minigame()->SlotsGameData.Proto();
        // The HUD always shows chips and diamonds. If the machine takes vouchers, the HUD has to show them, too.
        if (machine.ResourceIn.ProtoID() == HardCodedProtoIDs::Resources::Vouchers)
            ResourcesOnMetaHud = {HUDResourcesOperation::OperationType::Set, {"resources.voucher"}};
        if (_engine) _engine->StartSlots(machine.GameId());
        // The machine only loads its bets and jackpots when it starts. If a patch changes them, the player has to
        // reopen the machine.
        const auto bets = [sim = _metaSimProvider->Sim(), game = slots->Minigame()->SlotsGameData] {
            return std::tuple(game->BaseBetAmount, game->GlobalMultiplier, game->PayoutMultipliers, game->JackpotValues,
                              sim->EconEQMetaData()->SlotPayoutMultipliers());
        };
        _subscriber.SubscribeGlobal(_metaSimProvider->Sim()->EventDispatcher(),
                                    [this, bets, shown = bets()](const DCC::Shared::DCCUpdateLocalEvent&) {
                                        if (bets() != shown) CloseWithoutAction();
                                    });
    }
    _actions.On(_uiActionReg, "Close", this, [](SlotsMinigameDialog& self) {
        if (!self._engine || !self._engine->CloseDialog()) self.CloseWithoutAction();
    });
    // Closes the machine if a notification opens the mailbox. Otherwise, the mailbox would be hidden behind the
    // machine.
    _actions.On(_uiActionReg, "show_mailbox", this, [](SlotsMinigameDialog& self) { self.CloseWithoutAction(); });
    _uiActionReg->TryTriggerAction("toggle_back_button_text", true);
    BrackwenStackedPanel::Show();
}

void SlotsMinigameDialog::Hide() {
    if (_engine) _engine->StopSlots();
    _uiActionReg->TryTriggerAction("exit_minigame");
    _uiActionReg->TryTriggerAction("toggle_back_button_text", false);
    // Updates the HUD's counters to the actual amounts.
    for (const char* counter : {"increment_HUD_diamonds", "increment_HUD_chips", "increment_HUD_vouchers"})
        _uiActionReg->TryTriggerAction(counter, IncrementHUDParam{.TweenTime = cCountSeconds});
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
    BrackwenStackedPanel::Hide();
}

void BasicMinigameDialog::Describe(DescriptionOf<BasicMinigameDialog>& type) {
    type.Base<BrackwenStackedPanel>();
    type.Constructor<>();
    type.Field("_loadScene", &BasicMinigameDialog::_loadScene);
    type.Field("_screenFadeGroup", &BasicMinigameDialog::_screenFadeGroup);
    type.Injects(&BasicMinigameDialog::_sceneProvider);
}

void BasicMinigameDialog::Show() {
    ++_showCount;
    _actions.On(_uiActionReg, this,
                {{"Close", &BrackwenStackedPanel::CloseWithoutAction},
                 {"minigame_play_animation", &BasicMinigameDialog::OnPlayAnimation}});
    if (_loadScene.empty()) {
        _uiActionReg->TryTriggerAction("minigame_scene_ready");
    } else if (_screenFadeGroup) {
        _screenFadeGroup->Owner().SetActive(true);
        _screenFadeGroup->Alpha = 0;
        Fade(1, [this] { LoadScene(); });
    } else {
        LoadScene();
    }
    BrackwenStackedPanel::Show();
}

void BasicMinigameDialog::Hide() {
    ++_showCount;
    if (_screenFadeGroup) {
        GetWorld().Animations.Stop(*_screenFadeGroup);
        _screenFadeGroup->Owner().SetActive(false);
    }
    if (const auto scene = std::exchange(_scene, nullptr)) _sceneProvider->ReleaseScene(scene);
    _minigame = {};
    _actions.UnsubscribeAll();
    _uiActionReg->TryTriggerAction("minigame_scene_closed");
    BrackwenStackedPanel::Hide();
}

void BasicMinigameDialog::Fade(float alpha, std::function<void()> done) {
    Tween fade = Toward(*_screenFadeGroup, &Engine::CanvasGroup::Alpha, alpha, cFadeSeconds);
    fade.done = std::move(done);
    GetWorld().Animations.Start(std::move(fade));
}

void BasicMinigameDialog::LoadScene() { DeferredClient::ForgetTask(FetchScene()); }

Task<> BasicMinigameDialog::FetchScene() {
    const int32_t showCount = _showCount;
    const Ref<SceneBase> scene = co_await _sceneProvider->FetchSceneAsync(_loadScene);
    if (showCount != _showCount) { // the player has left in the meantime
        if (scene) _sceneProvider->ReleaseScene(scene);
        co_return;
    }
    _scene = scene;
    if (scene && scene->Root) {
        _minigame = scene->Root->GetBelow<MinigameBase>();
        _uiActionReg->TryTriggerAction("minigame_scene_ready");
    } else {
        QzLogger::LogWarning("BasicMinigameDialog", "Failed to load scene '{0}'", _loadScene);
    }
    if (_screenFadeGroup) Fade(0, [this] { _screenFadeGroup->Owner().SetActive(false); });
}

void BasicMinigameDialog::OnPlayAnimation(const MinigameResultsParam& results) {
    if (_minigame) _minigame->PlayAnimation(results.Results);
}

} // namespace Brackwen::Client
