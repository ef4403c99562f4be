#include "slots/scripts/GraphicFaces.h"

#include "core/helpers/ValueConversion.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Particles.h"
#include "slots/controls/BaseButton.h"
#include "slots/effects/SortingLayer.h"
#include "slots/scene/Bounds.h"
#include "slots/scripts/ScriptMemory.h"
#include "slots/scripts/ScriptPicture.h"

#include <cmath>

namespace ZodaDerira2 {

namespace {

// Returns a setting of one component. The key contains the component's type, because an object may have both an image
// and a label.
Value& Setting(Component& component, const std::string& name) {
    return ScriptMemory::Of(component.Owner()).Settings[Format("{0}.{1}", component.GetType().Name(), name)];
}

// Members that only store what scripts write, with their initial values.
const std::vector<std::pair<const char*, Value>>& StoredMembers() {
    static const std::vector<std::pair<const char*, Value>> sMembers{
        {"AllowOcclusionWhenDynamic", true},
        {"LightmapIndex", -1},
        {"LightmapScaleOffset", Vec4{1, 1, 0, 0}},
        {"LightProbeProxyVolumeOverride", {}},
        {"LightProbeUsage", 1},
        {"MotionVectorGenerationMode", 1},
        {"ProbeAnchor", {}},
        {"RealtimeLightmapIndex", -1},
        {"RealtimeLightmapScaleOffset", Vec4{1, 1, 0, 0}},
        {"ReceiveShadows", false},
        {"ReflectionProbeUsage", 1},
        {"RendererPriority", 0},
        {"RenderingLayerMask", 1},
        {"ShadowCastingMode", 0},
        {"AdaptiveModeThreshold", 0.5f},
        {"DrawMode", 0},
        {"MaskInteraction", 0},
        {"SpriteSortPoint", 0},
        {"TileMode", 0},
        {"CharacterSpacing", 0},
        {"ParagraphSpacing", 0},
        {"WordSpacing", 0},
    };
    return sMembers;
}
constexpr size_t cCommonEnd = 14, cImagesEnd = 19, cTextsEnd = 22; // the end index of each group in StoredMembers()

template<size_t cAt> void DescribeStoredMembers(TypeDescription& type) {
    type.Property(
        StoredMembers()[cAt].first,
        [](const Ref<Graphic>& self) {
            const Value& written = Setting(*self, StoredMembers()[cAt].first);
            return written.IsEmpty() ? StoredMembers()[cAt].second : written;
        },
        [](const Ref<Graphic>& self, const Value& value) { Setting(*self, StoredMembers()[cAt].first) = value; });
}
template<size_t cFrom, size_t cTo> void DescribeStoredMembers(TypeDescription& type) {
    [&]<size_t... N>(std::index_sequence<N...>) {
        (DescribeStoredMembers<cFrom + N>(type), ...);
    }(std::make_index_sequence<cTo - cFrom>());
}

int32_t LayerOf(const Ref<Graphic>& self) { return GetSortingPlace(self->_order).layer; }
int32_t PlaceInLayer(const Ref<Graphic>& self) { return GetSortingPlace(self->_order).order; }

void DescribeSorting(TypeDescription& type, const char* order) {
    type.Property("SortingLayerID", &LayerOf, [](const Ref<Graphic>& self, int32_t layer) {
        self->_order = OrderIn(static_cast<SortingLayer>(layer), PlaceInLayer(self));
    });
    type.Property(
        "SortingLayerName",
        [](const Ref<Graphic>& self) -> std::string {
            for (const Enumerator& layer : TypeOf<SortingLayer>().Enumerators())
                if (layer.value == LayerOf(self)) return layer.name;
            return {};
        },
        [](const Ref<Graphic>& self, const std::string& layer) { self->_order = OrderIn(layer, PlaceInLayer(self)); });
    type.Property(order, &PlaceInLayer, [](const Ref<Graphic>& self, int32_t place) {
        self->_order += std::clamp(place, SortingPlace::cLowest, SortingPlace::cHighest) - PlaceInLayer(self);
    });
}

// Returns the colour of everything that `graphic` draws, including particles that have already been emitted.
Color& ColorOf(Component& graphic) {
    auto* particles = CastTo<Particles>(&graphic);
    return particles ? particles->Tint : dynamic_cast<Graphic&>(graphic)._color;
}

Ref<ScriptMaterial> MaterialOf(const Ref<Graphic>& self) {
    Value& known = Setting(*self, "Material");
    if (known.IsEmpty()) {
        const auto made = New<ScriptMaterial>();
        made->graphic = self.Get();
        known = made;
    }
    return known.As<Ref<ScriptMaterial>>();
}
void SetMaterial(const Ref<Graphic>& self, const Ref<ScriptMaterial>& from) {
    if (from && from->graphic) ColorOf(*self) = ColorOf(*from->graphic);
}

} // namespace

void GraphicFace::Describe(DescriptionOf<GraphicFace>& type) {
    using Self = Ref<Graphic>;
    DescribeStoredMembers<0, cCommonEnd>(type);
    DescribeSorting(type, "SortingOrder");
    type.Property("Bounds", [](const Self& self) {
        if (self->Owner().Area.size == Vec2()) LayOutNow(self->Owner()); // a script may have just created the object
        return BoundsOf(*self);
    });
    type.Property("IsVisible", [](const Self& self) { return self->IsActive(); });
    type.Property("IsPartOfStaticBatch", [](const Self&) { return false; });
    type.Property("LocalToWorldMatrix", [](const Self& self) { return self->Owner().ToWorld(); });
    type.Property("WorldToLocalMatrix",
                  [](const Self& self) { return self->Owner().ToWorld().Inverse().value_or(Matrix()); });
    for (const char* name : {"Material", "SharedMaterial"}) type.Property(name, &MaterialOf, &SetMaterial);
    for (const char* name : {"Materials", "SharedMaterials"})
        type.Property(
            name, [](const Self& self) { return std::vector{MaterialOf(self)}; },
            [](const Self& self, const std::vector<Ref<ScriptMaterial>>& from) { // a graphic has only one material
                if (!from.empty()) SetMaterial(self, from[0]);
            });
}

void ImageFace::Describe(DescriptionOf<ImageFace>& type) {
    using Self = Ref<Image>;
    DescribeStoredMembers<cCommonEnd, cImagesEnd>(type);
    type.Property(
        "Color", [](const Self& self) { return self->_color; },
        [](const Self& self, const Color& color) { self->_color = color; });
    type.Property(
        "Size", [](const Self& self) { return self->Owner().Place.size; },
        [](const Self& self, const Vec2& size) { self->Owner().Place.size = size; });
    type.Property(
        "FlipX", [](const Self& self) { return self->Owner().Place.scale.x < 0; },
        [](const Self& self, bool isFlipped) {
            SceneObject& object = self->Owner();
            if ((object.Place.scale.x < 0) != isFlipped) BaseButton::MultiplyScaleOf(object, {-1, 1});
        });
    type.Property(
        "FlipY", [](const Self& self) { return self->Owner().Place.scale.y < 0; },
        [](const Self& self, bool isFlipped) {
            SceneObject& object = self->Owner();
            if ((object.Place.scale.y < 0) != isFlipped) BaseButton::MultiplyScaleOf(object, {1, -1});
        });
    type.Property(
        "Sprite",
        [](const Self& self) {
            const Ref<Picture> shown = self->GetPicture();
            const Value& given = Setting(*self, "Sprite");
            const auto sprite = given.IsEmpty() ? nullptr : given.As<Ref<ScriptPicture>>();
            return sprite && sprite->Shown() == shown ? sprite->WithCurrentPixels() : ScriptPicture::Of(shown);
        },
        [](const Self& self, const Ref<ScriptPicture>& sprite) {
            // Stores `sprite` as well, because a picture doesn't know the texture that it was cut from.
            Setting(*self, "Sprite") = sprite ? Value(sprite->WithCurrentPixels()) : Value();
            self->SetPicture(sprite ? sprite->Shown() : nullptr);
        });
}

void LabelFace::Describe(DescriptionOf<LabelFace>& type) {
    using Self = Ref<Label>;
    DescribeStoredMembers<cImagesEnd, cTextsEnd>(type);
    DescribeSorting(type, "SortingLayerOrder");
    type.Property("FontStyle", [](const Self&) { return 0; }); // always 0: bold text is marked up in the text itself
    type.Property(
        "FontSize", [](const Self& self) { return self->_size; },
        [](const Self& self, float size) { self->_size = size; });
    type.Property(
        "LineSpacing", [](const Self& self) { return (self->_lineSpacing - 1) * 100; }, // extra spacing in percent
        [](const Self& self, float spacing) { self->_lineSpacing = 1 + spacing / 100; });
    for (const char* name : {"SetText", "SetCharArray"})
        type.Method(name, [](const Self& self, const std::string& text) { self->_text = text; }, {"self", "text"});
    type.Method("UpdateMeshPadding", [](const Self&) {}, {"self"});
    type.Method("SetFont", [](const Self& self, const std::string& font) { self->_font = font; }, {"self", "font"});
    type.Method("SetColor",
                [](const Self& self, double r, double g, double b, double a) {
                    const auto part = [](double v) {
                        return static_cast<float>(ConvertTo<int64_t>(Value(std::trunc(v))) & 255) / 255;
                    };
                    self->_color = {part(r), part(g), part(b), part(a)};
                },
                {"self", "r", "g", "b", "a"});
}

// Materials.

namespace {

using Material = Ref<ScriptMaterial>;

// Returns the name of a property that a script specifies by name or by number. All numbers mean the colour.
std::string NameOfProperty(const Value& name) { return name.Is<std::string>() ? name.As<std::string>() : "_Color"; }

Value ReadMaterial(const Material& self, const Value& property) {
    const std::string name = NameOfProperty(property);
    Component& graphic = *self->graphic;
    if (name == "_Color" || name == "_TintColor") return ColorOf(graphic);
    const Field* field = graphic.GetType().FindField(name);
    return field ? field->Read(graphic) : Setting(graphic, "Material." + name);
}

void WriteMaterial(const Material& self, const Value& property, const Value& value) {
    const std::string name = NameOfProperty(property);
    Component& graphic = *self->graphic;
    if ((name == "_Color" || name == "_TintColor") && value.Is<Color>()) {
        ColorOf(graphic) = value.As<Color>();
    } else if (const Field* field = graphic.GetType().FindField(name); field && IsNumericValue(value)) {
        field->Write(graphic, ConvertScalar(value, field->GetType()));
        graphic.FieldsChanged();
    } else {
        Setting(graphic, "Material." + name) = value;
    }
}

template<class T> T ReadAs(const Material& self, const Value& property) {
    const Value value = ReadMaterial(self, property);
    if constexpr (std::is_arithmetic_v<T>)
        return IsNumericValue(value) && !value.IsEmpty() ? ConvertTo<T>(value) : T();
    else
        return value.Is<T>() ? value.As<T>() : T();
}

} // namespace

void SetMaterialColor(Graphic& graphic, const std::string& property, const Color& color) {
    WriteMaterial(MaterialOf(RefTo(&graphic)), property, color);
}

void ScriptMaterial::Describe(DescriptionOf<ScriptMaterial>& type) {
    type.Base<ScriptAsset>();
    type.Property(
        "color", [](const Material& self) { return ReadAs<Color>(self, "_Color"); },
        [](const Material& self, const Color& color) { WriteMaterial(self, "_Color", color); });
    const std::vector<std::string> cRead{"self", "name"}, cWrite{"self", "name", "value"};
    type.Method("GetColor", &ReadAs<Color>, cRead).Defaults({"_Color"});
    type.Method("GetColorArray", &ReadAs<std::vector<Color>>, cRead).Defaults({"_Color"});
    type.Method("GetFloat", &ReadAs<float>, cRead).Defaults({"_Color"});
    type.Method("GetInt", &ReadAs<int32_t>, cRead).Defaults({"_Color"});
    type.Method(
        "SetColor", [](const Material& self, const Value& name, const Color& to) { WriteMaterial(self, name, to); },
        cWrite);
    type.Method(
        "SetColorArray",
        [](const Material& self, const Value& name, const std::vector<Color>& to) { WriteMaterial(self, name, to); },
        cWrite);
    type.Method(
        "SetFloat", [](const Material& self, const Value& name, float to) { WriteMaterial(self, name, to); }, cWrite);
    type.Method(
        "SetInt", [](const Material& self, const Value& name, int32_t to) { WriteMaterial(self, name, to); }, cWrite);
}

} // namespace ZodaDerira2
