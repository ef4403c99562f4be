#include "slots/effects/EffectsUtilityTool.h"

#include "engine/templates/IgnoredKeys.h"
#include "slots/scene/SceneObjects.h"

#include <cmath>

namespace ZodaDerira2 {

QZ_ENUMERATION(EffectsUtilityTool::AdjustValueOption, Add, Subtract, Multiply)
QZ_ENUMERATION(EffectsUtilityTool::AdjustValueType, Vector3, X, Y, Z)
QZ_ENUMERATION(EffectsUtilityTool::SyncOption, AllApplicableOptionsSelectedAbove, ChosenSingleOption)

void EffectsUtilityTool::Describe(DescriptionOf<EffectsUtilityTool>& type) {
    using Self = EffectsUtilityTool;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, obj, globalModeSet, globalModeAdjust, globalModeSync, syncOption, sourceObjData,
            enableTransforming, updateTransformingEveryFrame, resetTransformingOnDisable, transformingWorldSpace,
            useTransformActivity, useTransformPosition, useTransformRotation, useTransformScale)
    QZ_EACH(QZ_RECORD_FIELD, transformingActivity, transformingPosition, transformingRotation, transformingScale,
            adjustOptionTransformPosition, adjustOptionTransformRotation, adjustOptionTransformScale,
            adjustOptionTransformPositionType, adjustOptionTransformRotationType, adjustOptionTransformScaleType,
            adjustOptionTransformPositionValue, adjustOptionTransformRotationValue, adjustOptionTransformScaleValue)
    type.Mark(IgnoredKeys{{"adjustOptionTransformActivity", "adjustOptionTransformActivityValue"}});
}

// Applies a change to an object's placement in world coordinates, by temporarily making the object a child of the root.
static void ChangeInWorldSpace(SceneObject& object, const std::function<void(Placement&)>& change) {
    SceneObject* parent = object.Parent();
    const size_t index = object.Index();
    object.SetParent(&object.GetWorld()->Root(), SIZE_MAX, Keep::WorldPlace);
    change(object.Place);
    object.SetParent(parent, index, Keep::WorldPlace);
}

static Vec3 ScaleOf(const Matrix& matrix) {
    const auto length = [](Vec4 v) { return std::sqrt(Dot(v.Xyz(), v.Xyz())); };
    return {length(matrix.x), length(matrix.y), length(matrix.z)};
}

EffectsUtilityTool::Transform EffectsUtilityTool::Read(const SceneObject& object) const {
    const Placement& place = object.Place;
    if (!transformingWorldSpace)
        return {
            LocalPosition(object), place.turn, {place.scale.x, place.scale.y, place.depthScale}, object.IsActiveSelf()};
    const Matrix toWorld = object.ToWorld();
    return {object.WorldPosition(), toWorld.Angles(), ScaleOf(toWorld), object.IsActiveSelf()};
}

void EffectsUtilityTool::Write(SceneObject& object, const Transform& transform) const {
    const auto change = [&](Placement& place) {
        if (useTransformRotation) place.turn = transform.turn;
        if (useTransformScale) {
            place.scale = {transform.scale.x, transform.scale.y};
            place.depthScale = transform.scale.z;
        }
    };
    if (!transformingWorldSpace)
        change(object.Place);
    else if (useTransformRotation || useTransformScale)
        ChangeInWorldSpace(object, change);
    if (useTransformPosition) {
        if (transformingWorldSpace)
            object.SetWorldPosition(transform.position);
        else
            SetLocalPosition(object, transform.position);
    }
    if (useTransformActivity) object.SetActive(transform.isActive);
}

void EffectsUtilityTool::Enabled() {
    _isDone = false;
    _originals.clear();
    for (const auto& object : obj) {
        _originals.push_back(object ? Read(*object) : Transform());
        if (object) _originals.back().scale = LocalScale(*object); // local, because the parent may still be growing
    }
}

void EffectsUtilityTool::Update() {
    if (!enableTransforming || obj.empty() || (_isDone && !updateTransformingEveryFrame)) return;
    _isDone = true;
    for (const auto& object : obj)
        if (object) Apply(*object);
}

void EffectsUtilityTool::Disabled() {
    const bool hasMode = globalModeSet || globalModeAdjust || globalModeSync;
    if (!enableTransforming || !resetTransformingOnDisable || !hasMode) return;
    for (size_t i = 0; i < std::min(_originals.size(), obj.size()); ++i) {
        if (!obj[i]) continue;
        Write(*obj[i], _originals[i]);
        if (useTransformScale) SetLocalScale(*obj[i], _originals[i].scale);
    }
}

std::array<EffectsUtilityTool::Part, 3> EffectsUtilityTool::Parts() const {
    return {{{useTransformPosition, &Transform::position, transformingPosition, adjustOptionTransformPosition,
              adjustOptionTransformPositionType, adjustOptionTransformPositionValue},
             {useTransformRotation, &Transform::turn, transformingRotation, adjustOptionTransformRotation,
              adjustOptionTransformRotationType, adjustOptionTransformRotationValue},
             {useTransformScale, &Transform::scale, transformingScale, adjustOptionTransformScale,
              adjustOptionTransformScaleType, adjustOptionTransformScaleValue}}};
}

void EffectsUtilityTool::Apply(SceneObject& object) const {
    const SceneObject* source = sourceObjData.empty() ? nullptr : sourceObjData[0].sourceObj.Get();
    const bool isSync = !globalModeSet && !globalModeAdjust && globalModeSync;
    if (isSync && !source) return;
    Transform transform = Read(object);
    for (const Part& part : Parts())
        if (part.isUsed) transform.*part.value = Change(part, transform, source);
    if (globalModeSet)
        transform.isActive = transformingActivity;
    else if (globalModeAdjust)
        transform.isActive = !transform.isActive;
    else if (isSync)
        transform.isActive = syncOption == SyncOption::AllApplicableOptionsSelectedAbove
                                 ? source->IsActiveSelf()
                                 : sourceObjData[0].GetBool().value_or(transform.isActive);
    Write(object, transform);
}

Vec3 EffectsUtilityTool::Change(const Part& part, const Transform& now, const SceneObject* source) const {
    const Vec3 before = now.*part.value;
    if (globalModeSet) return part.wanted;
    Vec3 after = before;
    if (globalModeAdjust) {
        const Vec3 by = part.operand;
        switch (part.option) {
        case AdjustValueOption::Add: after = before + by; break;
        case AdjustValueOption::Subtract: after = before - by; break;
        case AdjustValueOption::Multiply: after = {before.x * by.x, before.y * by.y, before.z * by.z}; break;
        }
    } else if (globalModeSync && syncOption == SyncOption::AllApplicableOptionsSelectedAbove) {
        after = Read(*source).*part.value;
    } else if (const auto value = globalModeSync ? sourceObjData[0].GetFloat() : std::nullopt) {
        after = {*value, *value, *value};
    }
    const auto changes = [&](AdjustValueType only) {
        return part.type == AdjustValueType::Vector3 || part.type == only;
    };
    return {changes(AdjustValueType::X) ? after.x : before.x, changes(AdjustValueType::Y) ? after.y : before.y,
            changes(AdjustValueType::Z) ? after.z : before.z};
}

} // namespace ZodaDerira2
