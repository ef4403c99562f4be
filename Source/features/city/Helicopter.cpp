#include "features/city/Helicopter.h"

#include "engine/space/Solid.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/DescribeComponent.h"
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

// LateUpdate starts the sound. If it started here, switching off the next helicopter would end it again, because the
// stop event ends the sounds of all helicopters.
void Helicopter::SetSoundsEnabled(bool isEnabled) {
    _areSoundsEnabled = isEnabled;
    if (!isEnabled) UpdateSound();
}

// Returns whether any part of the box is on the screen. If not, all its corners are beyond the same edge or behind the
// camera.
static bool IsSeen(const Bounds& box, const Matrix& toClip) {
    std::array<int32_t, 5> outside{}; // number of corners beyond each edge, and behind the camera
    for (const float x : {box.low.x, box.high.x})
        for (const float y : {box.low.y, box.high.y})
            for (const float z : {box.low.z, box.high.z}) {
                const Vec4 corner = toClip * Vec4{x, y, z, 1};
                const float distances[] = {corner.w + corner.x, corner.w - corner.x, corner.w + corner.y,
                                           corner.w - corner.y, corner.w};
                for (size_t i = 0; i < outside.size(); ++i) outside[i] += distances[i] <= 0;
            }
    return std::ranges::max(outside) < 8;
}

bool Helicopter::IsOnScreen() const {
    const auto* canvas = Owner().GetAbove<Canvas>();
    const Camera* camera = canvas ? canvas->GetCamera() : GetWorld().Root().GetBelow<Camera>(Among::Active);
    const auto isSolidSeen = [&](const Engine::Solid* solid) {
        const Ref<Mesh> mesh = solid->IsActive() ? solid->GetMesh() : nullptr;
        return mesh && IsSeen(mesh->Extent, camera->ToClip() * solid->Owner().ToWorld());
    };
    const auto isGraphicSeen = [](const Graphic* graphic) {
        const auto [min, size] = graphic->Owner().Area;
        const Bounds box{{min.x, min.y, 0}, {min.x + size.x, min.y + size.y, 0}};
        return graphic->IsActive() && IsSeen(box, graphic->Owner().ToClip);
    };
    return std::ranges::any_of(Owner().GetAllBelow<Graphic>(Among::Active), isGraphicSeen) ||
           (camera && std::ranges::any_of(Owner().GetAllBelow<Engine::Solid>(Among::Active), isSolidSeen));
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
