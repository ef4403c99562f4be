#pragma once
// The screen that shows a world and receives the player's input. It is a component of the world's root. Screen::Of
// returns the screen for any object or component.
//
//     Ref<Screen> screen = New<Screen>(assets, Vec2{720, 1280});
//     world.Root().Add(screen);
//     world.Frame(&screen->Input, &screen->Output);
//
//     if (Screen::Of(*this).Input.WentDown(Key::Back)) Close();
//
// Screen coordinates are pixels from the lower left corner.
#include "engine/assets/Assets.h"
#include "engine/space/Surroundings.h"
#include "engine/ui/Painter.h"
#include "engine/ui/Pointer.h"

namespace Qz::Engine {

// How a phone is held. Left and right are the directions in which its top points.
enum class ScreenOrientation : int32_t { Unknown, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight };
void Describe(DescriptionOf<ScreenOrientation>& type);

class Screen : public Component {
public:
    static void Describe(DescriptionOf<Screen>& type);
    Screen(Assets& assets, Vec2 size);

    static Screen* Find(const SceneObject& object); // null if there is no world, or if the world has no screen
    static Screen& Of(const SceneObject& object);
    static Screen& Of(const Component& component) { return Of(component.Owner()); }

    Assets& Files;
    Vec2 Size;
    Rect SafeArea; // the area without notches and rounded corners
    ScreenOrientation Orientation = ScreenOrientation::Unknown;
    bool IsPhone;             // also true for tablets; can be changed for tests
    float KeyboardHeight = 0; // pixels that the on-screen keyboard covers; 0 while it is hidden
    bool HasFocus = true;
    bool StaysAwake = false; // keeps the display on without input; if false, the device's own setting applies
    float FrameSeconds = 0;  // real time since the last frame, so that controls also work while game time is paused

    Surroundings Atmosphere; // fog and fade colour for the views of all cameras

    Pointer Input;
    Painter Output;

    void SetSize(Vec2 size); // call this when the window has been resized; resets SafeArea to the whole screen
};

} // namespace Qz::Engine
