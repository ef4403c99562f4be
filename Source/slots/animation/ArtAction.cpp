#include "slots/animation/ArtAction.h"

#include "engine/frame/World.h"
#include "engine/templates/IgnoredKeys.h"
#include "slots/game/SlotGame.h"
#include "slots/scene/SceneObjects.h"

#include <cmath>

namespace ZodaDerira2 {

QZ_RECORD(TimeOrSpeed, timeSelected, time, speed)
QZ_ENUMERATION(SceneObjectOptions, ON, OFF, DURATION)
QZ_ENUMERATION(AnimateOptions, ANIMATE, CROSS_FADE, SETBOOL, SETINT, SETTRIGGER)

void TransformData::Describe(DescriptionOf<TransformData>& type) {
    using Self = TransformData;
    QZ_EACH(QZ_RECORD_FIELD, TransformToWaitTime, TransformToTimeOrSpeed, shouldTransformPos, shouldTransformRot,
            shouldTransformScale, tPosition, tRotation, tScale)
    type.Mark(IgnoredKeys{{"easeType", "useCurve", "ActionID"}});
}

void TagTransformData::Describe(DescriptionOf<TagTransformData>& type) {
    using Self = TagTransformData;
    QZ_EACH(QZ_RECORD_FIELD, tagComponent, TransformToWaitTime, TransformToTimeOrSpeed, easeType)
    type.Mark(IgnoredKeys{{"useCurve", "ActionID"}});
}

void ArtAction::Describe(DescriptionOf<ArtAction>& type) {
    using Self = ArtAction;
    QZ_EACH(QZ_RECORD_FIELD, goOptions, goDuration, foldoutAnim, spriteAnimator, animOptions, animationStateName,
            propertyName, crossFadeTime, boolValue, intValue)
    QZ_EACH(QZ_RECORD_FIELD, foldoutSprite, sprite, ColorTo, ColorToWaitTime, ColorToAnimateTime, foldoutTransform,
            foldoutTagComponent, transformData, tagTransformData, foldoutPart, particle, hasStartingColor,
            hasEmissionRate, startingColor, EmissionRate)
}

// Starts the tween. If it has neither a duration nor a delay, sets the final value immediately.
static void StartTween(SceneObject& object, Tween tween) {
    if (tween.seconds <= 0 && tween.delay <= 0) return tween.step(1);
    object.GetWorld()->Animations.Start(std::move(tween));
}

void ArtAction::Perform(SceneObject* object, std::optional<float> stagger) const {
    if (object) {
        object->SetActive(goOptions != SceneObjectOptions::OFF);
        if (goOptions == SceneObjectOptions::DURATION)
            object->GetWorld()->Animations.CallLater(object, goDuration, [object] { object->SetActive(false); });
    }
    if (spriteAnimator && foldoutAnim) Animate();
    if (sprite && foldoutSprite) {
        Tween fade = Toward(*sprite, &Graphic::_color, ColorTo, ColorToAnimateTime);
        fade.delay = ColorToWaitTime;
        fade.ease = Ease::Linear;
        StartTween(sprite->Owner(), std::move(fade));
    }
    if (object && foldoutTransform) Move(*object, stagger);
    if (object && foldoutTagComponent && !(foldoutTransform && transformData.shouldTransformPos)) MoveToTag(*object);
    if (particle && foldoutPart) {
        if (hasStartingColor) particle->_color = startingColor;
        if (hasEmissionRate) particle->_rate = static_cast<float>(EmissionRate);
    }
}

void ArtAction::Animate() const {
    switch (animOptions) {
    case AnimateOptions::ANIMATE: PlayAnimation(spriteAnimator.Get(), animationStateName); break;
    case AnimateOptions::CROSS_FADE:
        if (CanPlay(spriteAnimator.Get(), animationStateName))
            spriteAnimator->CrossFade(animationStateName, crossFadeTime);
        break;
    case AnimateOptions::SETBOOL: spriteAnimator->SetBool(propertyName, boolValue); break;
    case AnimateOptions::SETINT: spriteAnimator->SetInteger(propertyName, intValue); break;
    case AnimateOptions::SETTRIGGER: spriteAnimator->SetTrigger(propertyName); break;
    }
}

void ArtAction::Move(SceneObject& object, std::optional<float> stagger) const {
    const TransformData& data = transformData;
    const float timeScale = object.GetWorld()->GameTime.TimeScale;
    const float durationFactor = stagger && timeScale > 0 ? 1 / timeScale : 1;
    // The start value is read after the delay, because other code may change it in the meantime.
    const auto tweenTo = [&](Vec3 (*get)(const SceneObject&), void (*set)(SceneObject&, Vec3), Vec3 to, bool isRelative,
                             Ease ease) {
        const float seconds = data.TransformToTimeOrSpeed.SecondsFor(Length(to - get(object))) * durationFactor;
        const float delay = stagger.value_or(0) > 0 ? *stagger : data.TransformToWaitTime;
        StartTween(object, {.target = &object,
                            .seconds = seconds,
                            .delay = stagger && seconds <= 0 ? 0 : delay,
                            .ease = ease,
                            .step = [&object, get, set, to, isRelative, from = std::optional<Vec3>()](float t) mutable {
                                if (!from) from = get(object);
                                set(object, Lerp(*from, isRelative ? *from + to : to, t));
                            }});
    };
    if (data.shouldTransformPos) tweenTo(&LocalPosition, &SetLocalPosition, data.tPosition, false, Ease::Linear);
    if (data.shouldTransformRot)
        tweenTo([](const SceneObject& o) { return o.Place.turn; },
                [](SceneObject& o, Vec3 turn) { o.Place.turn = turn; }, data.tRotation, false, Ease::QuadraticOut);
    if (data.shouldTransformScale) {
        const auto get = [](const SceneObject& o) { return Vec3{o.Place.scale.x, o.Place.scale.y, 1}; };
        const bool isImmediate = data.TransformToTimeOrSpeed.SecondsFor(Length(data.tScale - get(object))) <= 0;
        tweenTo(
            get,
            [](SceneObject& o, Vec3 scale) {
                o.Place.scale = {scale.x, scale.y};
            },
            data.tScale, !isImmediate, Ease::Linear);
    }
}

void ArtAction::MoveToTag(SceneObject& object) const {
    const SceneObject* target = SlotGame::Of(object).Tags.Get(tagTransformData.tagComponent);
    if (!target) return;
    const float distance = Length(target->WorldPosition() - object.WorldPosition());
    StartTween(object, {.target = &object,
                        .seconds = tagTransformData.TransformToTimeOrSpeed.SecondsFor(distance),
                        .delay = tagTransformData.TransformToWaitTime,
                        .ease = Ease::Linear,
                        .step = [&object, goal = Handle<const SceneObject>(target), ease = tagTransformData.easeType,
                                 path = std::optional<std::pair<Vec3, Vec3>>()](float t) mutable {
                            if (!path && goal) path = {object.WorldPosition(), goal->WorldPosition()};
                            if (path) object.SetWorldPosition(Lerp(path->first, path->second, Evaluate(ease, t)));
                        }});
}

} // namespace ZodaDerira2
