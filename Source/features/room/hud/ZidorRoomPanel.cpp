#include "features/room/hud/ZidorRoomPanel.h"

#include "core/injection/Container.h"
#include "features/room/ZidorRoomDataProvider.h"
#include "game/EventDomains.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/ui/scene/Playables.h"

namespace Brackwen::Client {

static constexpr float cBoxStays = 0.5f; // seconds from the last reward until the box is hidden

void ZidorRoomPanel::Describe(DescriptionOf<ZidorRoomPanel>& type) {
    using Self = ZidorRoomPanel;
    type.Base<BrackwenPanel>().Implements<IBackHandler>();
    type.Constructor<>();
    type.Field("_powerupButton", &Self::_powerupButton);
    type.Field("_treasureBox", &Self::_treasureBox);
    type.Field("_treasureBoxAnimator", &Self::_treasureBoxAnimator);
    type.Field("_treasureBoxHidePosition", &Self::_treasureBoxHidePosition);
    type.Field("_treasureBoxShowPosition", &Self::_treasureBoxShowPosition);
    type.Field("_treasureBoxShowTime", &Self::_treasureBoxShowTime);
    type.Field("_treasureBoxHideTime", &Self::_treasureBoxHideTime);
    type.Field("_lpPlayableDirector", &Self::_lpPlayableDirector);
    type.Injects(&Self::_metaSimProvider);
    type.Method("DoobersFinished", &Self::DoobersFinished);
    type.Method("OnPlayDoobersAnimation", &Self::DoobersStarted);
    type.Method("OnShowCountdownDuringIntro", &Self::OnShowCountdownDuringIntro);
}

SceneObject* ZidorRoomPanel::PowerupButton(const World& world) {
    const auto* panel = world.Root().GetBelow<ZidorRoomPanel>(Among::Active);
    return panel ? panel->_powerupButton.Get() : nullptr;
}

void ZidorRoomPanel::Show() {
    BrackwenPanel::Show();
    _activeDoobersCount = 0;
    HideTreasureBox(0);
    _actions.On(_uiActionReg, this,
                {{"play_doobers_animation", &ZidorRoomPanel::OnDoobers},
                 {"play_daub_reward_animation", &ZidorRoomPanel::OnDoobers},
                 {"daub_place_complete", &ZidorRoomPanel::OnDaubPlaced},
                 {"hide_zidor_room", &ZidorRoomPanel::OnHideRoom}});
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), {this, &ZidorRoomPanel::OnRoundStart});
    // If the player joins late, the round has already started.
    const auto room = _dataProvidingService->GetDataProvider<ZidorRoomDataProvider>();
    if (room && room->StartGameplayEvent()) OnRoundStart(*room->StartGameplayEvent());
}

void ZidorRoomPanel::Hide() {
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
    BrackwenPanel::Hide();
}

void ZidorRoomPanel::OnRoundStart(const ZidorRoundStartEvent&) {
    _dataProvidingService->AddActiveBackHandler(GetStringId(), RefTo(this));
}
void ZidorRoomPanel::OnHideRoom() { _dataProvidingService->RemoveActiveBackHandler(GetStringId()); }

// The back button is disabled during the tutorial, so that new players don't leave a round by accident.
void ZidorRoomPanel::OnBackButtonPressed() {
    const auto player = _metaSimProvider->Sim();
    if (player && player->FTUEComplete()) _uiActionReg->TriggerAction("exit_zidor");
}

void ZidorRoomPanel::OnDaubPlaced() { Restart(_lpPlayableDirector); }

void ZidorRoomPanel::SetGettingDoobers(bool isGetting) {
    if (_treasureBoxAnimator) _treasureBoxAnimator->SetBool("GettingDoobers", isGetting);
}

void ZidorRoomPanel::DoobersStarted() {
    SetGettingDoobers(true);
    if (_activeDoobersCount++ == 0)
        SlideTreasureBox(_treasureBoxShowPosition, _treasureBoxShowTime, Ease::QuadraticOut);
}

void ZidorRoomPanel::DoobersFinished() {
    if (_activeDoobersCount == 1) SetGettingDoobers(false);
    GetWorld().Animations.CallLater(this, cBoxStays, [this] {
        if (_activeDoobersCount-- == 1) HideTreasureBox(_treasureBoxHideTime);
    });
}

void ZidorRoomPanel::HideTreasureBox(float seconds) {
    SetGettingDoobers(false);
    SlideTreasureBox(_treasureBoxHidePosition, seconds, Ease::QuadraticIn);
}

void ZidorRoomPanel::SlideTreasureBox(Vec2 to, float seconds, Ease ease) {
    if (!_treasureBox) return;
    GetWorld().Animations.Stop(*_treasureBox);
    if (seconds <= 0) {
        _treasureBox->Place.position = to;
        return;
    }
    Tween slide = Toward(*_treasureBox, &Placement::position, to, seconds);
    slide.ease = ease;
    GetWorld().Animations.Start(std::move(slide));
}

void OpponentZidorCallSubPanel::Describe(DescriptionOf<OpponentZidorCallSubPanel>& type) {
    using Self = OpponentZidorCallSubPanel;
    type.Base<Component>();
    type.Constructor<>();
    type.Field("_callDirector", &Self::_callDirector);
    type.Field("_callAnimateTimeline", &Self::_callAnimateTimeline);
    type.Field("_group", &Self::_group);
    type.Field("_callAudioEvent", &Self::_callAudioEvent);
    type.Injects(&Self::_actionRegistry).InjectsIfThere(&Self::_audio);
}

void OpponentZidorCallSubPanel::Created() {
    if (_callDirector) _callDirector->Stopped.Add({this, &OpponentZidorCallSubPanel::OnStopped});
}

void OpponentZidorCallSubPanel::Enabled() {
    _actions.On(_actionRegistry, "opponent_called_zidor", this, &OpponentZidorCallSubPanel::OnOpponentCalled);
    if (!_group) return;
    _group->Alpha = 0;
    _group->Owner().SetActive(false);
}

void OpponentZidorCallSubPanel::Disabled() { _actions.UnsubscribeAll(); }

void OpponentZidorCallSubPanel::OnOpponentCalled(const Value& param) {
    if (_audio && param.Is<OpponentZidorCallParam>() && param.As<OpponentZidorCallParam>().PlayAudio)
        _audio->PostEvent(_callAudioEvent);
    if (!_callDirector || !_callAnimateTimeline) return Finish();
    _callDirector->Play(_callAnimateTimeline);
}

} // namespace Brackwen::Client
