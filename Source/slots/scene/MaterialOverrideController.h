#pragma once
// Overrides fields of pictures and other graphics while the component is active. "_Glow" overrides the field `_glow`,
// and "_Alpha" the alpha of the colour. Graphics without the field aren't affected. Children that are added later are
// included.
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
    PropType type = PropType::Color; // Float and Range are numbers; Vector and TexEnv aren't supported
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

    // The getters return the value of the first alpha or colour property. Changes take effect when
    // UpdatePropertyBlock() is called.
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
    bool HasChildren = true; // if false, only the object's own graphic is changed
    std::vector<Original> _originals;
    std::vector<Handle<SceneObject>> _children; // children in the last frame
};

} // namespace ZodaDerira2
