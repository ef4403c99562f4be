#include "slots/effects/Randomizer.h"

#include "engine/math/Hues.h"
#include "engine/templates/IgnoredKeys.h"
#include "engine/ui/DescribeComponent.h"
#include "slots/effects/Chance.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2 {

void RandomizerData::Describe(DescriptionOf<RandomizerData>& type) {
    using Self = RandomizerData;
    QZ_EACH(QZ_RECORD_FIELD, use, easeType, startDelay, minDelayBetween, maxDelayBetween, minDuration, maxDuration,
            typePingPong, typeSingle, typeSingleRepeater, randomnessPoint, vec3Min, vec3Max, vec3Variation)
    QZ_EACH(QZ_RECORD_FIELD, colorMin, colorMax, colorVariation, randomnessAnimation, randomnessParameterPoint,
            randomnessParameterRange, useClipDuration)
    type.Mark(IgnoredKeys{{"typeFullRange", "randomnessRange", "inputDuration"}});
}
void AnimatorChoices::Describe(DescriptionOf<AnimatorChoices>& type) {
    using Self = AnimatorChoices;
    QZ_EACH(QZ_RECORD_FIELD, potentialAnims, potentialParameterNames, potentialConditionFloats,
            potentialConditionFloatsTwo, potentialConditionInts, potentialConditionIntsTwo, potentialConditionBools)
    type.Mark(IgnoredKeys{{"potentialAnimDurations", "potentialConditionNames"}});
}
QZ_COMPONENT_IGNORING(Randomizer, Component,
                      (obj, positionRandomizerData, rotationRandomizerData, scaleRandomizerData, colorRandomizerData,
                       animatorRandomizerData, animatorModifierData),
                      "variationAmount")

static constexpr Randomizer::Modifiers cAll[] = {Randomizer::POSITION, Randomizer::ROTATION, Randomizer::SCALE,
                                                 Randomizer::COLOR, Randomizer::ANIMATOR};

static Vec4 ToVec4(Vec3 v) { return {v.x, v.y, v.z, 0}; }
static Vec4 ToVec4(const Color& c) { return {c.r, c.g, c.b, c.a}; }
static Color ToColor(Vec4 v) { return {v.x, v.y, v.z, v.w}; }

Vec4 Randomizer::Read(const SceneObject& object, Modifiers modifier) {
    const auto* graphic = object.Get<Graphic>();
    switch (modifier) {
    case POSITION: return ToVec4(LocalPosition(object));
    case ROTATION: return ToVec4(object.Place.turn);
    case SCALE: return {object.Place.scale.x, object.Place.scale.y, object.Place.depthScale, 0};
    case COLOR: return graphic ? ToVec4(graphic->_color) : Vec4{1, 1, 1, 1};
    case ANIMATOR: break;
    }
    return {};
}

void Randomizer::Write(SceneObject& object, Modifiers modifier, Vec4 value) {
    switch (modifier) {
    case POSITION: return SetLocalPosition(object, value.Xyz());
    case ROTATION: object.Place.turn = value.Xyz(); break;
    case SCALE:
        object.Place.scale = {value.x, value.y};
        object.Place.depthScale = value.z;
        break;
    case COLOR:
        if (auto* graphic = object.Get<Graphic>()) graphic->_color = ToColor(value);
        break;
    case ANIMATOR: break;
    }
}

void Randomizer::Enabled() {
    _targets.assign(obj.size(), {});
    for (size_t i = 0; i < obj.size(); ++i) StoreOriginals(i);
}

void Randomizer::StoreOriginals(size_t index) {
    Target& target = _targets[index];
    target.object = obj[index];
    if (!target.object) return;
    for (const Modifiers modifier : cAll) target.runs[modifier].original = Read(*target.object, modifier);
}

void Randomizer::Restore(Target& target) {
    if (!target.object) return;
    for (const Modifiers modifier : cAll) Write(*target.object, modifier, target.runs[modifier].original);
}

void Randomizer::Disabled() {
    for (Target& target : _targets) Restore(target);
}

