#pragma once
// Shows on a canvas what a camera sees: solid objects on a transparent background.
//
//     view.camera = &camera, view.scene = &trophy;     // without a scene: all of the world
//     view.pixels = {256, 256};
//     view.Refresh();                                  // something has moved; otherwise the picture stays as it is
//
// The picture is taken when the view is next drawn.
#include "engine/ui/Canvas.h"

namespace Qz::Engine {

class CameraView : public Graphic {
public:
    static void Describe(DescriptionOf<CameraView>& type);
    Handle<Camera> camera;
    Handle<SceneObject> scene;
    Vec2 pixels{256, 256};
    Color _tintColor{0, 0, 0, 0}; // laid over all that it shows; its alpha says how much

    void Refresh() noexcept { _isStale = true; }
    void Draw(Painter& painter) override;

private:
    bool _isStale = true;
};

} // namespace Qz::Engine
