#pragma once
// A value of another object that controls an effect, such as the object's position, its text or an animator parameter.
//
//     {"sourceObj": "Meter", "sourceType": "Value", "sourceValueOption": "TransformScaleX"}
//
//     if (const auto width = source.GetFloat()) …                                   // empty if there is no such value
#include "slots/Names.h"

namespace ZodaDerira2 {

struct SourceObjData {
    enum class SourceType : int32_t { Bool, Value };
    enum class SourceBoolOption : int32_t { TransformActivity, AnimatorParameterBool };
    // clang-format off
    enum class SourceValueOption : int32_t {
        TransformPositionX, TransformPositionY, TransformPositionZ,
        WorldTransformPositionX, WorldTransformPositionY, WorldTransformPositionZ,
        TransformRotationX, TransformRotationY, TransformRotationZ, TransformScaleX, TransformScaleY, TransformScaleZ,
        ProjectLayer, SortingLayer, OrderInLayer, RichText, AnimatorParameterValue
    };
    // clang-format on
    static void Describe(DescriptionOf<SourceObjData>& type);

    std::optional<bool> GetBool() const;
    std::optional<float> GetFloat() const;
    std::optional<int32_t> GetInt() const;        // rounded
    std::optional<std::string> GetString() const; // the name if the value is a sorting layer or animator flag

    Handle<SceneObject> sourceObj;
    SourceType sourceType = SourceType::Bool; // selects sourceBoolOption or sourceValueOption
    SourceBoolOption sourceBoolOption = SourceBoolOption::TransformActivity;
    SourceValueOption sourceValueOption = SourceValueOption::TransformPositionX;
    int32_t tempSourceObjCurrentParameterNameNumBool = 0;  // index of the parameter among the animator's flags
    int32_t tempSourceObjCurrentParameterNameNumValue = 0; // index of the parameter among the animator's numbers
};
void Describe(DescriptionOf<SourceObjData::SourceType>& type);
void Describe(DescriptionOf<SourceObjData::SourceBoolOption>& type);
void Describe(DescriptionOf<SourceObjData::SourceValueOption>& type);

} // namespace ZodaDerira2
