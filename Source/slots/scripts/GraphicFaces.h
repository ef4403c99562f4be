#pragma once
// The visible parts of objects for scripts: pictures, texts, and the materials of both.
//
//     local label = coin:GetComponent("Label")
//     label:SetText("500") label:SetColor(255, 128, 0, 255)
//     local image = coin:GetComponent("Image")
//     image.Color = Color(1, 0, 0, 1) image.SortingLayerName = "HUD"
//     image.Material:SetFloat("_glow", 1)                     -- a member of the image, or only remembered
//
// Settings that have no effect here, such as light maps, only keep what is written.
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

// The material of one graphic. Each graphic has its own; none is shared.
struct ScriptMaterial final : ScriptAsset {
    static void Describe(DescriptionOf<ScriptMaterial>& type);
    std::string OwnName() const override { return graphic ? graphic->Owner().Name : ""; }
    Handle<Component> graphic;
};

} // namespace ZodaDerira2
