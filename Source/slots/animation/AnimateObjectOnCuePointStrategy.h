#pragma once
// Animates other objects when a clip reaches a cue point: the cue point "Lamp1_Shine" plays the state Shine on the
// object tagged Lamp1.
//
//     "Show": {"Type": "AnimateObjectOnCuePointStrategy", "Tags": {"AnimationObject": "Stage"},
//              "MetaData": {"CuePointTriggerNames": ["Lamp1_Shine"]}, "Strategies": {"SceneObjectsList": "Lamps"}}
//     "wait Show Play Opening", "call Show Reset"          Reset plays Idle on all objects in the list
#include "slots/animation/AnimationControllerStrategy.h"
#include "slots/strategies/SceneObjectListStrategy.h"

namespace ZodaDerira2::Strategies {

class AnimateObjectOnCuePointStrategy final : public AnimationControllerStrategy {
public:
    static void Describe(DescriptionOf<AnimateObjectOnCuePointStrategy>& type);

protected:
    void HandleCuePointStrategies(const std::string& text) override;

private:
    void Reset();

    Handle<SceneObjectListStrategy> SceneObjectsList;
    Handle<AAnimationCuePointCondition> CuePointsCondition; // null: all cue points are handled
    std::string IdleAnimationName = "Idle";
};

} // namespace ZodaDerira2::Strategies
