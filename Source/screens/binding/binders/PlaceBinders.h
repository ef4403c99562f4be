#pragma once
// Binders that set the position, size, scale or drawing order of an object.
//
//     {"type": "AnchorBinder", "DataKey": "Race.Progress"}                  // at this fraction of the parent's width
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
    bool Inverse = false; // measures from the opposite side

protected:
    void Apply() override;
};

// The base class of binders that set the position, size or scale of another object.
class RectTransformBinder : public SmartBinder<Vector3Model> {
public:
    static void Describe(DescriptionOf<RectTransformBinder>& type);
    Handle<SceneObject> _myRectTransform;

protected:
    // Logs an error if _myRectTransform is null.
    void SetPlacement(Vec2 Placement::*field, std::string_view channel) const;
};
class AnchorPositionRectTransformBinder final : public RectTransformBinder {
public:
    static void Describe(DescriptionOf<AnchorPositionRectTransformBinder>& type);

protected:
    void Apply() override { SetPlacement(&Placement::position, "AnchorPositionRectTransformBinder"); }
};
class RectTransformSizeBinder final : public RectTransformBinder {
public:
    static void Describe(DescriptionOf<RectTransformSizeBinder>& type);

protected:
    void Apply() override { SetPlacement(&Placement::size, "RectTransformBinder"); }
};
class ScaleBinder final : public RectTransformBinder {
public:
    static void Describe(DescriptionOf<ScaleBinder>& type);

protected:
    void Apply() override { SetPlacement(&Placement::scale, "ScaleBinder"); }
};

class SpacingVerticalLayoutGroupBinder final : public SmartBinder<FloatModel> {
public:
    static void Describe(DescriptionOf<SpacingVerticalLayoutGroupBinder>& type);
    Handle<Column> _MyVerticalLayoutGroup;

protected:
    void Apply() override;
};

// Moves its object in front of its siblings when the value is true. Never moves it back.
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
    Vec2 NormalScale{1, 1}, TargetScale{1, 1}; // applied while the value is false and true, respectively
    bool TweenToScale = false;
    float Duration = 0.25f;
    Engine::Ease EaseType = Engine::Ease::Linear;

protected:
    void Apply() override;

private:
    TweenId _runningTweener;
};

// Moves its object to PositionIfTrue if the comparison is true, and back to its original position if it is false.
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

// Keeps its object's lower edge above the on-screen keyboard while the comparison is true.
class OnScreenKeyboardBinder final : public Comparing<FlagBinder, int32_t> {
public:
    static void Describe(DescriptionOf<OnScreenKeyboardBinder>& type);

protected:
    void Apply() override;

private:
    struct OriginalLayout {
        Vec2 offsetMin;
        float height;
    };
    void SetOffsetMin(Vec2 offset) const;

    std::optional<OriginalLayout> _original; // the layout before the first change
    TweenId _delayedReset;
};

} // namespace Brackwen::Client
