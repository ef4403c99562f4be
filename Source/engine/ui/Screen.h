#pragma once
// The screen on which a world shows itself, with what its player does there. It stands on the world's root, where all
// that needs it finds it:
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
    bool IsPhone;             // or a tablet; tests say so
    float KeyboardHeight = 0; // of the phone's keyboard, while it shows
    bool HasFocus = true;
    bool StaysAwake = false; // also while nobody touches it; else the device's own setting holds
    float FrameSeconds = 0;  // since the last frame, in real time: what a player touches doesn't stand still in a pause

    Surroundings Around; // of what cameras show

    Pointer Input;
    Painter Output;

    void SetSize(Vec2 size); // of a window that changed; all of it is safe until someone says otherwise
};

} // namespace Qz::Engine
