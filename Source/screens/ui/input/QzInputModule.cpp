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
    Navigate(screen.Input);
}

void QzInputModule::ReportTouch(const Screen& screen) const {
    if (!_telemetryHelper || screen.Size.x <= 0 || screen.Size.y <= 0) return;
    for (const PointerEvent& finger : screen.Input.Fingers())
        if (finger.isDown) // Fingers() includes the mouse
            return _telemetryHelper->TouchCoord(finger.position.x / screen.Size.x, finger.position.y / screen.Size.y);
}

// Returns whether one of the object's components has done something.
template<class... P, class... A>
static bool Offer(SceneObject& selected, bool (INavigationHandler::*moment)(P...), A... arguments) {
    for (const auto& component : std::vector(selected.Components()))
        if (auto* handler = CastTo<INavigationHandler>(component.Get()); handler && component->IsActive())
            if ((handler->*moment)(arguments...)) return true;
    return false;
}

void QzInputModule::Navigate(const Pointer& pointer) {
    const auto axis = [&](Key low, Key high) { return static_cast<float>(pointer.IsHeld(high) - pointer.IsHeld(low)); };
    const Vec2 way{axis(Key::Left, Key::Right), axis(Key::Down, Key::Up)};
    _sinceLastMove += GetWorld().RealFrameSeconds();
    if (way == Vec2{}) _movesInARow = 0;
    if (way != Vec2{} && Move(way)) return;
    const Handle<SceneObject> selected = pointer.Selected();
    if (!selected) return;
    if (pointer.WentDown(Key::Enter)) Offer(*selected, &INavigationHandler::OnSubmit);
    if (selected && pointer.WentDown(Key::Back)) Offer(*selected, &INavigationHandler::OnCancel);
}

bool QzInputModule::Move(Vec2 way) {
    const bool isSameWay = way.x * _lastMove.x + way.y * _lastMove.y > 0;
    const float wait = isSameWay && _movesInARow == 1 ? RepeatDelay : 1 / InputActionsPerSecond;
    if (_sinceLastMove <= wait) return false;
    _movesInARow = isSameWay ? _movesInARow + 1 : 1;
    _sinceLastMove = 0;
    _lastMove = way;
    Screen& screen = Screen::Of(*this);
    SceneObject* const selected = screen.Input.Selected();
    return (selected && Offer(*selected, &INavigationHandler::OnMove, way)) || SelectNext(screen, way);
}

} // namespace Brackwen::Client
