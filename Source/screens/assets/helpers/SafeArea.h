#pragma once
// Keeps the controls and texts of a screen clear of notches and rounded corners.
//
//     {"name": "Screen", "components": [{"type": "SafeAreaController", "profiles": [
//         {"name": "Tall phone", "mScreenSize": [1080, 2340], "mDeviceModelNames": ["^Tall \\d+"],
//          "portraitBorder": {"top": 88}}]}]}
//     {"name": "Buttons", "components": [{"type": "SafeAreaRectTransform", "sides": 15}]}         // below "Screen"
//
// A profile without device names applies to all other devices. If no profile matches, the screen's own safe area is
// used.
#include "engine/device/Device.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Screen.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

using Engine::ScreenOrientation;

// Flags for the screen edges to keep clear of.
enum class SafeAreaSides : int32_t {
    None = 0,
    Left = 1,
    Right = 2,
    Horizontal = 3,
    Top = 4,
    Bottom = 8,
    Vertical = 12,
    All = 15
};

struct SafeAreaProfile {
    static void Describe(DescriptionOf<SafeAreaProfile>& type);
    std::string name;
    Vec2 mScreenSize{1080, 1920};                                                             // in portrait
    std::vector<std::string> mDeviceModelNames;                                               // regular expressions
    Padding portraitBorder, portraitFlippedBorder, landscapeLeftBorder, landscapeRightBorder; // pixels
};

class SafeAreaController final : public Component {
public:
    static void Describe(DescriptionOf<SafeAreaController>& type);
    std::vector<SafeAreaProfile> profiles; // the last match is used

    // Uses the profile of another device until RemoveOverride() is called, to preview the screens on that device.
    void SetOverrideSafeArea(SafeAreaProfile profile, ScreenOrientation orientation);
    void RemoveOverride() { _override.reset(); }

    // Returns the safe part of the screen in normalised coordinates, from (0, 0) in the lower left corner to (1, 1).
    Rect Area(SafeAreaSides sides) const;

    void Created() override { DetectProfile(Engine::Device::ThisOne().Model); }
    void LateUpdate() override;
    void DetectProfile(const std::string& deviceModel);

private:
    ScreenOrientation GetOrientation() const;

    struct Override {
        SafeAreaProfile profile;
        ScreenOrientation orientation;
    };
    std::optional<SafeAreaProfile> _detected;
    ScreenOrientation _orientation = ScreenOrientation::Unknown; // orientation in the last frame
    std::optional<Override> _override;
};

// Makes its object fill the safe part of the screen.
class SafeAreaRectTransform final : public Component {
public:
    static void Describe(DescriptionOf<SafeAreaRectTransform>& type);
    int32_t sides = static_cast<int32_t>(SafeAreaSides::All);

    void Enabled() override { UpdateSafeArea(); }
    void LateUpdate() override { UpdateSafeArea(); } // the player may rotate the device
    void UpdateSafeArea();
};

// Draws the frame of another device around the screen, so that designers can preview the screen on that device.
class SafeAreaTestFrame final : public Component {
public:
    static void Describe(DescriptionOf<SafeAreaTestFrame>& type);
    Handle<Engine::Canvas> canvasScaler;
    Handle<SafeAreaController> safeArea;
    Handle<SceneObject> portraitFrame, portraitUpsideDownFrame, landscapeLeftFrame, landscapeRightFrame;

    void UpdateFrame(const SafeAreaProfile& profile, ScreenOrientation orientation);
};

} // namespace Brackwen::Client
