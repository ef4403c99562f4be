#include "features/room/hud/ZidorFTUEPanel.h"

#include "core/injection/Container.h"
#include "screens/ui/ElementHelpers.h"
#include "screens/ui/effects/LootVomitData.h"

namespace Brackwen::Client {

static constexpr float cFadeTime = 0.5f; // seconds

QZ_ENUMERATION(PointerDirection, Auto, Left, Right, Up, Down)

void ZidorFTUETarget::Describe(DescriptionOf<ZidorFTUETarget>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("_targetId", &ZidorFTUETarget::_targetId);
    type.Field("_offset", &ZidorFTUETarget::_offset);
    type.Field("_direction", &ZidorFTUETarget::_direction);
    type.Injects(&ZidorFTUETarget::_actionRegistry);
}
void ZidorFTUEPanel::Describe(DescriptionOf<ZidorFTUEPanel>& type) {
    type.Base<BrackwenStackedPanel>();
    type.Constructor<>();
    type.Field("_pointerRoot", &ZidorFTUEPanel::_pointerRoot);
    type.Field("_leftPointer", &ZidorFTUEPanel::_leftPointer);
    type.Field("_rightPointer", &ZidorFTUEPanel::_rightPointer);
    type.Field("_upPointer", &ZidorFTUEPanel::_upPointer);
    type.Field("_downPointer", &ZidorFTUEPanel::_downPointer);
    type.Field("_pointerCanvasGroup", &ZidorFTUEPanel::_pointerCanvasGroup);
}

void ZidorFTUETarget::Created() {
    _actions.On(_actionRegistry, "zidor_ftue_trigger_pointer_target", this,
                &ZidorFTUETarget::OnZidorFTUETriggerPointerTarget);
}
void ZidorFTUETarget::OnZidorFTUETriggerPointerTarget(const ZidorFTUETriggerParam& request) {
    if (request.TargetID == _targetId)
        Trigger(request.Duration, _direction == PointerDirection::Auto ? request.Direction : _direction);
}

void ZidorFTUETarget::Trigger(std::optional<float> duration, PointerDirection direction) {
    const Vec3 screenPoint = ScreenPointOf(Owner(), nullptr);
    _actionRegistry->TryTriggerAction(
        "zidor_ftue_show_pointer", ZidorFTUEPointerParam{.ScreenPosition = Vector2<float>(screenPoint.x, screenPoint.y),
                                                         .Direction = direction,
                                                         .Offset = {_offset.x, _offset.y},
                                                         .Duration = duration});
}

void ZidorFTUEPanel::Show() {
    BrackwenStackedPanel::Show();
    HidePointer();
    _actions.On(_uiActionReg, this,
                {{"zidor_ftue_show_pointer", &ZidorFTUEPanel::OnZidorFTUEShowPointer},
                 {"zidor_ftue_hide_pointer", &ZidorFTUEPanel::OnZidorFTUEHidePointer}});
}

void ZidorFTUEPanel::Hide() {
    _actions.UnsubscribeAll();
    BrackwenStackedPanel::Hide();
}

void ZidorFTUEPanel::OnZidorFTUEShowPointer(const ZidorFTUEPointerParam& request) {
    Vec3 screenPoint;
    if (request.ScreenPosition)
        screenPoint = {request.ScreenPosition->x, request.ScreenPosition->y, 0};
    else if (request.WorldPosition && WorldCamera)
        screenPoint =
            WorldCamera->WorldToScreen({request.WorldPosition->x, request.WorldPosition->y, request.WorldPosition->z});
    const bool hasTarget = request.ScreenPosition || (request.WorldPosition && WorldCamera);
    const Vec2 at = hasTarget ? PositionAt(*_pointerRoot, screenPoint).value_or(Vec2()) : Vec2();
    const Vec2 position = at + Vec2{request.Offset.x, request.Offset.y};
    PointerDirection direction = request.Direction;
    if (direction == PointerDirection::Auto)
        direction = position.x < 0 ? PointerDirection::Left : PointerDirection::Right;
    ShowPointer(position, direction, request.Duration);
}

void ZidorFTUEPanel::OnZidorFTUEHidePointer(const Value& param) {
    if (param.Is<bool>() && param.As<bool>())
        HidePointer();
    else
        DismissPointer();
}

void ZidorFTUEPanel::ShowPointer(Vec2 position, PointerDirection direction, std::optional<float> duration) {
    HidePointer();
    _pointerRoot->Place.position = position;
    for (const auto& [arrow, points] : {std::pair(_leftPointer, PointerDirection::Left),
                                        {_rightPointer, PointerDirection::Right},
                                        {_upPointer, PointerDirection::Up},
                                        {_downPointer, PointerDirection::Down}})
        UI::GuiHelper::ActivateIf(arrow.Get(), points == direction);
    _pointerCanvasGroup->Alpha = 0;
    _fade = FadePointer(1);
    if (duration) _wait = GetWorld().Animations.CallLater(this, *duration, [this] { DismissPointer(); });
}

void ZidorFTUEPanel::DismissPointer() {
    GetWorld().Animations.Stop(_wait);
    GetWorld().Animations.Stop(_fade);
    _fade = FadePointer(0, [this] { HidePointer(); });
}

void ZidorFTUEPanel::HidePointer() {
    GetWorld().Animations.Stop(_wait);
    GetWorld().Animations.Stop(_fade);
    for (const auto& arrow : {_leftPointer, _rightPointer, _upPointer, _downPointer})
        UI::GuiHelper::ActivateIf(arrow.Get(), false);
}

TweenId ZidorFTUEPanel::FadePointer(float alpha, std::function<void()> done) {
    Tween fade = Toward(*_pointerCanvasGroup, &Engine::CanvasGroup::Alpha, alpha, cFadeTime);
    fade.done = std::move(done);
    return GetWorld().Animations.Start(std::move(fade));
}

} // namespace Brackwen::Client