void Randomizer::Update() {
    _targets.resize(obj.size());
    for (size_t i = 0; i < obj.size(); ++i) {
        if (_targets[i].object.Get() != obj[i].Get()) {
            Restore(_targets[i]);
            StoreOriginals(i);
        }
        if (!_targets[i].object) continue;
        for (const Modifiers modifier : cAll) UpdateRun(i, modifier);
    }
}

void Randomizer::UpdateRun(size_t target, Modifiers modifier) {
    const RandomizerData* const all[] = {&positionRandomizerData, &rotationRandomizerData, &scaleRandomizerData,
                                         &colorRandomizerData, &animatorRandomizerData};
    const RandomizerData& data = *all[modifier];
    SceneObject& object = *_targets[target].object;
    Run& run = _targets[target].runs[modifier];
    if (!data.use) { // while the modifier is off, the object's current value becomes the original
        if (run.isOn) Write(object, modifier, run.original);
        // When the modifier is enabled again, it continues with the next run.
        run = {.hasEnded = run.hasEnded || (run.passed && data.typeSingle),
               .wait = run.wait,
               .isToMax = run.isToMax,
               .original = Read(object, modifier)};
        return;
    }
    run.isOn = true;
    if (!run.wait) run.wait = data.startDelay;
    if (run.hasEnded) return;
    if (!run.passed) {
        if (run.waited < run.wait) {
            run.waited += GetWorld().FrameSeconds();
            return;
        }
        StartRun(target, modifier);
    }
    const bool isOver = *run.passed >= run.duration;
    const float t = isOver ? 1 : Evaluate(data.easeType, *run.passed / run.duration);
    if (modifier == COLOR)
        Write(object, modifier, ToVec4(LerpHue(ToColor(run.from), ToColor(run.to), t)));
    else if (modifier != ANIMATOR)
        Write(object, modifier,
              ToVec4(Lerp(run.from.Xyz(), run.to.Xyz(), modifier == ROTATION ? std::clamp(t, 0.0f, 1.0f) : t)));
    *run.passed += GetWorld().FrameSeconds();
    if (!isOver) return;
    run.passed.reset();
    run.waited = 0;
    run.hasEnded = data.typeSingle;
    if (data.minDelayBetween > 0 || data.maxDelayBetween > 0)
        run.wait = Between(SlotGame::Of(*this).Random, data.minDelayBetween, data.maxDelayBetween);
}

void Randomizer::StartRun(size_t target, Modifiers modifier) {
    const RandomizerData* const all[] = {&positionRandomizerData, &rotationRandomizerData, &scaleRandomizerData,
                                         &colorRandomizerData, &animatorRandomizerData};
    const RandomizerData& data = *all[modifier];
    Run& run = _targets[target].runs[modifier];
    run.passed = 0;
    run.duration = Between(SlotGame::Of(*this).Random, data.minDuration, data.maxDuration);
    run.from = data.typeSingleRepeater ? run.original : Read(*_targets[target].object, modifier);
    if (modifier == ANIMATOR)
        run.duration = ChangeAnimator(target, run, data);
    else
        run.to = ChooseEnd(run, modifier, data);
    run.isToMax = !run.isToMax;
}

