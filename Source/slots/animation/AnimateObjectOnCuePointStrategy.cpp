#include "slots/animation/AnimateObjectOnCuePointStrategy.h"

#include "runtime/text/Strings.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(AnimateObjectOnCuePointStrategy, AnimationControllerStrategy,
            (SceneObjectsList, CuePointsCondition, IdleAnimationName), (Reset))

void AnimateObjectOnCuePointStrategy::Reset() {
    if (!SceneObjectsList) return;
    for (const auto& object : SceneObjectsList->SceneObjects)
        if (object) PlayAnimation(object->Get<Animator>(), IdleAnimationName);
}

void AnimateObjectOnCuePointStrategy::HandleCuePointStrategies(const std::string& text) {
    if (!SceneObjectsList || (CuePointsCondition && !CuePointsCondition->ShouldHandleCuePoint(text))) return;
    const auto parts = Split(text, '_');
    if (parts.size() < 2) return QzLogger::LogError("Slots", "Not enought parameters in cue point for object state");
    const auto hasTag = [&](const auto& object) {
        const auto* tag = object ? object->template Get<TagComponent>() : nullptr;
        return tag && tag->Tag == parts[0];
    };
    const auto found = std::ranges::find_if(SceneObjectsList->SceneObjects, hasTag);
    auto* animator = found == SceneObjectsList->SceneObjects.end() ? nullptr : (*found)->Get<Animator>();
    if (!animator)
        return QzLogger::LogError("Slots", "No object or animator found for string [{0}]", std::string(parts[0]));
    PlayAnimation(animator, std::string(parts[1]));
}

} // namespace ZodaDerira2::Strategies
