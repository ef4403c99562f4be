#pragma once
// Lays out the canvases of a world, and draws them if it has a Batch.
#include "engine/render/Batch.h"

namespace Qz::Engine {

class DrawOrder;
class SceneObject;
class Screen;

class Painter {
public:
    explicit Painter(Screen& screen) : screen(screen) {}

    Screen& screen;
    Batch* batch = nullptr; // without one, all is laid out but not drawn
    float alpha = 1;        // from the groups around what is being drawn

    // The number of the layout pass that is running, or 0. The sizes that a group wants don't change during a pass.
    uint32_t Pass() const noexcept { return _pass; }

    // Places everything below `root`: sizes of texts, groups and fitters, then the points on the screen.
    void LayOut(SceneObject& root);
    void Draw(SceneObject& root);

private:
    class Placing;
    void ChangeMask(const DrawOrder& order, int32_t& from, int32_t to) const;

    uint32_t _pass = 0, _passes = 0;
};

void DrawCanvases(SceneObject& root, Painter& painter); // lays them out, and draws them, once a frame

} // namespace Qz::Engine
