#pragma once
// Shows the 3D objects that the Camera on the same object sees, behind all canvases.
//
//     {"name": "Eye", "components": [{"type": "Camera"}, {"type": "QzCamera"}]}
//     {"type": "QzCamera", "Mode": "Forward", "FrameBufferRenderRatio": 0.5}       // lower resolution for slow devices
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class QzCamera final : public Component {
public:
    enum class RenderMode : int32_t { Default, Forward, DeferredLighting }; // Default: always the screen's resolution
    static void Describe(DescriptionOf<QzCamera>& type);

    RenderMode Mode = RenderMode::Default;
    float FrameBufferRenderRatio = 1;                            // rendered pixels / screen pixels, along each axis
    int32_t MaxRenderTargetWidth = 0, MaxRenderTargetHeight = 0; // 0: no limit

    Vec2 RenderSize() const;

    void Enabled() override;
    void LateUpdate() override;
    void Disabled() override;

private:
    Handle<SceneObject> _viewObject;
};
void Describe(DescriptionOf<QzCamera::RenderMode>& type);

} // namespace Brackwen::Client
