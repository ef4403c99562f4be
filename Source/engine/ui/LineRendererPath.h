#pragma once
// A line through points, such as the way on a map, and a component that lets it grow.
//
//     {"type": "LineRendererPath", "points": [[0, 0], [120, 40], [260, 0]], "width": 14, "_color": "#ffd34d"}
//     {"type": "LineRendererPath", "points": […], "_picture": "city/footprint", "tileTexture": true,
//      "textureTilesPerUnit": 0.03}                                                            // a row of footprints
//
//     {"type": "LineFillReveal", "lineRenderer": "Way:LineRendererPath"}     // hides it until it is called, such as by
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

    std::vector<Vec3> points{{}, {}}; // from the object's pivot
    bool useWorldSpace = false;       // true: from the world's origin
    float width = 10;
    float FillAmount = 1;        // the part of the line that is seen, from its start
    float FillBorderOpacity = 0; // how bright the light at the end of that part is
    float _glow = 0;             // 1 adds its light to what is below
    float _softness = 0;         // how soft its edges are

    std::string _picture;     // in place of the plain colour; its left is where the line begins
    bool tileTexture = false; // repeats it along the line, at most 500 times; otherwise it covers the line once
    float textureTilesPerUnit = 2;
    bool flipTextureY = false;

    float TotalLength() const;
    void SetPoint(int32_t index, Vec3 position); // does nothing if there is none
    void AddPoint() { AddPoint(static_cast<int32_t>(points.size()) - 1); }
    void AddPoint(int32_t afterIndex); // half way to the next, or on beyond the last
    void RemovePoint(int32_t removeIndex);
    void ClearPoints();               // all but the first two
    void ShiftPoints(int32_t amount); // each to the place of a later one, and the last to the front

    void Draw(Painter& painter) override;

private:
    struct Stretch {
        float from, to; // along the line
        Matrix toClip;  // x goes along it, from where it begins
    };
    std::vector<Stretch> SeenStretches() const;
    void DrawPicture(Painter& painter, Quad quad, const std::vector<Stretch>& stretches) const;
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

// Draws the line on its object, after a moment, each time the object appears.
class LineTweener final : public Component {
public:
    static constexpr float DRAW_SPEED = 30; // units a second

    static void Describe(DescriptionOf<LineTweener>& type);
    void Enabled() override;

private:
    TweenId _drawing;
};

} // namespace Qz::Engine
