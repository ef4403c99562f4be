#include "features/room/card/ZidorDaub.h"

#include "core/injection/Container.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "screens/ui/ElementHelpers.h"

namespace Brackwen::Client {

using UI::GuiHelper::ActivateIf;

void ZidorDaub::Describe(DescriptionOf<ZidorDaub>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("_placeDirector", &ZidorDaub::_placeDirector);
    type.Field("_placeCrossDirector", &ZidorDaub::_placeCrossDirector);
    type.Field("_placeStayDirector", &ZidorDaub::_placeStayDirector);
    type.Field("_nonUserPlaceDirector", &ZidorDaub::_nonUserPlaceDirector);
    type.Field("_nonUserPlaceCrossDirector", &ZidorDaub::_nonUserPlaceCrossDirector);
    type.Field("_nonUserPlaceStayDirector", &ZidorDaub::_nonUserPlaceStayDirector);
    type.Field("_nonUserPlaceDirector_SingleRoom", &ZidorDaub::_nonUserPlaceDirector_SingleRoom);
    type.Field("_zidorDirector", &ZidorDaub::_zidorDirector);
    type.Field("_orbDisappearDirector", &ZidorDaub::_orbDisappearDirector);
    type.Field("_normalDaub", &ZidorDaub::_normalDaub);
    type.Field("_normalDaubChip", &ZidorDaub::_normalDaubChip);
    type.Field("_zidorDaub", &ZidorDaub::_zidorDaub);
    type.Field("_jackpotDaub", &ZidorDaub::_jackpotDaub);
    type.Injects(&ZidorDaub::_zidorSimProvider);
    type.Method("Signal_Daub_Placed", &ZidorDaub::Signal_Daub_Placed);
}
void ZidorDaub_OmetOrb::Describe(DescriptionOf<ZidorDaub_OmetOrb>& type) {
    type.Base<ZidorDaub>();
    type.Constructor<>();
}
void ZidorDaub_GongOrb::Describe(DescriptionOf<ZidorDaub_GongOrb>& type) {
    type.Base<ZidorDaub>();
    type.Constructor<>();
    type.Field("_orbs", &ZidorDaub_GongOrb::_orbs);
}

bool ZidorDaub::IsInSingleRoom() const {
    const auto sim = _zidorSimProvider->Sim();
    return sim && sim->RoomType() == Sim::Proto::ProtoZidorRoom::ERoomType::Single;
}

void ZidorDaub::Show(Look look) {
    _look = look;
    const bool isSingle = look == Look::Single;
    ActivateIf(_normalDaub.Get(), !_isHidden && (look == Look::Normal || (isSingle && _normalDaubChip)));
    ActivateIf(_normalDaubChip.Get(), !isSingle);
    ActivateIf(_zidorDaub.Get(), !_isHidden && look == Look::Zidor);
    ActivateIf(_jackpotDaub.Get(), !_isHidden && look == Look::Jackpot);
}

// Hides the daub for `delay`, then shows its current look. The look changes if the daub becomes part of a bingo in the
// meantime.
void ZidorDaub::HideFor(TimeSpan delay) {
    if (delay <= TimeSpan::Zero) return;
    _isHidden = true;
    Show(_look);
    GetWorld().Animations.Start({.target = this,
                                 .seconds = static_cast<float>(delay.TotalSeconds()),
                                 .isUnscaled = true,
                                 .step = [](float) {},
                                 .done =
                                     [this] {
                                         _isHidden = false;
                                         Show(_look);
                                     }});
}

TimelinePlayer* ZidorDaub::PlaceDirectorFor(bool isUserDaub, bool isCross, bool isStay) const {
    const auto& stay = isUserDaub ? _placeStayDirector : _nonUserPlaceStayDirector;
    const auto& cross = isUserDaub ? _placeCrossDirector : _nonUserPlaceCrossDirector;
    if (isStay && stay) return stay.Get();
    if (isCross && cross) return cross.Get();
    if (isUserDaub) return _placeDirector.Get();
    if (_nonUserPlaceDirector_SingleRoom && IsInSingleRoom()) return _nonUserPlaceDirector_SingleRoom.Get();
    return _nonUserPlaceDirector.Get();
}

Routine ZidorDaub::PlayPlaceAnimation(bool isUserDaub, TimeSpan firstDaubDelay, bool isCross, bool isStay) {
    const Ref<ZidorDaub> self = RefTo(this); // keeps the daub alive if its card is destroyed
    if (IsInSingleRoom()) SetSingle();
    if (isUserDaub) HideFor(firstDaubDelay);
    const Handle<TimelinePlayer> player = PlaceDirectorFor(isUserDaub, isCross, isStay);
    _isPlaced = false;
    Restart(player);
    while (!_isPlaced && player && player->IsPlaying()) co_await NextFrame();
    _isPlaced = true;
}

void ZidorDaub::PlayZidorAnimation() { Restart(_zidorDirector); }

float ZidorDaub::GetRotateAngle(GridStep direction) {
    static constexpr struct {
        int32_t x, y;
        float angle;
    } cAngles[] = {{1, -1, 45}, {1, 0, 90}, {1, 1, 135}, {0, 1, 180}, {-1, 1, 225}, {-1, 0, 270}, {-1, -1, 315}};
    for (const auto& [x, y, angle] : cAngles)
        if (direction == GridStep(x, y)) return angle;
    return 0;
}

void ZidorDaub::RotateToTargetDirection(GridStep direction, float animTime, int32_t fullCycleTime) {
    const float angle = GetRotateAngle(direction);
    Owner().Place.turn = {0, 0, animTime > 0 ? 0 : -angle};
    if (animTime <= 0 || !_normalDaub) return;
    const Vec3 now = _normalDaub->Place.turn;
    Tween turn = Toward(*_normalDaub, &Placement::turn,
                        {now.x, now.y, -(static_cast<float>(fullCycleTime) * 360 + angle)}, animTime);
    turn.ease = Ease::QuarticIn;
    GetWorld().Animations.Start(turn);
}

void ZidorDaub::RotateTo(GridStep direction, const AnimData& animData) {
    if (!IsValidDirection(direction)) return;
    const auto& powerup = animData.PowerupData;
    RotateToTargetDirection(direction, powerup ? powerup->RotateAnimTime : 0,
                            powerup ? powerup->RotateFullCycleTime : 0);
}

Routine ZidorDaub::PlayOmetPlaceAnimation(bool isUserDaub, TimeSpan firstDaubDelay, AnimData animData) {
    const Ref<ZidorDaub> self = RefTo(this);
    RotateTo(animData.Direction, animData);
    co_await Jump(isUserDaub, firstDaubDelay, IsCross(animData.Direction), !IsValidDirection(animData.Direction));
    if (IsValidDirection(animData.SecondTimeDirection)) {
        RotateTo(animData.SecondTimeDirection, animData);
        co_await Jump(isUserDaub, firstDaubDelay, IsCross(animData.SecondTimeDirection), false);
    }
    // Without `_orbDisappearDirector`, the daub stays on its space. Return immediately, so that the daub's powerup can
    // act before the next space is daubed.
    if (!_orbDisappearDirector) co_return;
    co_await TimeSpan::FromSeconds(animData.TimeToEnd);
    co_await FinishJumpAnim();
}

Routine ZidorDaub_OmetOrb::PlayOmetPlaceAnimation(bool isUserDaub, TimeSpan firstDaubDelay, AnimData animData) {
    const Ref<ZidorDaub_OmetOrb> self = RefTo(this);
    StartRoutine(ZidorDaub::PlayOmetPlaceAnimation(isUserDaub, firstDaubDelay, animData));
    while (!IsPlaced() && IsActive()) co_await NextFrame();
}

// Waits until the timeline has ended, because it continues after the daub has been placed. Otherwise, the next jump
// would interrupt the timeline.
Routine ZidorDaub_OmetOrb::Jump(bool isUserDaub, TimeSpan firstDaubDelay, bool isCross, bool isStay) {
    const Ref<ZidorDaub_OmetOrb> self = RefTo(this);
    const Handle<TimelinePlayer> player = PlaceDirectorFor(isUserDaub, isCross, isStay);
    co_await PlayPlaceAnimation(isUserDaub, firstDaubDelay, isCross, isStay);
    // Waits at least one frame, so that PlayOmetPlaceAnimation sees IsPlaced() before the next jump resets it.
    do co_await NextFrame();
    while (player && player->IsPlaying() && player->Wrap == TimelineWrap::None);
}

Routine ZidorDaub_GongOrb::PlayGongPlaceAnimation(bool isUserDaub, TimeSpan firstDaubDelay, AnimData animData) {
    const Ref<ZidorDaub_GongOrb> self = RefTo(this);
    Owner().Place.turn = {};
    const auto& directions = animData.ListDirections;
    for (size_t i = 0; i < _orbs.size() && !directions.empty() && _placeDirector; ++i) {
        const bool flies = i < directions.size();
        const bool isCross = flies && IsCross(directions[i]);
        if (flies && _orbs[i]) _orbs[i]->Place.turn = {0, 0, -GetRotateAngle(directions[i])};
        const std::string orb = std::to_string(i) + "_Orb_";
        MuteTrack(*_placeDirector, orb + "Straight", !flies || isCross);
        MuteTrack(*_placeDirector, orb + "Cross", !flies || !isCross);
        MuteTrack(*_placeDirector, orb + "Activation", !flies);
    }
    co_await PlayPlaceAnimation(isUserDaub, firstDaubDelay, false, directions.empty());
}

} // namespace Brackwen::Client
