#pragma once
// Shows the solid objects that the camera on its object sees, behind everything on canvases.
//
//     {"name": "Eye", "components": [{"type": "Camera"}, {"type": "QzCamera"}]}
//     {"type": "QzCamera", "Mode": "Forward", "FrameBufferRenderRatio": 0.5}       // coarser, for slow devices
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class QzCamera final : public Component {
public:
    enum class RenderMode : int32_t { Default, Forward, DeferredLighting }; // Default: as sharp as the screen
    static void Describe(DescriptionOf<QzCamera>& type);

    RenderMode Mode = RenderMode::Default;
    float FrameBufferRenderRatio = 1;                            // pixels per pixel of the screen, along each side
    int32_t MaxRenderTargetWidth = 0, MaxRenderTargetHeight = 0; // 0: no limit

    Vec2 RenderSize() const;

    void Enabled() override;
    void LateUpdate() override;
    void Disabled() override;

private:
    Handle<SceneObject> _shown;
};
void Describe(DescriptionOf<QzCamera::RenderMode>& type);

} // namespace Brackwen::Client
