#pragma once
// An action that is performed on a slot machine's art in response to an event. It can show, hide or move an object,
// play an animation, and change an image's colour or an effect's particles. All parts are optional.
//
//     {"go": "Lamp", "goOptions": "DURATION", "goDuration": 1.5,
//      "spriteAnimator": "Lamp:Animator", "animOptions": "ANIMATE", "animationStateName": "Glow",
//      "sprite": "Lamp:Image", "ColorTo": "#ffd34d", "ColorToAnimateTime": 0.3,
//      "foldoutTransform": true, "transformData": {"shouldTransformPos": true, "tPosition": [0, 80, 0],
//                                                  "TransformToTimeOrSpeed": {"time": 0.4}}}
//
// The flags that begin with "foldout" enable the individual parts.
#include "engine/animation/Animator.h"
#include "engine/ui/Particles.h"
#include "slots/scene/SlotEaseType.h"

namespace ZodaDerira2 {

struct TimeOrSpeed {
    static void Describe(DescriptionOf<TimeOrSpeed>& type);
    bool timeSelected = true;
    float time = 0;    // seconds
    int32_t speed = 0; // units per second

    float SecondsFor(float distance) const {
        if (timeSelected) return time;
        return distance > 0 ? distance / static_cast<float>(speed) : 0;
    }
};

struct TransformData {
    static void Describe(DescriptionOf<TransformData>& type);
    float TransformToWaitTime = 0;
    TimeOrSpeed TransformToTimeOrSpeed; // if omitted, the change is immediate
    bool shouldTransformPos = false, shouldTransformRot = false, shouldTransformScale = false;
    Vec3 tPosition, tRotation;
    Vec3 tScale{1, 1, 1}; // the new scale; added to the current scale unless the change is immediate
};

// Moves the object to the position of the object with the tag `tagComponent`.
struct TagTransformData {
    static void Describe(DescriptionOf<TagTransformData>& type);
    std::string tagComponent;
    float TransformToWaitTime = 0;
    TimeOrSpeed TransformToTimeOrSpeed;
    SlotEaseType easeType = SlotEaseType::Linear;
};

enum class SceneObjectOptions : int32_t { ON, OFF, DURATION };
enum class AnimateOptions : int32_t { ANIMATE, CROSS_FADE, SETBOOL, SETINT, SETTRIGGER };
void Describe(DescriptionOf<SceneObjectOptions>& type);
void Describe(DescriptionOf<AnimateOptions>& type);

struct ArtAction {
    static void Describe(DescriptionOf<ArtAction>& type);

    SceneObjectOptions goOptions = SceneObjectOptions::ON;
    float goDuration = 0;

    bool foldoutAnim = true;
    Handle<Animator> spriteAnimator;
    AnimateOptions animOptions = AnimateOptions::ANIMATE;
    std::string animationStateName, propertyName;
    float crossFadeTime = 0;
    bool boolValue = false;
    int32_t intValue = 0;

    bool foldoutSprite = true;
    Handle<Graphic> sprite;
    Color ColorTo;
    float ColorToWaitTime = 0, ColorToAnimateTime = 0;

    bool foldoutTransform = false, foldoutTagComponent = false;
    TransformData transformData;
    TagTransformData tagTransformData;

    bool foldoutPart = true;
    Handle<Particles> particle;
    bool hasStartingColor = false, hasEmissionRate = false;
    Color startingColor;
    int32_t EmissionRate = -1;

    // DA2AnimateEvent passes the object's delay in seconds as `stagger`. If `stagger` is given, the transform's change
    // - is delayed by `stagger` instead of its own wait time, unless `stagger` is 0
    // - isn't delayed at all if it has no duration
    // - has its duration divided by the game's time scale.
    void Perform(SceneObject* object, std::optional<float> stagger = {}) const;

private:
    void Animate() const;
    void Move(SceneObject& object, std::optional<float> stagger) const;
    void MoveToTag(SceneObject& object) const;
};

} // namespace ZodaDerira2
