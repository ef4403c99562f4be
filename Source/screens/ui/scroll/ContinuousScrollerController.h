#pragma once
// Brings elements of a scroll view into view when they ask for it; of several in one frame, their middle.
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
    Handle<ScrollView> _scrollRect; // or else the one on its object

    void RequestCentering(SceneObject& target) { _targets.emplace_back(&target); }
    void LateUpdate() override;

private:
    std::vector<Handle<SceneObject>> _targets;
    TweenId _tween;
};

// Where the view must stand to have the target in its middle, as far as it can go: both from 0 to 1.
Vec2 GetTargetNormalizedPosition(const ScrollView& view, const SceneObject& target);

} // namespace Brackwen::Client