Vec4 Randomizer::ChooseEnd(Run& run, Modifiers modifier, const RandomizerData& data) const {
    LCGRandom& random = SlotGame::Of(*this).Random;
    const bool isOnce = data.typeSingle || data.typeSingleRepeater;
    if (modifier == COLOR) {
        if (!data.typePingPong && !isOnce) return ToVec4(LerpHue(data.colorMin, data.colorMax, random.Float()));
        const Color aim = data.typePingPong && run.isToMax ? data.colorMax : data.colorMin;
        const Color other = data.typePingPong ? (run.isToMax ? data.colorMin : data.colorMax) : ToColor(run.from);
        const float share = data.colorVariation * 0.5f;
        const Color miss{(aim.r + other.r) * share, (aim.g + other.g) * share, (aim.b + other.b) * share,
                         (aim.a + other.a) * share};
        return ToVec4(LerpHue({aim.r - miss.r, aim.g - miss.g, aim.b - miss.b, aim.a - miss.a},
                              {aim.r + miss.r, aim.g + miss.g, aim.b + miss.b, aim.a + miss.a}, random.Float()));
    }
    Vec3 offset;
    if (data.typePingPong) {
        const Vec3 miss = (data.vec3Max - data.vec3Min) * (0.5f * data.vec3Variation);
        const Vec3 aim = run.isToMax ? data.vec3Max : data.vec3Min;
        offset = Between(random, aim - miss, aim + miss);
    } else if (isOnce && data.randomnessPoint) {
        offset = Between(random, data.vec3Min * (1 - data.vec3Variation), data.vec3Min * (1 + data.vec3Variation));
    } else {
        offset = Between(random, data.vec3Min, data.vec3Max);
    }
    return ToVec4(run.original.Xyz() + offset);
}

// Sets the chosen parameter. If `isRange` is true, its value is picked at random between the two configured ones. For
// integers, both ends are included.
void AnimatorChoices::SetParameter(Animator& animator, size_t chosen, bool isRange, LCGRandom& random) const {
    const std::string& name = potentialParameterNames[chosen];
    const auto parameter = animator.Controller() ? animator.Controller()->FindParameter(name) : std::nullopt;
    if (!parameter) return;
    const auto valueOf = [&](const auto& own, const std::vector<float>& shared) {
        if (chosen < own.size()) return static_cast<float>(own[chosen]);
        return chosen < shared.size() ? shared[chosen] : 0;
    };
    const auto between = [&](const auto& min, const auto& max) {
        const float from = valueOf(min, potentialConditionFloats);
        return std::pair(from, isRange ? valueOf(max, potentialConditionFloatsTwo) : from);
    };
    switch (animator.Controller()->Parameters[*parameter].type) {
    case AnimatorParameterType::Float: {
        const auto [from, to] = between(potentialConditionFloats, potentialConditionFloatsTwo);
        return animator.SetFloat(name, Between(random, from, to));
    }
    case AnimatorParameterType::Int: {
        const auto [from, to] = between(potentialConditionInts, potentialConditionIntsTwo);
        return animator.SetInteger(name, random.Range(static_cast<int32_t>(from), static_cast<int32_t>(to)));
    }
    case AnimatorParameterType::Bool:
        return animator.SetBool(name, valueOf(potentialConditionBools, potentialConditionFloats) != 0);
    case AnimatorParameterType::Trigger: return animator.SetTrigger(name);
    }
}

float Randomizer::ChangeAnimator(size_t target, Run& run, const RandomizerData& data) const {
    auto* animator = _targets[target].object->Get<Animator>();
    if (!animator || target >= animatorModifierData.size()) {
        QzLogger::LogWarning("Slots", "No Animator!");
        return run.duration;
    }
    const AnimatorChoices& choices = animatorModifierData[target];
    LCGRandom& random = SlotGame::Of(*this).Random;
    const auto choose = [&](size_t count) -> size_t {
        if (data.typePingPong) return (run.isToMax ? 1 : 0) % count;
        if (data.typeSingle || data.typeSingleRepeater) return 0;
        return static_cast<size_t>(random.Range(0, static_cast<int32_t>(count) - 1));
    };
    if (data.randomnessAnimation && !choices.potentialAnims.empty()) {
        const std::string& state = choices.potentialAnims[choose(choices.potentialAnims.size())];
        if (!PlayAnimation(animator, state)) return run.duration;
        const auto& clip = animator->Controller()->FindState(state)->clip;
        return data.useClipDuration && clip ? clip->Length : run.duration;
    }
    const auto& names = choices.potentialParameterNames;
    if (names.empty() || (!data.randomnessParameterPoint && !data.randomnessParameterRange)) return run.duration;
    choices.SetParameter(*animator, choose(names.size()), data.randomnessParameterRange, random);
    return 0;
}

} // namespace ZodaDerira2
