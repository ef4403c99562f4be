#pragma once
// A bar that slides onto the screen and off it.
//
//     {"type": "HUDItem", "showingPosition": [0, -90], "visiblePosition": [0, 0], "hidingPosition": [0, -90]}
//
//     bar.Show(HUDItem::cInterval);
//     bar.Hide(HUDItem::cInterval, [] { … });              // called once it is away
//     bar:Hide(function() … end, 0.25)                     -- the same in scripts, also with nil
#include "engine/frame/Tweens.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class LuaValue;

class HUDItem final : public Component {
public:
    static void Describe(DescriptionOf<HUDItem>& type);
    static constexpr float cInterval = 0.25f; // seconds; the bar moves for half of them

    void Show(float interval);
    void Hide(float interval, std::function<void()> done = {}); // 0 moves it away immediately, and doesn't call `done`
    bool IsShown() const noexcept { return _isShown; }          // also true while it slides in

private:
    void HideThen(const Ref<LuaValue>& callback, float interval); // for scripts
    void MoveTo(Vec3 position, float seconds, Ease ease, std::function<void()> done);
    void CallWhenHidden();

    bool ToggleActivenessWhenChangingState = true; // it isn't active while it is away
    Vec3 showingPosition, visiblePosition, hidingPosition;
    bool _isShown = false;
    TweenId _moving;
    std::vector<std::function<void()>> _whenHidden; // `done` of the running Hide(), and of those that it has replaced
};

} // namespace ZodaDerira2
