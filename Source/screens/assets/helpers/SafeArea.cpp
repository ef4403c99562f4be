#include "screens/assets/helpers/SafeArea.h"

#include "core/logging/QzLogger.h"
#include "engine/ui/DescribeComponent.h"

#include <regex>

namespace Brackwen::Client {

using Core::QzLogger;

QZ_RECORD(SafeAreaProfile, name, mScreenSize, mDeviceModelNames, portraitBorder, portraitFlippedBorder,
          landscapeLeftBorder, landscapeRightBorder)
QZ_COMPONENT(SafeAreaController, Component, profiles)
QZ_COMPONENT(SafeAreaRectTransform, Component, sides)
QZ_COMPONENT(SafeAreaTestFrame, Component, canvasScaler, safeArea, portraitFrame, portraitUpsideDownFrame,
             landscapeLeftFrame, landscapeRightFrame)

static bool IsLandscape(ScreenOrientation orientation) { return orientation >= ScreenOrientation::LandscapeLeft; }

static Vec2 SizeOf(const SafeAreaProfile& profile, ScreenOrientation orientation) {
    const Vec2 size = profile.mScreenSize;
    return IsLandscape(orientation) ? Vec2{size.y, size.x} : size;
}

static const Padding& BorderOf(const SafeAreaProfile& profile, ScreenOrientation orientation) {
    switch (orientation) {
    case ScreenOrientation::PortraitUpsideDown: return profile.portraitFlippedBorder;
    case ScreenOrientation::LandscapeLeft: return profile.landscapeLeftBorder;
    case ScreenOrientation::LandscapeRight: return profile.landscapeRightBorder;
    default: return profile.portraitBorder;
    }
}

void SafeAreaController::DetectProfile(const std::string& deviceModel) {
    const auto matchesDevice = [&](const std::string& name) {
        return std::regex_search(deviceModel, std::regex(name));
    };
    const SafeAreaProfile* found = nullptr;
    const SafeAreaProfile* fallback = nullptr;
    for (const SafeAreaProfile& profile : profiles) {
        if (profile.mDeviceModelNames.empty()) fallback = &profile;
        if (deviceModel.empty() || std::ranges::none_of(profile.mDeviceModelNames, matchesDevice)) continue;
        QzLogger::LogNormal("SafeArea",
                            "SafeAreaController: Safe area override profile '{0}' found for deviceModel: {1}",
                            profile.name, deviceModel);
        found = &profile;
    }
    if (!found)
        QzLogger::LogNormal("SafeArea", "SafeAreaController: No Safe area override profile found for deviceModel: {0}",
                            deviceModel);
    if (!found) found = fallback;
    _detected = found ? std::optional(*found) : std::nullopt;
    const std::string source =
        found ? Format("{0} ({1}x{2})", found->name, found->mScreenSize.x, found->mScreenSize.y) : "System-Reported";
    QzLogger::LogNormal("SafeArea", "Auto-detected Safe Area Source: {0} Orientation: {1}", source,
                        _orientation = GetOrientation());
}

void SafeAreaController::LateUpdate() {
    const ScreenOrientation current = GetOrientation();
    if (current == _orientation) return;
    QzLogger::LogNormal("SafeArea", "Screen orientation changed from {0} to {1}, updating safe area rects.",
                        _orientation, current);
    _orientation = current;
}

// Derives the orientation from the screen's size if the device doesn't report it.
ScreenOrientation SafeAreaController::GetOrientation() const {
    const Screen& screen = Screen::Of(*this);
    if (screen.Orientation != ScreenOrientation::Unknown) return screen.Orientation;
    return screen.Size.x < screen.Size.y ? ScreenOrientation::Portrait : ScreenOrientation::LandscapeLeft;
}

void SafeAreaController::SetOverrideSafeArea(SafeAreaProfile profile, ScreenOrientation orientation) {
    _override = Override{std::move(profile), orientation};
}

Rect SafeAreaController::Area(SafeAreaSides sides) const {
    const Screen& screen = Screen::Of(*this);
    const ScreenOrientation orientation = _override ? _override->orientation : GetOrientation();
    const SafeAreaProfile* profile = _override ? &_override->profile : _detected ? &*_detected : nullptr;

    Vec2 size = screen.Size;
    const Rect& safe = screen.SafeArea;
    Padding border{safe.min.x, safe.min.y, size.x - safe.min.x - safe.size.x, size.y - safe.min.y - safe.size.y};
    if (profile) {
        size = SizeOf(*profile, orientation);
        border = BorderOf(*profile, orientation);
    }
    const auto inset = [sides](SafeAreaSides side, float pixels) {
        return static_cast<int32_t>(sides) & static_cast<int32_t>(side) ? pixels : 0;
    };
    const Vec2 min{inset(SafeAreaSides::Left, border.left), inset(SafeAreaSides::Bottom, border.bottom)};
    const Vec2 max{size.x - inset(SafeAreaSides::Right, border.right), size.y - inset(SafeAreaSides::Top, border.top)};
    const Vec2 unit{1 / size.x, 1 / size.y};
    return {min * unit, (max - min) * unit};
}

void SafeAreaRectTransform::UpdateSafeArea() {
    const auto* controller = Owner().GetAbove<SafeAreaController>();
    const Rect area = controller ? controller->Area(static_cast<SafeAreaSides>(sides)) : Rect{{0, 0}, {1, 1}};
    Placement& place = Owner().Place;
    place.anchorMin = area.min;
    place.anchorMax = area.min + area.size;
    place.position = place.size = {};
    place.scale = {1, 1};
}

void SafeAreaTestFrame::UpdateFrame(const SafeAreaProfile& profile, ScreenOrientation orientation) {
    if (canvasScaler) canvasScaler->_size = SizeOf(profile, orientation);
    if (safeArea) safeArea->SetOverrideSafeArea(profile, orientation);
    const std::pair<ScreenOrientation, Handle<SceneObject>&> frames[]{
        {ScreenOrientation::Portrait, portraitFrame},
        {ScreenOrientation::PortraitUpsideDown, portraitUpsideDownFrame},
        {ScreenOrientation::LandscapeLeft, landscapeLeftFrame},
        {ScreenOrientation::LandscapeRight, landscapeRightFrame}};
    for (const auto& [frameOrientation, frame] : frames)
        if (frame) frame->SetActive(frameOrientation == orientation);
}

} // namespace Brackwen::Client
