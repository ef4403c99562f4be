#include "client/ui/input/QzInputModule.h"

#include "client/ui/panels/PanelServices.h"
#include "core/injection/Container.h"
#include "engine/ui/Screen.h"

namespace Brackwen::Client {

#if defined(__ANDROID__) || defined(__ENVIRONMENT_IPHONE_OS_VERSION_MIN_REQUIRED__)
static constexpr bool cIsPhone = true;
#else
static constexpr bool cIsPhone = false;
#endif

void QzInputModule::Describe(DescriptionOf<QzInputModule>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("_telemetryHelper", &QzInputModule::_telemetryHelper).Mark(Injected{true});
}

void QzInputModule::Created() {
    Pointer& pointer = Screen::Of(*this).Input;
    pointer.NeedsFocus = !cIsPhone;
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
    if (!_telemetryHelper || screen.Size.x <= 0 || screen.Size.y <= 0) return;
    for (const PointerEvent& finger : screen.Input.Fingers())
        if (finger.isDown && finger.finger >= 0)
            return _telemetryHelper->TouchCoord(finger.position.x / screen.Size.x, finger.position.y / screen.Size.y);
}

} // namespace Brackwen::Client
