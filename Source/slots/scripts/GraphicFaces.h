#pragma once
// The faces (see Members.h) through which scripts use images, labels and their materials.
//
//     local label = coin:GetComponent("Label")
//     label:SetText("500") label:SetColor(255, 128, 0, 255)
//     local image = coin:GetComponent("Image")
//     image.Color = Color(1, 0, 0, 1) image.SortingLayerName = "HUD"
//     image.Material:SetFloat("_glow", 1)                     -- has no effect unless the image has a field "_glow"
//
// Members that have no effect here, such as lightmap settings, only store what scripts write.
#include "engine/ui/Canvas.h"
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

void SetMaterialColor(Graphic& graphic, const std::string& property, const Color& color);

// The material of one graphic. Graphics never share a material.
struct ScriptMaterial final : ScriptAsset {
    static void Describe(DescriptionOf<ScriptMaterial>& type);
    std::string OwnName() const override { return graphic ? graphic->Owner().Name : ""; }
    Handle<Component> graphic;
};

} // namespace ZodaDerira2
