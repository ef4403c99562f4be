#include "screens/ui/input/QzInputModule.h"

#include "core/injection/Container.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Selectable.h"
#include "screens/ui/panels/PanelServices.h"

namespace Brackwen::Client {

void QzInputModule::Describe(DescriptionOf<QzInputModule>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("InputActionsPerSecond", &QzInputModule::InputActionsPerSecond);
    type.Field("RepeatDelay", &QzInputModule::RepeatDelay);
    type.InjectsIfThere(&QzInputModule::_telemetryHelper);
}

void QzInputModule::Created() {
    Screen& screen = Screen::Of(*this);
    Pointer& pointer = screen.Input;
    pointer.NeedsFocus = !screen.IsPhone;
    pointer.IsAllowed = [this](const SceneObject& object, int32_t finger) {
        return finger >= 0 || !IsInteractionBlocked(&object);
    };
}

void QzInputModule::Destroyed() {
    if (Screen* screen = Screen::Find(Owner())) screen->Input.IsAllowed = nullptr;
}

void QzInputModule::RemoveAllowedObject(const SceneObject& object) {
    const auto found = std::ranges::find(_allowedObjects, &object, &Handle<SceneObject>::Get);
    if (found != _allowedObjects.end()) _allowedObjects.erase(found);
}

bool QzInputModule::IsInteractionBlocked(const SceneObject* object) const {
    return object && !_allowedObjects.empty() &&
           std::ranges::find(_allowedObjects, object, &Handle<SceneObject>::Get) == _allowedObjects.end();
}

SceneObject* QzInputModule::GetCurrentFocusedSceneObject() const {
    for (const PointerEvent& finger : Screen::Of(*this).Input.Fingers())
        if (finger.finger == Pointer::cMouse) return finger.over.Get();
    return nullptr;
}

void QzInputModule::Update() {
    const Screen& screen = Screen::Of(*this);
    ReportTouch(screen);
    HandleKeys(screen.Input);
}

void QzInputModule::ReportTouch(const Screen& screen) const {
    if (!_telemetryHelper || screen.Size.x <= 0 || screen.Size.y <= 0) return;
    for (const PointerEvent& finger : screen.Input.Fingers())
        if (finger.isDown) // Fingers() includes the mouse, pressed or not
            return _telemetryHelper->TouchCoord(finger.position.x / screen.Size.x, finger.position.y / screen.Size.y);
}

// Sends the event to the components of `selected` until one handles it. Returns whether any did.
template<class... P, class... A>
static bool SendToComponents(SceneObject& selected, bool (INavigationHandler::*method)(P...), A... arguments) {
    for (const auto& component : std::vector(selected.Components()))
        if (auto* handler = CastTo<INavigationHandler>(component.Get()); handler && component->IsActive())
            if ((handler->*method)(arguments...)) return true;
    return false;
}

void QzInputModule::HandleKeys(const Pointer& pointer) {
    const auto axis = [&](Key low, Key high) { return static_cast<float>(pointer.IsHeld(high) - pointer.IsHeld(low)); };
    const Vec2 direction{axis(Key::Left, Key::Right), axis(Key::Down, Key::Up)};
    _sinceLastMove += GetWorld().RealFrameSeconds();
    if (direction == Vec2{}) _movesInARow = 0;
    if (direction != Vec2{} && MoveSelection(direction)) return;
    const Handle<SceneObject> selected = pointer.Selected();
    if (!selected) return;
    if (pointer.WentDown(Key::Enter)) SendToComponents(*selected, &INavigationHandler::OnSubmit);
    if (selected && pointer.WentDown(Key::Back)) SendToComponents(*selected, &INavigationHandler::OnCancel);
}

bool QzInputModule::MoveSelection(Vec2 direction) {
    const bool isSameDirection = direction.x * _lastMove.x + direction.y * _lastMove.y > 0;
    const float wait = isSameDirection && _movesInARow == 1 ? RepeatDelay : 1 / InputActionsPerSecond;
    if (_sinceLastMove <= wait) return false;
    _movesInARow = isSameDirection ? _movesInARow + 1 : 1;
    _sinceLastMove = 0;
    _lastMove = direction;
    Screen& screen = Screen::Of(*this);
    SceneObject* const selected = screen.Input.Selected();
    return (selected && SendToComponents(*selected, &INavigationHandler::OnMove, direction)) ||
           SelectNext(screen, direction);
}

} // namespace Brackwen::Client
