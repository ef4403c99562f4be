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
    Batch* batch = nullptr; // null to lay out the canvases without drawing them
    float alpha = 1;        // combined alpha of the groups around the current graphic

    // The number of the current layout pass, or 0 if there is none. The sizes that a group requests don't change during
    // a pass.
    uint32_t Pass() const noexcept { return _pass; }

    // Calculates the sizes of `root` and everything below it, and their positions on the screen.
    void LayOut(SceneObject& root);
    void Draw(SceneObject& root);

private:
    class LayoutPass;
    void ChangeMask(const DrawOrder& order, int32_t& from, int32_t to) const;

    uint32_t _pass = 0, _passes = 0;
};

void DrawCanvases(SceneObject& root, Painter& painter); // lays out and draws the canvases; called once per frame

} // namespace Qz::Engine
