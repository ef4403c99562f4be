#pragma once
// A bar that slides on and off the screen.
//
//     {"type": "HUDItem", "showingPosition": [0, -90], "visiblePosition": [0, 0], "hidingPosition": [0, -90]}
//
//     bar.Show(HUDItem::cInterval);
//     bar.Hide(HUDItem::cInterval, [] { … });              // called once the bar is hidden
//     bar:Hide(function() … end, 0.25)                     -- the same in scripts; the function may be nil
#include "engine/frame/Tweens.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class LuaValue;

class HUDItem final : public Component {
public:
    static void Describe(DescriptionOf<HUDItem>& type);
    static constexpr float cInterval = 0.25f; // seconds; the movement takes half of this time

    void Show(float interval);
    // Moves the bar away immediately if `interval` is 0. In this case, or if the bar isn't active, `done` isn't called.
    void Hide(float interval, std::function<void()> done = {});
    bool IsShown() const noexcept { return _isShown; } // already true while the bar slides in

private:
    void HideThen(const Ref<LuaValue>& callback, float interval); // for scripts
    void MoveTo(Vec3 position, float seconds, Ease ease, std::function<void()> done);
    void CallHideCallbacks();

    bool ToggleActivenessWhenChangingState = true; // whether the object is deactivated while the bar is hidden
    Vec3 showingPosition, visiblePosition, hidingPosition;
    bool _isShown = false;
    TweenId _moving;
    // The callbacks of the running Hide(), and of earlier calls that it replaced.
    std::vector<std::function<void()>> _hideCallbacks;
};

} // namespace ZodaDerira2
