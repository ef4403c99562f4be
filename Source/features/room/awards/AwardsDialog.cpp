#include "features/room/awards/AwardsDialog.h"

#include "core/injection/Container.h"
#include "screens/audio/QzAudioManager.h"

namespace Brackwen::Client {

static constexpr const char* cOverlay = "leaderboard_overlay";

void AwardsDialog::Describe(DescriptionOf<AwardsDialog>& type) {
    using Self = AwardsDialog;
    type.Base<BrackwenStackedPanel>().Implements<IBackHandler>();
    type.Constructor<>();
    type.Field("_leaderboardDirector", &Self::_leaderboardDirector);
    type.Field("_awardSummaryDirector", &Self::_awardSummaryDirector);
    type.Field("_cameraShakeRoot", &Self::_cameraShakeRoot);
    type.Field("_cameraShakeDuration", &Self::_cameraShakeDuration);
    type.Field("_cameraShakeAmount", &Self::_cameraShakeAmount);
    type.Method("OnAwardsContinue", &Self::OnAwardsContinue);
    type.Method("OnSignalShowLeaderboard", &Self::OnSignalShowLeaderboard);
    type.Method("OnSignalWalletFinish", &Self::OnSignalWalletFinish);
    type.Method("OnAwardsCameraShake", &Self::OnAwardsCameraShake);
    type.Method("Signal_CameraShake", &Self::OnAwardsCameraShake);
    type.Method("OnCloseAwardsDialog", &Self::OnCloseAwardsDialog);
    type.Method("OnTopChipWinnersClose", &Self::OnTopChipWinnersClose);
}

void AwardsDialog::Created() {
    Owner().Name = "AwardsDialog"; // telemetry, tutorials and tests rely on this name
    BrackwenStackedPanel::Created();
}

bool AwardsDialog::Initialize() {
    _currentState = AwardState::Start;
    return BrackwenStackedPanel::Initialize();
}

void AwardsDialog::Show() {
    BrackwenStackedPanel::Show();
    _uiActionReg->TryTriggerAction("set_metahud_visible", ActionParams{true, false}); // HUD shown, roundels hidden
    _actions.On(_uiActionReg, this,
                {{"awards_skip", &AwardsDialog::OnSkip},
                 {"director_stopped", &AwardsDialog::OnDirectorStopped},
                 {"awards_camera_shake", &AwardsDialog::OnCameraShake},
                 {"signal_wallet_finish", &AwardsDialog::OnWalletFinish},
                 {"close_awards_dialog", &AwardsDialog::OnClose}});
    Advance();
}

void AwardsDialog::Hide() {
    _actions.UnsubscribeAll();
    if (_audio) _audio->PostEvent("Stop_ambience_crowd_chatter");
    BrackwenStackedPanel::Hide();
}

void AwardsDialog::Advance() {
    const auto awards = Awards();
    if (!awards) return;
    switch (_currentState) {
    case AwardState::Start: // Top3Players is empty if the player left before anyone had won
        if (awards->RoomProto()->RoomType == ProtoZidorRoom::ERoomType::Classic && awards->Top3Players->Count() > 0) {
            _currentState = AwardState::Leaderboard;
            const bool hasOverlay = !awards->LeaderboardOverlayTemplate->ResourceIDModel->Value().empty();
            if (hasOverlay) // the overlay calls OnSignalShowLeaderboard
                _uiActionReg->TryTriggerAction("play_prefab_intro_timeline", std::string(cOverlay));
            else
                awards->EnableLeaderboard();
        } else {
            if (_audio) _audio->PostEvent("Stop_ambience_crowd_chatter");
            StartWalletAnimation();
        }
        return awards->PlayLobbyMusic();
    case AwardState::Leaderboard: return StartWalletAnimation();
    case AwardState::WalletAnimation:
        _currentState = AwardState::RewardOverview;
        return awards->EnableRewardsOverview();
    case AwardState::RewardOverview: _currentState = AwardState::End; return awards->EnableContinueButton();
    case AwardState::End: return;
    }
}

void AwardsDialog::StartWalletAnimation() {
    _currentState = AwardState::WalletAnimation;
    _uiActionReg->TryTriggerAction("play_prefab_outro_timeline", ActionParams{std::string(cOverlay)});
    if (_audio) _audio->PostEvent("Play_ui_celeb_caller_match_end");
    Awards()->EnableWalletAnimation();
    if (!_uiActionReg->TryTriggerAction("trigger_wallet_animation")) Advance(); // there is no wallet
}

TimelinePlayer* AwardsDialog::StepDirector() const {
    if (_currentState == AwardState::Leaderboard) return _leaderboardDirector.Get();
    return _currentState == AwardState::RewardOverview ? _awardSummaryDirector.Get() : nullptr;
}

void AwardsDialog::OnDirectorStopped(const Ref<TimelinePlayer>& director) {
    if (director && director.Get() == StepDirector()) _hasDirectorStopped = true;
}

void AwardsDialog::Update() {
    const TimelinePlayer* director = std::exchange(_hasDirectorStopped, false) ? StepDirector() : nullptr;
    if (director && !director->IsPlaying()) Advance();
}

void AwardsDialog::OnWalletFinish() {
    if (_currentState == AwardState::WalletAnimation) Advance();
}

void AwardsDialog::SkipStep() {
    if (_currentState == AwardState::WalletAnimation) {
        _uiActionReg->TryTriggerAction("skip_wallet_animation");
        return;
    }
    if (_currentState != AwardState::Leaderboard && _currentState != AwardState::RewardOverview) return;
    TimelinePlayer* director = StepDirector();
    if (director && director->IsPlaying()) { // Update() advances when the timeline has stopped
        director->SetTime(director->Duration());
        return director->Evaluate();
    }
    if (_currentState == AwardState::Leaderboard)
        _uiActionReg->TryTriggerAction("stop_prefab_intro_timeline", std::string(cOverlay));
    Advance();
}

void AwardsDialog::OnSignalShowLeaderboard() {
    const auto awards = Awards();
    if (!awards) return;
    awards->ShowLeaderboard->Set(true);
    awards->EnableLeaderboardEvent();
}

void AwardsDialog::OnAwardsCameraShake() {
    if (!_cameraShakeRoot) return;
    GetWorld().Animations.Stop(*_cameraShakeRoot);
    GetWorld().Animations.Start(Shake(*_cameraShakeRoot, &Placement::position,
                                      Vec2{_cameraShakeAmount, _cameraShakeAmount}, _cameraShakeDuration));
}

} // namespace Brackwen::Client
