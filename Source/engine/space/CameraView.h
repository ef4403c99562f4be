#pragma once
// Shows a camera's view of 3D objects on a canvas, with a transparent background.
//
//     view.camera = &camera, view.scene = &trophy;     // without a scene: the whole world
//     view.pixels = {256, 256};
//     view.Refresh();                                  // redraws the picture after something has moved
//
// The picture is rendered when the view is next drawn.
#include "engine/ui/Canvas.h"

namespace Qz::Engine {

class CameraView : public Graphic {
public:
    static void Describe(DescriptionOf<CameraView>& type);
    Handle<Camera> camera;
    Handle<SceneObject> scene;
    Vec2 pixels{256, 256};
    Color _tintColor{0, 0, 0, 0}; // mixed into the whole picture; its alpha is the amount

    void Refresh() noexcept { _isStale = true; }
    void Draw(Painter& painter) override;

private:
    bool _isStale = true;
};

} // namespace Qz::Engine
