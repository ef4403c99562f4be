#include "slots/scene/MaterialOverrideController.h"

namespace ZodaDerira2 {

QZ_ENUMERATION(MaterialOverrideProperty::PropType, Color, Vector, Float, Range, TexEnv)
QZ_RECORD(MaterialOverrideProperty, name, type, floatValue, colorValue)
QZ_ENUMERATION(MaterialOverrideRefreshMode, OnStart, EveryFrame, ViaScripting)

static constexpr const char* cAlpha = "_Alpha";

void MaterialOverrideController::Describe(DescriptionOf<MaterialOverrideController>& type) {
    using Self = MaterialOverrideController;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, Properties, RefreshMode, DefaultColorPropertyName, DefaultAlphaPropertyName, HasChildren)
    type.Property("Alpha", &Self::Alpha, &Self::SetAlpha);
    type.Property("Color", &Self::GetColor, &Self::SetColor);
    type.Method("UpdatePropertyBlock", &Self::UpdatePropertyBlock);
}

float MaterialOverrideController::Alpha() const {
    for (const auto& property : Properties) {
        if (property.name == DefaultAlphaPropertyName) return property.floatValue;
        if (property.name == DefaultColorPropertyName) return property.colorValue.a;
    }
    return 0;
}
void MaterialOverrideController::SetAlpha(float alpha) {
    for (auto& property : Properties) {
        if (property.name == DefaultAlphaPropertyName) property.floatValue = alpha;
        if (property.name == DefaultColorPropertyName) property.colorValue.a = alpha;
    }
}

Color MaterialOverrideController::GetColor() const {
    const auto found = std::ranges::find(Properties, DefaultColorPropertyName, &MaterialOverrideProperty::name);
    return found == Properties.end() ? Color() : found->colorValue;
}
void MaterialOverrideController::SetColor(const Color& color) {
    for (auto& property : Properties)
        if (property.name == DefaultColorPropertyName) property.colorValue = color;
}

void MaterialOverrideController::Enabled() {
    static constexpr size_t cMany = 10;
    if (HasChildren && RefreshMode == MaterialOverrideRefreshMode::EveryFrame &&
        Owner().GetAllBelow<Graphic>(Among::Active).size() > cMany)
        QzLogger::LogWarning("Slots", "Update material for too many Renderers everyframe may be slow!");
    _children.clear();
    UpdatePropertyBlock();
}

void MaterialOverrideController::LateUpdate() {
    const auto isKnown = [](const Ref<SceneObject>& child, const Handle<SceneObject>& known) {
        return child.Get() == known.Get();
    };
    const auto& children = Owner().Children();
    const bool haveChildrenChanged = HasChildren && !std::ranges::equal(children, _children, isKnown);
    if (haveChildrenChanged) _children.assign(children.begin(), children.end());
    if (haveChildrenChanged || RefreshMode == MaterialOverrideRefreshMode::EveryFrame) UpdatePropertyBlock();
}

void MaterialOverrideController::UpdatePropertyBlock() {
    std::vector<Graphic*> graphics;
    if (HasChildren)
        graphics = Owner().GetAllBelow<Graphic>(Among::Active);
    else if (auto* own = Owner().Get<Graphic>())
        graphics = {own};
    for (Graphic* graphic : graphics)
        for (const bool isAlpha : {false, true}) // alpha comes last, because colours would overwrite it
            for (const auto& property : Properties)
                if ((property.name == cAlpha) == isAlpha) Override(*graphic, property);
}

void MaterialOverrideController::Override(Graphic& graphic, const MaterialOverrideProperty& property) {
    using PropType = MaterialOverrideProperty::PropType;
    const bool isNumber = property.type == PropType::Float || property.type == PropType::Range;
    std::string name = property.name == cAlpha ? "_color" : property.name;
    if (name.size() > 1) name[1] = static_cast<char>(std::tolower(name[1]));
    const Field* field = graphic.GetType().FindField(name);
    if (field && !isNumber && property.type != PropType::Color)
        return QzLogger::LogWarning("Slots", "Material property type {0} not support yet.", property.type);
    const bool isAlpha = isNumber && property.name == cAlpha;
    if (!field || &field->GetType() != (isNumber && !isAlpha ? &TypeOf<float>() : &TypeOf<Color>())) return;

    const auto isSaved = [&](const Original& other) { return other.graphic.Get() == &graphic && other.field == field; };
    if (std::ranges::none_of(_originals, isSaved)) _originals.push_back({&graphic, field, field->Read(graphic)});
    if (isAlpha)
        graphic._color.a = property.floatValue;
    else
        field->Write(graphic, isNumber ? Value(property.floatValue) : Value(property.colorValue));
}

void MaterialOverrideController::Disabled() {
    for (const auto& [graphic, field, value] : std::exchange(_originals, {}))
        if (graphic) field->Write(*graphic, value);
}

} // namespace ZodaDerira2
