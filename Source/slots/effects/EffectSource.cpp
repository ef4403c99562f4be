#include "slots/effects/EffectSource.h"

#include "engine/animation/Animator.h"
#include "engine/ui/Label.h"
#include "runtime/text/Format.h"
#include "runtime/text/Parse.h"
#include "slots/effects/SortingLayer.h"
#include "slots/scene/SceneObjects.h"

#include <cmath>

namespace ZodaDerira2 {

using Option = SourceObjData::SourceValueOption;

QZ_ENUMERATION(SourceObjData::SourceType, Bool, Value)
QZ_ENUMERATION(SourceObjData::SourceBoolOption, TransformActivity, AnimatorParameterBool)
QZ_ENUMERATION(SourceObjData::SourceValueOption, TransformPositionX, TransformPositionY, TransformPositionZ,
               WorldTransformPositionX, WorldTransformPositionY, WorldTransformPositionZ, TransformRotationX,
               TransformRotationY, TransformRotationZ, TransformScaleX, TransformScaleY, TransformScaleZ, ProjectLayer,
               SortingLayer, OrderInLayer, RichText, AnimatorParameterValue)
QZ_RECORD(SourceObjData, sourceObj, sourceType, sourceBoolOption, sourceValueOption,
          tempSourceObjCurrentParameterNameNumBool, tempSourceObjCurrentParameterNameNumValue)

// Returns the name of the animator's flag with this index, or of its number with this index if `isFlag` is false.
// Returns null if there is none.
static const std::string* FindParameter(const Animator* animator, bool isFlag, int32_t index) {
    if (!animator || !animator->Controller()) return nullptr;
    for (const auto& [name, type] : animator->Controller()->Parameters) {
        const bool isCounted = isFlag ? type == AnimatorParameterType::Bool
                                      : type == AnimatorParameterType::Float || type == AnimatorParameterType::Int;
        if (isCounted && index-- == 0) return &name;
    }
    return nullptr;
}

std::optional<bool> SourceObjData::GetBool() const {
    if (!sourceObj || sourceType != SourceType::Bool) return {};
    if (sourceBoolOption == SourceBoolOption::TransformActivity) return sourceObj->IsActiveSelf();
    const auto* animator = sourceObj->Get<Animator>();
    const std::string* name = FindParameter(animator, true, tempSourceObjCurrentParameterNameNumBool);
    return name ? std::optional(animator->GetBool(*name)) : std::nullopt;
}

std::optional<float> SourceObjData::GetFloat() const {
    if (!sourceObj || sourceType != SourceType::Value) return {};
    const SceneObject& object = *sourceObj;
    if (sourceValueOption <= Option::TransformScaleZ) {
        const Vec3 all[] = {LocalPosition(object),
                            object.WorldPosition(),
                            object.Place.turn,
                            {object.Place.scale.x, object.Place.scale.y, object.Place.depthScale}};
        const auto option = static_cast<size_t>(sourceValueOption);
        const Vec3& chosen = all[option / 3];
        return option % 3 == 0 ? chosen.x : option % 3 == 1 ? chosen.y : chosen.z;
    }
    const auto* graphic = object.Get<Graphic>();
    const auto* label = object.Get<Label>();
    const auto* animator = object.Get<Animator>();
    switch (sourceValueOption) {
    case Option::ProjectLayer: return static_cast<float>(object.Layer);
    case Option::SortingLayer:
        return graphic ? std::optional(static_cast<float>(GetSortingPlace(graphic->_order).layer + 1)) : std::nullopt;
    case Option::OrderInLayer:
        return graphic ? std::optional(static_cast<float>(GetSortingPlace(graphic->_order).order)) : std::nullopt;
    case Option::RichText: return label ? TryParse<float>(label->_text) : std::nullopt;
    default: break;
    }
    const std::string* name = FindParameter(animator, false, tempSourceObjCurrentParameterNameNumValue);
    if (!name) return {};
    const size_t parameter = *animator->Controller()->FindParameter(*name);
    const bool isWhole = animator->Controller()->Parameters[parameter].type == AnimatorParameterType::Int;
    return isWhole ? static_cast<float>(animator->GetInteger(*name)) : animator->GetFloat(*name);
}

std::optional<int32_t> SourceObjData::GetInt() const {
    const auto number = GetFloat();
    return number ? std::optional(static_cast<int32_t>(std::nearbyint(*number))) : std::nullopt;
}

std::optional<std::string> SourceObjData::GetString() const {
    if (!sourceObj) return {};
    if (sourceType == SourceType::Bool) {
        if (sourceBoolOption == SourceBoolOption::TransformActivity) return {};
        const std::string* name =
            FindParameter(sourceObj->Get<Animator>(), true, tempSourceObjCurrentParameterNameNumBool);
        return name ? std::optional(*name) : std::nullopt;
    }
    const auto* label = sourceObj->Get<Label>();
    if (sourceValueOption == Option::RichText) return label ? std::optional(label->_text) : std::nullopt;
    const auto number = GetFloat();
    if (!number) return {};
    if (sourceValueOption == Option::SortingLayer)
        for (const Enumerator& layer : TypeOf<ZodaDerira2::SortingLayer>().Enumerators())
            if (layer.value + 1 == static_cast<int64_t>(*number)) return layer.name;
    return Format("{0}", *number);
}

} // namespace ZodaDerira2
