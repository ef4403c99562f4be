#pragma once
// What is seen of an object, for scripts: pictures, texts, and the look of either.
//
//     local label = coin:GetComponent("Label")
//     label:SetText("500") label:SetColor(255, 128, 0, 255)
//     local image = coin:GetComponent("Image")
//     image.Color = Color(1, 0, 0, 1) image.SortingLayerName = "HUD"
//     image.Material:SetFloat("_glow", 1)                     -- a member of the image, or only remembered
//
// Settings that nothing here shows, such as light maps, keep what is written.
#include "slots/scripts/ScriptAsset.h"

namespace ZodaDerira2 {

struct GraphicFace {
    static void Describe(DescriptionOf<GraphicFace>& type);
};
struct ImageFace {
    static void Describe(DescriptionOf<ImageFace>& type);
};
struct LabelFace {
    static void Describe(DescriptionOf<LabelFace>& type);
};

// The look of one graphic. Each has its own: there is nothing that several share.
struct ScriptMaterial final : ScriptAsset {
    static void Describe(DescriptionOf<ScriptMaterial>& type);
    std::string OwnName() const override { return graphic ? graphic->Owner().Name : ""; }
    Handle<Component> graphic;
};

} // namespace ZodaDerira2
