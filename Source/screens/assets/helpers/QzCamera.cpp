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
    const auto part = [this](float pixels, int32_t limit) {
        return std::clamp(std::trunc(FrameBufferRenderRatio * pixels), 1.0f,
                          limit < 1 ? pixels : static_cast<float>(limit));
    };
    return {part(screen.x, MaxRenderTargetWidth), part(screen.y, MaxRenderTargetHeight)};
}

void QzCamera::Enabled() {
    const Ref<SceneObject> shown = New<SceneObject>();
    shown->Name = "BlitCamera";
    shown->Add<Canvas>()._sortingOrder = INT32_MIN;
    auto& view = shown->Add<CameraView>();
    view.camera = Owner().Get<Camera>();
    view._takesTaps = false;
    shown->SetParent(&Owner());
    _shown = shown.Get();
}

void QzCamera::LateUpdate() {
    if (!_shown) return;
    auto& view = *_shown->Get<CameraView>();
    view.pixels = RenderSize();
    view.Refresh(); // anything may have moved
}

void QzCamera::Disabled() {
    if (_shown) GetWorld().Destroy(*_shown);
}

} // namespace Brackwen::Client
