#pragma once
// Binders that set an object's position and size, and what is drawn in front.
//
//     {"type": "AnchorBinder", "DataKey": "Race.Progress"}                  // at that fraction of its parent's width
//     {"type": "LogicalPositionBinder", "DataKey": "Tab.Index", "ComparisonValue": 2, "PositionIfTrue": [0, 40]}
#include "engine/ui/Layout.h"
#include "screens/binding/binders/FlagBinder.h"
#include "screens/binding/models/ValueModels.h"

namespace Brackwen::Client {

// Anchors its object at a fraction of its parent's width or height.
class AnchorBinder final : public SmartBinder<FloatModel> {
public:
    static void Describe(DescriptionOf<AnchorBinder>& type);
    bool ModifyX = true, ModifyY = false;
    bool Inverse = false; // counts from the other side

protected:
    void Apply() override;
};

// The base of binders that set the position, the size or the scale of another object.
class RectTransformBinder : public SmartBinder<Vector3Model> {
public:
    static void Describe(DescriptionOf<RectTransformBinder>& type);
    Handle<SceneObject> _myRectTransform;

protected:
    // Logs an error if there is no such object.
    void Write(Vec2 Placement::*part, std::string_view channel) const;
};
class AnchorPositionRectTransformBinder final : public RectTransformBinder {
public:
    static void Describe(DescriptionOf<AnchorPositionRectTransformBinder>& type);

protected:
    void Apply() override { Write(&Placement::position, "AnchorPositionRectTransformBinder"); }
};
class RectTransformSizeBinder final : public RectTransformBinder {
public:
    static void Describe(DescriptionOf<RectTransformSizeBinder>& type);

protected:
    void Apply() override { Write(&Placement::size, "RectTransformBinder"); }
};
class ScaleBinder final : public RectTransformBinder {
public:
    static void Describe(DescriptionOf<ScaleBinder>& type);

protected:
    void Apply() override { Write(&Placement::scale, "ScaleBinder"); }
};

class SpacingVerticalLayoutGroupBinder final : public SmartBinder<FloatModel> {
public:
    static void Describe(DescriptionOf<SpacingVerticalLayoutGroupBinder>& type);
    Handle<Column> _MyVerticalLayoutGroup;

protected:
    void Apply() override;
};

// Moves its object in front of its siblings when the value is true, and never back.
class BringToFrontBinder final : public FlagBinder {
public:
    static void Describe(DescriptionOf<BringToFrontBinder>& type);

protected:
    void Apply() override;
};

class ChangeScaleBinder final : public FlagBinder {
public:
    static void Describe(DescriptionOf<ChangeScaleBinder>& type);
    Handle<SceneObject> TargetTransform;
    Vec2 NormalScale{1, 1}, TargetScale{1, 1}; // while the value is false, and while it is true
    bool TweenToScale = false;
    float Duration = 0.25f;
    Engine::Ease EaseType = Engine::Ease::Linear;

protected:
    void Apply() override;

private:
    TweenId _runningTweener;
};

// Moves its object while the comparison is true, and back to its first position while it isn't.
class LogicalPositionBinder : public Comparing<FlagBinder, int32_t> {
public:
    static void Describe(DescriptionOf<LogicalPositionBinder>& type);
    Vec2 PositionIfTrue;
    bool TweenToPosition = false;
    float Duration = 0.25f;
    Engine::Ease EaseType = Engine::Ease::Linear;

protected:
    void Apply() override;

private:
    std::optional<Vec2> _originPosition;
    TweenId _runningSequence;
};

// Lifts its object's lower edge above the phone's keyboard.
class OnScreenKeyboardBinder final : public Comparing<FlagBinder, int32_t> {
public:
    static void Describe(DescriptionOf<OnScreenKeyboardBinder>& type);

protected:
    void Apply() override;

private:
    struct Rest {
        Vec2 offsetMin;
        float height;
    };
    void SetOffsetMin(Vec2 offset) const;

    std::optional<Rest> _original; // before the first move
    TweenId _lowering;
};

} // namespace Brackwen::Client
