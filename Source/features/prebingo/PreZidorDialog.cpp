#include "features/prebingo/PreZidorDialog.h"

#include "core/injection/Container.h"
#include "engine/ui/DescribeComponent.h"
#include "features/prebingo/PreZidorDataProvider.h"
#include "game/HardCodedProtoIDs.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/navigation/TemporaryDataStoreService.h"
#include "screens/navigation/TerritorySubstate.h"

namespace Brackwen::Client {

static constexpr int32_t cBetUnlockTime = 500; // milliseconds

QZ_RECORD(BetAnimations, Player, Increase, Decrease)

void PreZidorDialog::Describe(DescriptionOf<PreZidorDialog>& type) {
    using Self = PreZidorDialog;
    type.Base<PrebingoPanel>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _gift, _jackpot, _jackpotVisibility, _showJackpot, _hideJackpot, _chipExplosion, _rankUp,
            _betLevelUnlock, _cameraShakeRoot, _cameraShakeDuration, _cameraShakeAmount)
    type.Method("RankUpSequenceFinish", &Self::RankUpSequenceFinish);
    type.Method("ShowBetUnlock", &Self::ShowBetUnlock);
    type.Method("PlayIncreaseAnimation", &Self::PlayIncreaseAnimation, {"index"});
    type.Method("PlayDecreaseAnimation", &Self::PlayDecreaseAnimation, {"index"});
    type.Injects(&Self::_sequencer, &Self::_store).InjectsIfThere(&Self::_choices);
}

void BetAnimations::Play(const std::vector<Ref<Timeline>>& steps, int32_t index) const {
    if (Player && !steps.empty())
        Player->Play(steps[std::min(static_cast<size_t>(std::max(index, 0)), steps.size() - 1)]);
}

void PreZidorDialog::Listen() {
    On("show_adventure_point_rank_up", this, &PreZidorDialog::RankUpSequence);
    On("trigger_gift_box_animation", this, &PreZidorDialog::OnBetLevelChanged);
    On("set_max_bet", this, [](PreZidorDialog& self) { self.AnimateBet(true); });
}

void PreZidorDialog::Show() {
    _data = GetDataProvider<PreZidorDataProvider>();
    if (_data) {
        _data->SendShowEvent();
        _prevBetLevel = _data->BetLevel->Value();
    }
    const auto misc = _protoResolver->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    _audio->SetMusic(TerritorySubstate::FirstVisit ? misc->MusicLobbyWithIntro : misc->MusicLobby);
    PrebingoPanel::Show();
    AnimateBet(_prevBetLevel > 0);
}

void PreZidorDialog::OnShowComplete() {
    PrebingoPanel::OnShowComplete();
    if (AreActionsComplete()) return; // the player left while the dialog was opening
    if (_data) _data->MarkRoomAsSeen();
    DeferredClient::ForgetTask(CheckPreviousBet());
}

void PreZidorDialog::OnBetLevelChanged() {
    if (!_data) return;
    const int32_t before = std::exchange(_prevBetLevel, _data->BetLevel->Value());
    AnimateBet(before < _prevBetLevel);
}

void PreZidorDialog::AnimateBet(bool isHigher) {
    const int32_t bet = _data ? _data->BetLevel->Value() : 0;
    const int32_t index = isHigher ? std::max(bet - 1, 0) : bet;
    _gift.Play(isHigher ? _gift.Increase : _gift.Decrease, index);
    AnimateJackpot(isHigher, index);
    if (!_chipExplosion) return;
    _chipExplosion->SetActive(false);
    _chipExplosion->SetActive(isHigher && State() == TransitionState::revealed);
}

void PreZidorDialog::AnimateJackpot(bool isHigher, int32_t index) {
    const bool isHidden = !_data || !_data->JackpotEnabled->Value();
    if (std::exchange(_jackpotHidden, isHidden) != isHidden && _jackpotVisibility)
        _jackpotVisibility->Play(isHidden ? _hideJackpot : _showJackpot);
    if (!isHidden) _jackpot.Play(isHigher ? _jackpot.Increase : _jackpot.Decrease, index);
}

void PreZidorDialog::RankUpSequence() {
    if (!_rankUp) return RankUpSequenceFinish(); // otherwise, _rankUp calls RankUpSequenceFinish at its end
    _rankUp->Play();
    _audio->PostEvent("Play_ui_rank_up_counter");
    _audio->PostEvent("Play_ui_rank_up_fireworks");
}

void PreZidorDialog::RankUpSequenceFinish() {
    _audio->PostEvent("Stop_ui_rank_up_counter");
    if (_data) _data->FinishRankUpSequence();
    if (!_cameraShakeRoot) return;
    GetWorld().Animations.Complete(*_cameraShakeRoot);
    GetWorld().Animations.Start(Shake(*_cameraShakeRoot, &Placement::position,
                                      Vec2{_cameraShakeAmount, _cameraShakeAmount}, _cameraShakeDuration));
}

void PreZidorDialog::ShowBetUnlock() { DeferredClient::ForgetTask(UnlockBetLevel()); }

Task<> PreZidorDialog::UnlockBetLevel() {
    if (_betLevelUnlock) _betLevelUnlock->Play();
    co_await _sequencer->ScaledDelay(cBetUnlockTime);
    if (IsDestroyed()) co_return;
    if (_betLevelUnlock) {
        _betLevelUnlock->Stop();
        _betLevelUnlock->Evaluate();
    }
    if (_data) _data->ShowBetLevelUnlock();
}

// If the player returns from a round and can't afford the same bet again, reports this to the simulation so that offers
// can react.
Task<> PreZidorDialog::CheckPreviousBet() {
    constexpr const char* cKey = TemporaryDataStoreService::PREVIOUS_BET_SPEND_AMOUNT_DATA_KEY;
    const auto costs = _store->GetData<std::vector<SpendableAndAmount>>(cKey);
    _store->ClearData(cKey);
    if (!_data || _data->Placement() != ShowPreZidorPlacement::AfterZidorGame || CanSpend(costs)) co_return;
    if (_choices) co_await _choices->ReportUnaffordableBet();
    Trigger("pre_zidor_not_enough_chip_after_zidor_game");
}

} // namespace Brackwen::Client
