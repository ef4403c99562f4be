#pragma once
// Shows one part of the machine inside another: the first of its objects that has a camera is seen in the CameraViews
// of the others.
//
//     "Mirror": {"Type": "RenderTextureHandlerStrategy", "Tags": {"RenderTargetObjects": ["WheelCamera", "WheelView"]}}
//     "call Mirror Init 512 256 24"                      whole numbers: width, height, an unused depth
#include "engine/space/CameraView.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class RenderTextureHandlerStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<RenderTextureHandlerStrategy>& type);
    void LateUpdate() override;

private:
    void Init(const Words& words);
    std::vector<Handle<SceneObject>> RenderTargetObjects;
    std::vector<Handle<CameraView>> _views;
};

} // namespace ZodaDerira2::Strategies
