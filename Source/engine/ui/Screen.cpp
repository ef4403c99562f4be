#include "engine/ui/Screen.h"

#include "engine/frame/World.h"

namespace Qz::Engine {

QZ_ENUMERATION(ScreenOrientation, Unknown, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight)

void Screen::Describe(DescriptionOf<Screen>& type) { type.Base<Component>(); }

#if defined(__ANDROID__) || defined(__ENVIRONMENT_IPHONE_OS_VERSION_MIN_REQUIRED__)
static constexpr bool cIsPhone = true;
#else
static constexpr bool cIsPhone = false;
#endif

Screen::Screen(Assets& assets, Vec2 size) : Files(assets), IsPhone(cIsPhone), Input(*this), Output(*this) {
    SetSize(size);
}

Screen* Screen::Find(const SceneObject& object) {
    return object.GetWorld() ? object.GetWorld()->Root().Get<Screen>() : nullptr;
}

Screen& Screen::Of(const SceneObject& object) {
    Screen* screen = Find(object);
    if (!screen) throw InvalidOperationException(object.Name + " isn't in a world with a screen.");
    return *screen;
}

void Screen::SetSize(Vec2 size) {
    Size = size;
    SafeArea = {{}, size};
    Input.DragThreshold = std::min(size.x, size.y) / 72; // a finger always moves slightly during a tap
}

} // namespace Qz::Engine
