#pragma once
// A line through points, such as a path on a map, and components that draw it gradually.
//
//     {"type": "LineRendererPath", "points": [[0, 0], [120, 40], [260, 0]], "width": 14, "_color": "#ffd34d"}
//     {"type": "LineRendererPath", "points": […], "_picture": "city/footprint", "tileTexture": true,
//      "textureTilesPerUnit": 0.03}                                                            // a row of footprints
//
//     {"type": "LineFillReveal", "lineRenderer": "Way:LineRendererPath"}     // hides the line until a tap reveals it:
//     {"type": "TapTipButton", "Pressed": [{"target": ":LineFillReveal", "method": "RevealPath", "arguments": [1.5]}]}
//
//     co_await reveal->RevealPath(1.5f);             // from its first point to its last
#include "engine/frame/Tweens.h"
#include "engine/ui/Canvas.h"
#include "runtime/tasks/Task.h"

namespace Qz::Engine {

class LineRendererPath final : public Graphic {
public:
    static constexpr float cMaxTiles = 500;

    static void Describe(DescriptionOf<LineRendererPath>& type);

    std::vector<Vec3> points{{}, {}}; // relative to the object's pivot
    bool useWorldSpace = false;       // true: relative to the world's origin
    float width = 10;
    float FillAmount = 1;        // visible fraction of the line, from its start
    float FillBorderOpacity = 0; // brightness of the glow at the end of the visible part
    float _glow = 0;             // 0 for normal blending, 1 for additive blending
    float _softness = 0;

    std::string _picture;     // replaces the plain colour; its left edge is at the line's start
    bool tileTexture = false; // true: repeats the picture, at most 500 times; false: stretches it over the line
    float textureTilesPerUnit = 2;
    bool flipTextureY = false;

    float TotalLength() const;
    void SetPoint(int32_t index, Vec3 position); // does nothing if there is no such point
    void AddPoint() { AddPoint(static_cast<int32_t>(points.size()) - 1); }
    void AddPoint(int32_t afterIndex); // inserts a point halfway to the next one, or adds one beyond the last
    void RemovePoint(int32_t removeIndex);
    void ClearPoints();               // removes all points but the first two
    void ShiftPoints(int32_t amount); // rotates the points towards higher indices

    void Draw(Painter& painter) override;

private:
    struct Segment {
        float from, to; // distances from the line's start
        Matrix toClip;  // from the segment's space to clip space; x is the distance from the segment's start
    };
    std::vector<Segment> FindVisibleSegments() const;
    void DrawPicture(Painter& painter, Quad quad, const std::vector<Segment>& segments) const;
};

class LineFillReveal final : public Component {
public:
    static void Describe(DescriptionOf<LineFillReveal>& type);
    Handle<LineRendererPath> lineRenderer;

    void Created() override { HidePath(); }
    void HidePath() { Show(false); }
    void RevealPathInstant() { Show(true); }
    Task<> RevealPath(float seconds); // ends immediately if there is no line
    void FindRendererInChildren() { lineRenderer = Owner().GetBelow<LineRendererPath>(); }

private:
    void Show(bool isShown);
};

// Each time its object becomes active, waits half a second, then draws the object's line gradually.
class LineTweener final : public Component {
public:
    static constexpr float DRAW_SPEED = 30; // units per second

    static void Describe(DescriptionOf<LineTweener>& type);
    void Enabled() override;

private:
    TweenId _drawing;
};

} // namespace Qz::Engine
