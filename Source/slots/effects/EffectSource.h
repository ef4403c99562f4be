#pragma once
// One value of another object, which an effect follows: where it is, what it says, what its animator has.
//
//     {"sourceObj": "Meter", "sourceType": "Value", "sourceValueOption": "TransformScaleX"}
//
//     if (const auto width = source.GetFloat()) …                                   // none if it has no such value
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
    std::optional<int32_t> GetInt() const;        // the nearest
    std::optional<std::string> GetString() const; // also the names of layers, and of a flag's parameter

    Handle<SceneObject> sourceObj;
    SourceType sourceType = SourceType::Bool; // which of the next two counts
    SourceBoolOption sourceBoolOption = SourceBoolOption::TransformActivity;
    SourceValueOption sourceValueOption = SourceValueOption::TransformPositionX;
    int32_t tempSourceObjCurrentParameterNameNumBool = 0;  // which flag of its animator
    int32_t tempSourceObjCurrentParameterNameNumValue = 0; // which number
};
void Describe(DescriptionOf<SourceObjData::SourceType>& type);
void Describe(DescriptionOf<SourceObjData::SourceBoolOption>& type);
void Describe(DescriptionOf<SourceObjData::SourceValueOption>& type);

} // namespace ZodaDerira2
