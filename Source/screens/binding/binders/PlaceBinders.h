#pragma once
// Say where something stands, how large it is, and what lies over what.
//
//     {"type": "AnchorBinder", "DataKey": "Race.Progress"}                  // at that fraction of its parent's width
//     {"type": "LogicalPositionBinder", "DataKey": "Tab.Index", "ComparisonValue": 2, "PositionIfTrue": [0, 40]}
#include "engine/ui/Layout.h"
#include "screens/binding/binders/FlagBinder.h"
#include "screens/binding/models/ValueModels.h"

namespace Brackwen::Client {

// Pins its object at a fraction of its parent.
class AnchorBinder final : public SmartBinder<FloatModel> {
public:
    static void Describe(DescriptionOf<AnchorBinder>& type);
    bool ModifyX = true, ModifyY = false;
    bool Inverse = false; // counts from the other side

protected:
    void Apply() override;
};

// The position, the size and the scale of another object.
class RectTransformBinder : public SmartBinder<Vector3Model> {
public:
    static void Describe(DescriptionOf<RectTransformBinder>& type);
    Handle<SceneObject> _myRectTransform;

protected:
    // With an error in the log if there is none.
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

// Draws its object over its siblings, and leaves it there.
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
    Vec2 NormalScale{1, 1}, TargetScale{1, 1}; // while it is false, and true
    bool TweenToScale = false;
    float Duration = 0.25f;
    Engine::Ease EaseType = Engine::Ease::Linear;

protected:
    void Apply() override;

private:
    TweenId _runningTweener;
};

// Stands elsewhere while a number compares so, and else where it stood at first.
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

// Raises its object's lower edge over the phone's keyboard.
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
};

} // namespace Brackwen::Client
