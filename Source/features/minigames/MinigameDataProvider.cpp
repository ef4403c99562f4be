#include "features/minigames/MinigameDataProvider.h"

#include "core/injection/Container.h"
#include "features/rewards/SimpleRewardsDataProvider.h"
#include "game/zidor/minigames/SlotsCommands.h"
#include "game/zidor/minigames/SlotsManager.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

Ref<IMinigameCostContext> MinigameCostContext(const Ref<MetaSimulation>& sim, const Ref<ProtoMinigame>& minigame,
                                              int32_t bet) {
    return New<PlaySlotsMinigameCmdContext>(sim, minigame, bet);
}

void MinigameDataProvider::Describe(DescriptionOf<MinigameDataProvider>& type) {
    using Self = MinigameDataProvider;
    type.Base<BrackwenDataProviderBase>();
    QZ_EACH(QZ_RECORD_FIELD, FriendlyName, Description, Background, CostToPlay, CanAfford)
    type.Injects(&Self::_actionRegistry, &Self::_metaSimProvider, &Self::_protoResolver);
}

void MinigameDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto opened = intent.As<MinigameIntent>();
    if (!opened) return;
    _minigame = opened->Proto.Proto();
    FriendlyName->Set(Translated(_minigame->FriendlyName));
    Description->Set(Translated(_minigame->Description));
    Background->Set(_minigame->Background);
    CostToPlay =
        New<MinigameCostModel>(_minigame->CostPerPlay, MinigameCostContext(opened->MetaSim, _minigame), _protoResolver);
    AddModelData();
    UpdateCanAfford();
}

void MinigameDataProvider::UpdateCanAfford() {
    CanAfford->Set(_minigame->CostPerPlay->CanPay(MinigameCostContext(_metaSimProvider->Sim(), _minigame, Bet())));
}

void SlotsMinigameDataProvider::Describe(DescriptionOf<SlotsMinigameDataProvider>& type) {
    using Self = SlotsMinigameDataProvider;
    type.Base<MinigameDataProvider>();
    type.Constructor<>();
    type.Field("BetLevel", &Self::BetLevel);
    type.Injects(&Self::_commandDispatcher, &Self::_audio, &Self::_ui);
}

void SlotsMinigameDataProvider::Initialize(const Ref<IIntent>& intent) {
    MinigameDataProvider::Initialize(intent);
    if (!Minigame()) return;
    Intent = intent.As<MinigameIntent>();
    if (!Intent->MetaSim->SlotsManager()->IsSlotMachineRunning(Minigame())) {
        _start = _commandDispatcher->CheckAndDispatchAsync(New<StartSlotMachineCmd>(Minigame()));
        DeferredClient::ForgetTask(_start);
    }
    _audio->StopMusic();
}

void SlotsMinigameDataProvider::OnAdd() {
    MinigameDataProvider::OnAdd();
    _actions.On(_actionRegistry, this,
                {{"play_slots", &SlotsMinigameDataProvider::OnSpin},
                 {"exit_minigame", [](SlotsMinigameDataProvider& self) { self._hasPlayerLeft = true; }},
                 {"slots_bet_level_changed", &SlotsMinigameDataProvider::SetBetLevel}});
}

void SlotsMinigameDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    MinigameDataProvider::OnRemove();
}

void SlotsMinigameDataProvider::SetBetLevel(int32_t betLevel) {
    BetLevel->Set(betLevel);
    DeferredClient::ForgetTask(
        _commandDispatcher->DispatchAsync(New<SetSlotsBetLevelCmd>(Minigame(), BetLevel->Value())));
}

void SlotsMinigameDataProvider::OnSpin() { DeferredClient::ForgetTask(Spin()); }

// Triggers "minigame_play_animation" even if the spin wasn't possible, because the reels wait for it.
Task<> SlotsMinigameDataProvider::Spin() {
    _loot.clear();
    _hasSpun = false;
    _spinSubscriber.SubscribeGlobal(_metaSimProvider->Sim()->EventDispatcher(),
                                    {this, &SlotsMinigameDataProvider::OnLoot});
    std::exception_ptr failure;
    try {
        _hasSpun =
            co_await _commandDispatcher->CheckAndDispatchAsync(New<PlaySlotsMinigameCmd>(Minigame()), _ui.Lock());
    } catch (...) {
        failure = std::current_exception();
    }
    _spinSubscriber.UnsubscribeAll();
    _actionRegistry->TryTriggerAction("update_pips");
    _actionRegistry->TryTriggerAction("increment_HUD_vouchers", IncrementHUDParam{});
    if (OwningService() && !_hasPlayerLeft) {
        UpdateCanAfford();
        _actionRegistry->TryTriggerAction("minigame_play_animation", _loot.empty() ? Value() : Value(_loot));
    } else { // the player has left; the next machine would mistake the action for the result of its own spin
        for (const char* counter : {"increment_HUD_diamonds", "increment_HUD_chips"})
            _actionRegistry->TryTriggerAction(counter, IncrementHUDParam{});
    }
    if (failure) std::rethrow_exception(failure);
}

void BasicMinigameDataProvider::Describe(DescriptionOf<BasicMinigameDataProvider>& type) {
    type.Base<MinigameDataProvider>();
    type.Constructor<>();
    type.Field("SceneReady", &BasicMinigameDataProvider::SceneReady);
    type.Injects(&BasicMinigameDataProvider::_container);
}

void BasicMinigameDataProvider::OnAdd() {
    MinigameDataProvider::OnAdd();
    _actions.On(_actionRegistry, this,
                {{"minigame_animation_finished", &BasicMinigameDataProvider::OnAnimationFinished},
                 {"minigame_scene_ready", &BasicMinigameDataProvider::OnReady},
                 {"minigame_scene_closed", &BasicMinigameDataProvider::OnSceneClosed},
                 {"simple_rewards_close", &BasicMinigameDataProvider::OnReady}});
}

void BasicMinigameDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    MinigameDataProvider::OnRemove();
}

void BasicMinigameDataProvider::PostMinigame(std::vector<GeneratedLoot> loot) {
    _loot = std::move(loot);
    SceneReady->Set(false);
    _actionRegistry->TryTriggerAction("update_pips");
    UpdateCanAfford();
    const FixedPointNumber first(_random.Range(1, 6)), second(_random.Range(1, 6));
    _actionRegistry->TryTriggerAction("minigame_play_animation", MinigameResultsParam{{first, second}});
}

void BasicMinigameDataProvider::OnAnimationFinished() {
    if (_loot.empty()) {
        SceneReady->Set(true);
        return;
    }
    ShowRewards(MetaServices(*_container.Lock()), std::exchange(_loot, {}), UILayerId::CelebrationLayer);
}

} // namespace Brackwen::Client
