#include "screens/ui/scroll/ContinuousScrollerController.h"

#include "engine/ui/Layout.h"

namespace Brackwen::Client {

void ContinuousScrollerController::Describe(DescriptionOf<ContinuousScrollerController>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("Animate", &ContinuousScrollerController::IsAnimated);
    type.Field("AnimateTime", &ContinuousScrollerController::AnimateTime);
    type.Field("_scrollRect", &ContinuousScrollerController::_scrollRect);
}

void ContinuousScrollerController::LateUpdate() {
    const std::vector<Handle<SceneObject>> targets = std::exchange(_targets, {});
    ScrollView* const view = _scrollRect ? _scrollRect.Get() : Owner().Get<ScrollView>();
    if (!view || !view->_content || targets.empty()) return;
    LayOutNow(view->Owner());
    Vec2 sum;
    float count = 0;
    for (const Handle<SceneObject>& target : targets) {
        if (!target) continue;
        sum = sum + GetTargetNormalizedPosition(*view, *target);
        ++count;
    }
    if (count == 0) return;
    const Vec2 to = sum * (1 / count);
    GetWorld().Animations.Stop(_tween);
    if (!IsAnimated) return view->SetNormalized(to);
    _tween = GetWorld().Animations.Start(
        {.target = view, .seconds = AnimateTime, .step = [view, from = view->Normalized(), to](float t) {
             view->SetNormalized(Lerp(from, to, t));
         }});
}

Vec2 GetTargetNormalizedPosition(const ScrollView& view, const SceneObject& target) {
    const Vec2 range = AreaInParent(*view._content).size - view.Owner().Area.size, now = view.Normalized();
    const std::optional<Matrix> toView = view.Owner().ToWorld().Inverse();
    if (!toView) return now;
    const Vec3 at = target.WorldPosition();
    const Vec4 offset = *toView * Vec4{at.x, at.y, at.z, 1}; // in the view's own coordinates, unaffected by its scale
    const auto scrolled = [](float present, float off, float length) {
        return length > 0 ? std::clamp(present + off / length, 0.0f, 1.0f) : present;
    };
    return {scrolled(now.x, offset.x, range.x), scrolled(now.y, offset.y, range.y)};
}

} // namespace Brackwen::Client
