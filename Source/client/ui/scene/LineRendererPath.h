#pragma once
// A line through points, such as the way on a map, and what lets it grow.
//
//     {"type": "LineRendererPath", "points": [[0, 0], [120, 40], [260, 0]], "width": 14, "_color": "#ffd34d"}
//
//     co_await reveal->RevealPath(1.5f);             // from its first point to its last
#include "client/EngineNames.h"
#include "engine/ui/Canvas.h"

namespace Brackwen::Client {

class LineRendererPath final : public Graphic {
public:
    static void Describe(DescriptionOf<LineRendererPath>& type);

    std::vector<Vec2> points{{}, {}}; // from the object's pivot
    float width = 10;
    float FillAmount = 1;        // the part of it that is seen, from its start
    float FillBorderOpacity = 0; // of the light at the end of that

    float TotalLength() const;
    void SetPoint(int32_t index, Vec2 position); // nothing if there is none
    void AddPoint() { AddPoint(static_cast<int32_t>(points.size()) - 1); }
    void AddPoint(int32_t afterIndex); // half way to the next, or on beyond the last
    void RemovePoint(int32_t removeIndex);
    void ClearPoints();               // all but the first two
    void ShiftPoints(int32_t amount); // each to the place of a later one, and the last to the front

    void Draw(Painter& painter) override;
};

class LineFillReveal final : public Component {
public:
    static void Describe(DescriptionOf<LineFillReveal>& type);
    Handle<LineRendererPath> lineRenderer;

    void Created() override { HidePath(); }
    void HidePath() { Show(false); }
    void RevealPathInstant() { Show(true); }
    Task<> RevealPath(float seconds); // at once, if there is no line
    void FindRendererInChildren() { lineRenderer = Owner().GetBelow<LineRendererPath>(); }

private:
    void Show(bool isShown);
};

// Draws the line on its object, after a moment, each time that appears.
class LineTweener final : public Component {
public:
    static constexpr float DRAW_SPEED = 30; // units a second

    static void Describe(DescriptionOf<LineTweener>& type);
    void Enabled() override;

private:
    TweenId _drawing;
};

} // namespace Brackwen::Client
