#include "slots/strategies/RenderTextureHandlerStrategy.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(RenderTextureHandlerStrategy, AViewStrategy, (RenderTargetObjects), (Init))

void RenderTextureHandlerStrategy::Init(const Words& words) {
    if (words.size() < 3) return;
    const auto width = TryParse<int32_t>(words[0]), height = TryParse<int32_t>(words[1]);
    if (!width || !height || !TryParse<int32_t>(words[2])) return;
    const Vec2 size{static_cast<float>(*width), static_cast<float>(*height)};
    Camera* camera = nullptr;
    for (const auto& object : RenderTargetObjects)
        if (object && !camera) camera = object->Get<Camera>();
    _views.clear();
    for (const auto& object : RenderTargetObjects)
        if (auto* view = object ? object->Get<CameraView>() : nullptr) {
            view->camera = camera;
            view->pixels = size;
            _views.emplace_back(view);
        }
}

void RenderTextureHandlerStrategy::LateUpdate() {
    for (const auto& view : _views)
        if (view) view->Refresh();
}

// Hides the image. Otherwise, it would stay visible but no longer change if the next stage uses the same art.
void RenderTextureHandlerStrategy::Destroyed() {
    for (const auto& view : _views)
        if (view) view->camera = {};
}

} // namespace ZodaDerira2::Strategies
