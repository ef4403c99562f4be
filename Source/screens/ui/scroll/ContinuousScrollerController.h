#pragma once
// Scrolls elements to the middle of the view when they request it. If several do so in the same frame, scrolls to their
// average position.
//
//     Owner().GetAbove<ContinuousScrollerController>()->RequestCentering(Owner());
#include "engine/ui/ScrollView.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class ContinuousScrollerController final : public Component {
public:
    static void Describe(DescriptionOf<ContinuousScrollerController>& type);

    bool IsAnimated = false;
    float AnimateTime = 0;          // seconds
    Handle<ScrollView> _scrollRect; // null: the ScrollView on the same object

    void RequestCentering(SceneObject& target) { _targets.emplace_back(&target); }
    void LateUpdate() override;

private:
    std::vector<Handle<SceneObject>> _targets;
    TweenId _tween;
};

// Returns the scroll position, from 0 to 1 on both axes, at which the target is as close to the middle of the view as
// possible.
Vec2 GetTargetNormalizedPosition(const ScrollView& view, const SceneObject& target);

} // namespace Brackwen::Client
