#pragma once
// Lets objects move, turn, grow, change their colour or play animations at random, again and again.
//
//     {"type": "Randomizer", "obj": ["Leaf0", "Leaf1"],
//      "positionRandomizerData": {"use": true, "vec3Min": [-20, -8, 0], "vec3Max": [20, 8, 0], "easeType": "SineEaseInOut"},
//      "colorRandomizerData": {"use": true, "typePingPong": true, "colorMin": "#80a040", "colorMax": "#c0e060"},
//      "animatorRandomizerData": {"use": true, "maxDelayBetween": 4},
//      "animatorModifierData": [{"potentialAnims": ["Wave", "Nod"]}]}                          for each of the objects
//
// Each run takes a random time. It leads from where the object is to a random offset from its original place. All
// objects return there when the Randomizer is disabled.
#include "core/random/LCGRandom.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Canvas.h"
#include "slots/effects/EaseType.h"

namespace ZodaDerira2 {

struct RandomizerData {
    static void Describe(DescriptionOf<RandomizerData>& type);
    bool use = false;
    EaseType easeType = EaseType::Linear;
    float startDelay = 0;                           // seconds, before the first run
    float minDelayBetween = 0, maxDelayBetween = 0; // before later runs; startDelay if both are 0
    float minDuration = 1, maxDuration = 3;

    // Each run ends anywhere in the range, unless one of the next three is set.
    bool typePingPong = false;       // alternately at the two ends of the range
    bool typeSingle = false;         // once
    bool typeSingleRepeater = false; // always starts from the original place
    bool randomnessPoint = true;     // typeSingle and typeSingleRepeater end at vec3Min, else anywhere

    Vec3 vec3Min, vec3Max;   // offsets; a turn's are degrees
    float vec3Variation = 0; // how far it may miss an end, as a share
    Color colorMin{1, 1, 1, 0}, colorMax;
    float colorVariation = 0;

    bool randomnessAnimation = true;                                         // plays a state, else sets a parameter
    bool randomnessParameterPoint = false, randomnessParameterRange = false; // sets a fixed value, or one in a range
    bool useClipDuration = true;                                             // runs last as long as the state's clip
};

// The choices for the animator of one object.
struct AnimatorChoices {
    static void Describe(DescriptionOf<AnimatorChoices>& type);
    std::vector<std::string> potentialAnims;          // states
    std::vector<std::string> potentialParameterNames; // with a value for each, a flag being 0 or 1
    std::vector<float> potentialConditionFloats, potentialConditionFloatsTwo;
    std::vector<int32_t> potentialConditionInts, potentialConditionIntsTwo; // replace those above for whole numbers
    std::vector<int32_t> potentialConditionBools;                           // replace those above for flags

    void SetParameter(Animator& animator, size_t chosen, bool isRange, LCGRandom& random) const;
};

class Randomizer final : public Component {
public:
    enum Modifiers : int32_t { POSITION, ROTATION, SCALE, COLOR, ANIMATOR };

    static void Describe(DescriptionOf<Randomizer>& type);
    void Enabled() override;
    void Update() override;
    void Disabled() override;

private:
    struct Run {
        bool isOn = false, hasEnded = false; // hasEnded: never starts again
        std::optional<float> wait;           // before the next run; empty: it has never been on
        float waited = 0;
        std::optional<float> passed; // while it runs
        float duration = 0;
        Vec4 from, to;
        bool isToMax = false; // the direction of typePingPong
        Vec4 original;
    };
    struct Target {
        Handle<SceneObject> object;
        Run runs[5];
    };
    static Vec4 Read(const SceneObject& object, Modifiers modifier);
    static void Write(SceneObject& object, Modifiers modifier, Vec4 value);
    void Take(size_t index);
    void Restore(Target& target);
    void Step(size_t target, Modifiers modifier);
    void Begin(size_t target, Modifiers modifier);
    Vec4 FindEnd(Run& run, Modifiers modifier, const RandomizerData& data) const;
    float ChangeAnimator(size_t target, Run& run, const RandomizerData& data) const; // returns how long that takes

    std::vector<Handle<SceneObject>> obj;
    RandomizerData positionRandomizerData, rotationRandomizerData, scaleRandomizerData, colorRandomizerData,
        animatorRandomizerData;
    std::vector<AnimatorChoices> animatorModifierData;
    std::vector<Target> _targets;
};

} // namespace ZodaDerira2
