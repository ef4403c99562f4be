#include "features/room/hud/RoomControllers.h"

#include "engine/ui/DescribeComponent.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "screens/audio/QzAudioManager.h"

namespace Brackwen::Client {

QZ_COMPONENT(ZidorRoomGlobalPowerupsItem, FlexibleGridItem)
QZ_COMPONENT(BowstringController, Component, lineRenderer, startPoint, endPoint, attach)

void JackpotFlyOffController::Describe(DescriptionOf<JackpotFlyOffController>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Injects(&JackpotFlyOffController::_actionRegistry);
    type.Method("OnJackpotFlyOffAnimationComplete", &JackpotFlyOffController::OnJackpotFlyOffAnimationComplete);
}

void JackpotFlyOffController::OnJackpotFlyOffAnimationComplete() {
    _actionRegistry->TriggerAction("finish_jackpot_fly_off_animation");
}

void VuzeDodaruzAnimationController::Describe(DescriptionOf<VuzeDodaruzAnimationController>& type) {
    using Self = VuzeDodaruzAnimationController;
    type.Base<Component>();
    type.Constructor<>();
    type.Field("fireCrackerAppearDirector", &Self::fireCrackerAppearDirector);
    type.Field("sparkleTurnOnDirector", &Self::sparkleTurnOnDirector);
    type.Field("explosionDirector", &Self::explosionDirector);
    type.Field("lanternIdleDirector", &Self::lanternIdleDirector);
    type.Injects(&Self::_actionRegistry, &Self::_protoResolver, &Self::_audio);
}

void VuzeDodaruzAnimationController::Start() {
    _actions.On(_actionRegistry, this,
                {{"zidor_start_countdown_to_game", &VuzeDodaruzAnimationController::OnAppear},
                 {"zidor_round_end", &VuzeDodaruzAnimationController::OnRoundEnd},
                 {"update_zidor_remaining", &VuzeDodaruzAnimationController::OnRemaining},
                 {"top_chip_winners_close", &VuzeDodaruzAnimationController::OnExplode},
                 {"close_awards_dialog", &VuzeDodaruzAnimationController::OnClose},
                 {"hide_zidor_room_scene", &VuzeDodaruzAnimationController::OnClose}});
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                {this, &VuzeDodaruzAnimationController::OnRoundStart});
}

void VuzeDodaruzAnimationController::Destroyed() {
    _subscriber.UnsubscribeAll();
    _actions.UnsubscribeAll();
}

void VuzeDodaruzAnimationController::OnAppear() {
    _audioId = _audio->PostEvent("Play_ui_vuzedodaruz_firecrackers_drop");
    for (const auto& player : {sparkleTurnOnDirector, explosionDirector, lanternIdleDirector})
        if (player) player->Stop();
    if (fireCrackerAppearDirector) fireCrackerAppearDirector->Play();
    _isPlayingSparklesAnimation = false;
}

void VuzeDodaruzAnimationController::OnRemaining(int32_t bingos) { SparkleIfFewBingosLeft(bingos); }

void VuzeDodaruzAnimationController::SparkleIfFewBingosLeft(int32_t bingosLeft) {
    const auto misc = _protoResolver->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    if (!_zidorMatchIsStarted || _isPlayingSparklesAnimation || bingosLeft > misc->ZidorRemainingToPlayVFX) return;
    _isPlayingSparklesAnimation = true;
    if (sparkleTurnOnDirector) sparkleTurnOnDirector->Play();
    _audioId = _audio->PostEvent("Play_ui_vuzedodaruz_firecrackers_sparkles");
}

void VuzeDodaruzAnimationController::OnExplode() {
    _audio->StopPlayingID(_audioId);
    _audio->PostEvent("Play_ui_vuzedodaruz_firecrackers_explode"); // not in _audioId, so OnClose() doesn't stop it
    if (sparkleTurnOnDirector) sparkleTurnOnDirector->Stop();
    if (explosionDirector) explosionDirector->Play();
    _zidorMatchIsStarted = false;
}

void VuzeDodaruzAnimationController::OnClose() {
    _audio->StopPlayingID(_audioId);
    if (sparkleTurnOnDirector) sparkleTurnOnDirector->Stop();
    _zidorMatchIsStarted = false;
}

void BetBarModifierController::Describe(DescriptionOf<BetBarModifierController>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("_scaleRoot", &BetBarModifierController::_scaleRoot);
    type.Field("_burstFX", &BetBarModifierController::_burstFX);
    type.Injects(&BetBarModifierController::_actionRegistry);
    type.Method("CancelTextScaleTween", &BetBarModifierController::CancelTextScaleTween);
}

void BetBarModifierController::Start() {
    _actions.On(_actionRegistry, "update_bet_bar_modifier", this, &BetBarModifierController::OnUpdate);
}
void BetBarModifierController::OnUpdate(int32_t param) {
    if (!_scaleRoot) return;
    const int32_t betLevel = param;
    if (_burstFX) {
        _burstFX->SetActive(false); // restarts the effect
        _burstFX->SetActive(betLevel > _previousBetLevel);
    }
    _previousBetLevel = betLevel;
    CancelTextScaleTween();
    const float scale = 1 + static_cast<float>(betLevel) * SCALE_AMOUNT;
    Tween grow = Toward(*_scaleRoot, &Placement::scale, {scale, scale}, SCALE_SPEED);
    grow.ease = Ease::BounceOut;
    _scaling = GetWorld().Animations.Start(std::move(grow));
}

void BowstringController::LateUpdate() {
    if (!lineRenderer || !startPoint || !endPoint) return;
    const Vec3 start = startPoint->WorldPosition(), end = endPoint->WorldPosition();
    lineRenderer->useWorldSpace = true;
    lineRenderer->points = {start, attach ? attach->WorldPosition() : (start + end) * 0.5f, end};
}

} // namespace Brackwen::Client
