#pragma once
// Repeatedly moves, rotates, scales or tints objects at random, or plays random animations on them.
//
//     {"type": "Randomizer", "obj": ["Leaf0", "Leaf1"],
//      "positionRandomizerData": {"use": true, "vec3Min": [-20, -8, 0], "vec3Max": [20, 8, 0], "easeType": "SineEaseInOut"},
//      "colorRandomizerData": {"use": true, "typePingPong": true, "colorMin": "#80a040", "colorMax": "#c0e060"},
//      "animatorRandomizerData": {"use": true, "maxDelayBetween": 4},
//      "animatorModifierData": [{"potentialAnims": ["Wave", "Nod"]}]}                          one for each object
//
// Each run has a random duration. It changes an object from its current state to a random offset from its original
// state. Disabling the Randomizer restores all objects.
#include "core/random/LCGRandom.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Canvas.h"
#include "slots/effects/EaseType.h"

namespace ZodaDerira2 {

struct RandomizerData {
    static void Describe(DescriptionOf<RandomizerData>& type);
    bool use = false;
    EaseType easeType = EaseType::Linear;
    float startDelay = 0;                           // seconds before the first run
    float minDelayBetween = 0, maxDelayBetween = 0; // seconds before later runs; if both are 0, startDelay is used
    float minDuration = 1, maxDuration = 3;

    // By default, each run ends at a random value in the range. The next three flags change this.
    bool typePingPong = false;       // runs end alternately at the two ends of the range
    bool typeSingle = false;         // runs only once
    bool typeSingleRepeater = false; // every run starts from the original value
    bool randomnessPoint = true;     // typeSingle and typeSingleRepeater end at vec3Min instead of a random value

    Vec3 vec3Min, vec3Max;   // offsets; in degrees for rotations
    float vec3Variation = 0; // random deviation from the end of a run, as a share
    Color colorMin{1, 1, 1, 0}, colorMax;
    float colorVariation = 0;

    bool randomnessAnimation = true;                                         // plays states; if false, sets parameters
    bool randomnessParameterPoint = false, randomnessParameterRange = false; // sets a fixed value, or a random one
    bool useClipDuration = true;                                             // runs last as long as the state's clip
};

// The animator states and parameters from which the Randomizer chooses for one object.
struct AnimatorChoices {
    static void Describe(DescriptionOf<AnimatorChoices>& type);
    std::vector<std::string> potentialAnims;          // names of states
    std::vector<std::string> potentialParameterNames; // their values are in the vectors below; flags are 0 or 1
    std::vector<float> potentialConditionFloats, potentialConditionFloatsTwo;
    std::vector<int32_t> potentialConditionInts, potentialConditionIntsTwo; // replace the floats for integer parameters
    std::vector<int32_t> potentialConditionBools;                           // replace the floats for flags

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
        bool isOn = false, hasEnded = false; // hasEnded: the modifier never runs again
        std::optional<float> wait;           // seconds before the next run; empty until the modifier is first enabled
        float waited = 0;
        std::optional<float> passed; // only set during a run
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
    void StoreOriginals(size_t index);
    void Restore(Target& target);
    void UpdateRun(size_t target, Modifiers modifier);
    void StartRun(size_t target, Modifiers modifier);
    Vec4 ChooseEnd(Run& run, Modifiers modifier, const RandomizerData& data) const;
    float ChangeAnimator(size_t target, Run& run, const RandomizerData& data) const; // returns the run's duration

    std::vector<Handle<SceneObject>> obj;
    RandomizerData positionRandomizerData, rotationRandomizerData, scaleRandomizerData, colorRandomizerData,
        animatorRandomizerData;
    std::vector<AnimatorChoices> animatorModifierData;
    std::vector<Target> _targets;
};

} // namespace ZodaDerira2
