#pragma once
// Gives fields of pictures and other graphics another value for as long as it is active: "_Glow" is their `_glow`, and
// "_Alpha" that of their colour. Those that lack one stay as they are. Children that come later are changed, too.
//
//     {"type": "MaterialOverrideController", "RefreshMode": "EveryFrame",
//      "Properties": [{"name": "_Color", "colorValue": "#ff0000"}, {"name": "_Glow", "type": "Float", "floatValue": 1}]}
//
//     overrides.SetAlpha(0.5f), overrides.UpdatePropertyBlock();
#include "engine/ui/Canvas.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

struct MaterialOverrideProperty {
    enum class PropType : int32_t { Color, Vector, Float, Range, TexEnv };
    static void Describe(DescriptionOf<MaterialOverrideProperty>& type);
    std::string name;
    PropType type = PropType::Color; // Float and Range are numbers, and no others can be changed
    float floatValue = 0;
    Color colorValue;
};
void Describe(DescriptionOf<MaterialOverrideProperty::PropType>& type);

enum class MaterialOverrideRefreshMode : int32_t { OnStart, EveryFrame, ViaScripting };
void Describe(DescriptionOf<MaterialOverrideRefreshMode>& type);

class MaterialOverrideController final : public Component {
public:
    static void Describe(DescriptionOf<MaterialOverrideController>& type);
    void Enabled() override;
    void LateUpdate() override;
    void Disabled() override;

    // Of the first property that has one; what is written is seen after the next update.
    float Alpha() const;
    void SetAlpha(float alpha);
    Color GetColor() const;
    void SetColor(const Color& color);
    void UpdatePropertyBlock();

private:
    void Override(Graphic& graphic, const MaterialOverrideProperty& property);

    struct Original {
        Handle<Graphic> graphic;
        const Field* field;
        Value value;
    };
    std::vector<MaterialOverrideProperty> Properties;
    MaterialOverrideRefreshMode RefreshMode = MaterialOverrideRefreshMode::OnStart;
    std::string DefaultColorPropertyName = "_Color", DefaultAlphaPropertyName = "_Alpha";
    bool HasChildren = true; // else only what stands on its own object changes
    std::vector<Original> _originals;
    std::vector<Handle<SceneObject>> _children; // at the last look
};

} // namespace ZodaDerira2
