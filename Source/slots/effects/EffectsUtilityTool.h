#pragma once
// Sets, adjusts or synchronizes the position, rotation, scale and visibility of other objects.
//
//     {"type": "EffectsUtilityTool", "obj": ["Left", "Right"], "useTransformScale": true, "transformingScale": [2, 2, 1]}
//     {"type": "EffectsUtilityTool", "obj": ["Wheel"], "globalModeSet": false, "globalModeAdjust": true,
//      "updateTransformingEveryFrame": true, "useTransformRotation": true, "adjustOptionTransformRotationValue": [0, 0, 2]}
//     {"type": "EffectsUtilityTool", "obj": ["Shadow"], "globalModeSet": false, "globalModeSync": true,
//      "updateTransformingEveryFrame": true, "useTransformPosition": true, "adjustOptionTransformPositionType": "X",
//      "sourceObjData": [{"sourceObj": "Ball"}]}
//
// The changes are applied once whenever the component is enabled, or in every frame if updateTransformingEveryFrame is
// set.
#include "slots/effects/EffectSource.h"

namespace ZodaDerira2 {

class EffectsUtilityTool final : public Component {
public:
    enum class AdjustValueOption : int32_t { Add, Subtract, Multiply };
    enum class AdjustValueType : int32_t { Vector3, X, Y, Z }; // which coordinates change
    enum class SyncOption : int32_t {
        AllApplicableOptionsSelectedAbove, // copies the position, rotation, scale and activity of the source
        ChosenSingleOption                 // sets all of these to the single value that the source record selects
    };
    static void Describe(DescriptionOf<EffectsUtilityTool>& type);
    void Enabled() override;
    void Update() override;
    void Disabled() override;

private:
    struct Transform {
        Vec3 position, turn, scale{1, 1, 1};
        bool isActive = true;
    };
    struct Part { // a part of a transform, and how it changes
        bool isUsed;
        Vec3 Transform::*value;
        Vec3 wanted;
        AdjustValueOption option;
        AdjustValueType type;
        Vec3 operand;
    };
    std::array<Part, 3> Parts() const;
    Transform Read(const SceneObject& object) const;
    void Write(SceneObject& object, const Transform& transform) const;
    void Apply(SceneObject& object) const;
    Vec3 Change(const Part& part, const Transform& now, const SceneObject* source) const;

    std::vector<Handle<SceneObject>> obj;
    bool globalModeSet = true, globalModeAdjust = false, globalModeSync = false; // the first true flag takes effect
    SyncOption syncOption = SyncOption::AllApplicableOptionsSelectedAbove;
    std::vector<SourceObjData> sourceObjData; // only the first one is used

    bool enableTransforming = true, updateTransformingEveryFrame = false, resetTransformingOnDisable = false;
    bool transformingWorldSpace = false; // whether values are in world coordinates, or relative to the parent
    bool useTransformActivity = false, useTransformPosition = false, useTransformRotation = false,
         useTransformScale = false;
    bool transformingActivity = true; // for globalModeSet; globalModeAdjust toggles the activity
    Vec3 transformingPosition, transformingRotation, transformingScale{1, 1, 1};
    AdjustValueOption adjustOptionTransformPosition = AdjustValueOption::Add,
                      adjustOptionTransformRotation = AdjustValueOption::Add,
                      adjustOptionTransformScale = AdjustValueOption::Add;
    AdjustValueType adjustOptionTransformPositionType = AdjustValueType::Vector3,
                    adjustOptionTransformRotationType = AdjustValueType::Vector3,
                    adjustOptionTransformScaleType = AdjustValueType::Vector3;
    Vec3 adjustOptionTransformPositionValue, adjustOptionTransformRotationValue, adjustOptionTransformScaleValue;

    std::vector<Transform> _originals;
    bool _isDone = false;
};
void Describe(DescriptionOf<EffectsUtilityTool::AdjustValueOption>& type);
void Describe(DescriptionOf<EffectsUtilityTool::AdjustValueType>& type);
void Describe(DescriptionOf<EffectsUtilityTool::SyncOption>& type);

} // namespace ZodaDerira2
