#include "slots/controls/DeviceRotationHelpStrategy.h"

#include "engine/animation/Animator.h"
#include "engine/ui/Screen.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(DeviceRotationHelpStrategy, AViewStrategy,
            (BundleName, AssetPath, AnimationName, Position, RepeatCount, AnimationDuration, AnimationRepeatDelay),
            (Init, Play, Stop))

using Orientation = Engine::ScreenOrientation;

static Orientation OrientationOf(const AViewStrategy& strategy) {
    const Screen* screen = Screen::Find(strategy.Owner());
    return screen ? screen->Orientation : Orientation::Unknown;
}
bool DeviceRotationHelpStrategy::IsSideways() const {
    const Orientation orientation = OrientationOf(*this);
    return orientation == Orientation::LandscapeLeft || orientation == Orientation::LandscapeRight;
}

Routine DeviceRotationHelpStrategy::Init() {
    Ref<SceneObject> built;
    co_await BuildSceneObject(Game(), BundleName, AssetPath, built, {.parent = Owner().Parent(), .offset = Position});
    if (!built) co_return;
    _hint = built.Get();
    _hint->SetActive(false);
}

// Does nothing if the device doesn't report its orientation.
void DeviceRotationHelpStrategy::Play() {
    if (_hasPlayed || !_hint || OrientationOf(*this) == Orientation::Unknown) return;
    _hasPlayed = true;
    if (IsSideways()) _showing = StartRoutine(ShowHint());
}

void DeviceRotationHelpStrategy::Stop() {
    StopRoutine(_showing);
    if (_hint) _hint->SetActive(false);
}

Routine DeviceRotationHelpStrategy::ShowHint() {
    _hint->SetActive(true);
    // Scripts may destroy the hint while it is shown.
    for (int32_t count = 0; count < RepeatCount && _hint && IsSideways(); ++count) {
        PlayAnimation(_hint->GetBelow<Animator>(), AnimationName);
        float left = AnimationDuration + AnimationRepeatDelay;
        do {
            co_await NextFrame();
            left -= GetWorld().FrameSeconds();
        } while (left > cTimeTolerance && IsSideways());
    }
    if (_hint) _hint->SetActive(false);
}

} // namespace ZodaDerira2::Strategies
