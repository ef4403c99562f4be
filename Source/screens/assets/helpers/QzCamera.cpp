#include "screens/assets/helpers/QzCamera.h"

#include "engine/space/CameraView.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"

#include <cmath>

namespace Brackwen::Client {

using RenderMode = QzCamera::RenderMode;
QZ_ENUMERATION(RenderMode, Default, Forward, DeferredLighting)
QZ_COMPONENT(QzCamera, Component, Mode, FrameBufferRenderRatio, MaxRenderTargetWidth, MaxRenderTargetHeight)

Vec2 QzCamera::RenderSize() const {
    const Vec2 screen = Screen::Of(*this).Size;
    if (Mode == RenderMode::Default) return screen;
    const auto scaleAndClamp = [this](float pixels, int32_t limit) {
        return std::clamp(std::trunc(FrameBufferRenderRatio * pixels), 1.0f,
                          limit < 1 ? pixels : static_cast<float>(limit));
    };
    return {scaleAndClamp(screen.x, MaxRenderTargetWidth), scaleAndClamp(screen.y, MaxRenderTargetHeight)};
}

void QzCamera::Enabled() {
    const Ref<SceneObject> viewObject = New<SceneObject>();
    viewObject->Name = "BlitCamera";
    viewObject->Add<Canvas>()._sortingOrder = INT32_MIN;
    auto& view = viewObject->Add<CameraView>();
    view.camera = Owner().Get<Camera>();
    view._takesTaps = false;
    viewObject->SetParent(&Owner());
    _viewObject = viewObject.Get();
}

void QzCamera::LateUpdate() {
    if (!_viewObject) return;
    auto& view = *_viewObject->Get<CameraView>();
    view.pixels = RenderSize();
    view.Refresh(); // objects may have moved since the last frame
}

void QzCamera::Disabled() {
    if (_viewObject) GetWorld().Destroy(*_viewObject);
}

} // namespace Brackwen::Client
