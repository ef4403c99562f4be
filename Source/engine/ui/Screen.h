#pragma once
// The screen that shows a world, with its player's input. It is a component of the world's root, where everything that
// needs it finds it:
//
//     Ref<Screen> screen = New<Screen>(assets, Vec2{720, 1280});
//     world.Root().Add(screen);
//     world.Frame(&screen->Input, &screen->Output);
//
//     if (Screen::Of(*this).Input.WentDown(Key::Back)) Close();
//
// Points on the screen are pixels from its lower left corner.
#include "engine/assets/Assets.h"
#include "engine/space/Surroundings.h"
#include "engine/ui/Painter.h"
#include "engine/ui/Pointer.h"

namespace Qz::Engine {

// How a phone is held. Left and right say which way its top points.
enum class ScreenOrientation : int32_t { Unknown, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight };
void Describe(DescriptionOf<ScreenOrientation>& type);

class Screen : public Component {
public:
    static void Describe(DescriptionOf<Screen>& type);
    Screen(Assets& assets, Vec2 size);

    static Screen* Find(const SceneObject& object); // null outside a world
    static Screen& Of(const SceneObject& object);
    static Screen& Of(const Component& component) { return Of(component.Owner()); }

    Assets& Files;
    Vec2 Size;
    Rect SafeArea; // what no notch or rounded corner covers
    ScreenOrientation Orientation = ScreenOrientation::Unknown;
    bool IsPhone;             // also true for a tablet; tests set it
    float KeyboardHeight = 0; // what the phone's keyboard covers while it shows
    bool HasFocus = true;
    bool StaysAwake = false; // even while nobody touches it; otherwise the device's own setting applies
    float FrameSeconds = 0;  // real time since the last frame: controls also react during a pause

    Surroundings Around; // fog and a fade colour, drawn over everything that cameras show

    Pointer Input;
    Painter Output;

    void SetSize(Vec2 size); // when the window has changed; resets SafeArea to all of it
};

} // namespace Qz::Engine
