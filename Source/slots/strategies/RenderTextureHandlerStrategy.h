#pragma once
// Displays one part of the machine inside another. One of the RenderTargetObjects has a Camera, and the others have
// CameraViews that show its image.
//
//     "Mirror": {"Type": "RenderTextureHandlerStrategy", "Tags": {"RenderTargetObjects": ["WheelCamera", "WheelView"]}}
//     "call Mirror Init 512 256 24"                      integers: width, height, and a depth that is ignored
#include "engine/space/CameraView.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class RenderTextureHandlerStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<RenderTextureHandlerStrategy>& type);
    void LateUpdate() override;
    void Destroyed() override;

private:
    void Init(const Words& words);
    std::vector<Handle<SceneObject>> RenderTargetObjects;
    std::vector<Handle<CameraView>> _views;
};

} // namespace ZodaDerira2::Strategies
