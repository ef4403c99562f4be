#include "features/city/Helicopter.h"

#include "core/injection/Container.h"
#include "engine/space/Solid.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"
#include "screens/audio/QzAudioManager.h"

namespace Brackwen::Client {

void Helicopter::Describe(DescriptionOf<Helicopter>& type) {
    using Self = Helicopter;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _helicopterStartAudioEvent, _helicopterStopAudioEvent, _helicopterAudioObj)
    type.Method("TakeOff", &Helicopter::TakeOff);
    type.Method("Land", &Helicopter::Land);
    type.Method("Approach", &Helicopter::Approach);
    type.Method("Show", &Helicopter::Show);
    type.Method("Hide", &Helicopter::Hide);
    type.Injects(&Helicopter::_audio);
}

void Helicopter::SetSoundsEnabled(bool isEnabled) {
    _areSoundsEnabled = isEnabled;
    UpdateSound();
}

// Returns whether any of the object's 3D shapes is visible to the camera.
static bool IsSolidSeen(const SceneObject& object, Vec2 screen) {
    const auto solids = object.GetAllBelow<Engine::Solid>(Among::Active);
    if (solids.empty()) return false;
    const auto* canvas = object.GetAbove<Canvas>();
    const Camera* camera = canvas ? canvas->GetCamera() : object.GetWorld()->Root().GetBelow<Camera>(Among::Active);
    return camera && std::ranges::any_of(solids, [&](const Engine::Solid* solid) {
               const Vec3 pixel = camera->WorldToScreen(solid->Owner().WorldPosition());
               return solid->IsActive() && pixel.z > 0 && Rect{{}, screen}.Contains({pixel.x, pixel.y});
           });
}

bool Helicopter::IsOnScreen() const {
    const Vec2 screen = Screen::Of(*this).Size;
    if (IsSolidSeen(Owner(), screen)) return true;
    return std::ranges::any_of(Owner().GetAllBelow<Graphic>(Among::Active), [&](const Graphic* graphic) {
        const SceneObject& part = graphic->Owner();
        return graphic->IsActive() && part.ToClip.Place({}).w > 0 && Rect{{}, screen}.Contains(LocalToScreen(part));
    });
}

void Helicopter::SetVisible(bool isVisible) const {
    for (Graphic* graphic : Owner().GetAllBelow<Graphic>()) graphic->SetEnabled(isVisible);
    for (Engine::Solid* solid : Owner().GetAllBelow<Engine::Solid>()) solid->SetEnabled(isVisible);
}

void Helicopter::UpdateSound() {
    const bool isHeard = IsActive() && _areSoundsEnabled && !_isLanded && IsOnScreen();
    if (isHeard == std::exchange(_isHeard, isHeard)) return;
    _audio->PostEvent(isHeard ? _helicopterStartAudioEvent : _helicopterStopAudioEvent,
                      _helicopterAudioObj ? _helicopterAudioObj.Get() : &Owner());
}

} // namespace Brackwen::Client
