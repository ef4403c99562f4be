// How types look to scripts that have members of other names for them than the game. All of them are listed here.
#include "engine/animation/Body.h"
#include "engine/math/Curve.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "runtime/text/Strings.h"
#include "slots/animation/AnimatorDrivers.h"
#include "slots/bonus/jackpots/NTierProgressiveController.h"
#include "slots/controls/BaseButton.h"
#include "slots/model/CurrencyClaimer.h"
#include "slots/model/JsonPlace.h"
#include "slots/model/WagerController.h"
#include "slots/screens/DragSlider.h"
#include "slots/screens/SliderDialog.h"
#include "slots/scripts/ComponentFace.h"
#include "slots/scripts/ControlFaces.h"
#include "slots/scripts/Exchange.h"
#include "slots/scripts/GraphicFaces.h"
#include "slots/scripts/LuaList.h"
#include "slots/scripts/SceneObjectFace.h"
#include "slots/scripts/ServiceFaces.h"
#include "slots/scripts/Userdata.h"
#include "slots/scripts/ValueFaces.h"

namespace ZodaDerira2 {

void LuaList::Describe(DescriptionOf<LuaList>& type) {
    using Self = Ref<LuaList>;
    type.Constructor<>();
    type.Property("Count", [](const Self& self) { return static_cast<int32_t>(self->Items.size()); });
    type.Property(
        "Item", [](const Self& self, int32_t index) { return self->Items.at(static_cast<size_t>(index)); },
        [](const Self& self, int32_t index, const Value& item) { self->Items.at(static_cast<size_t>(index)) = item; });
    type.Method("Add", [](const Self& self, const Value& item) { self->Items.push_back(item); }, {"self", "item"});
    type.Method("Clear", [](const Self& self) { self->Items.clear(); }, {"self"});
    type.Method("RemoveAt",
                [](const Self& self, int32_t index) {
                    self->Items.erase(self->Items.begin() +
                                      (&self->Items.at(static_cast<size_t>(index)) - self->Items.data()));
                },
                {"self", "index"});
}

namespace {

// A number, text or flag of a document. `Value` gives it.
struct JsonPlain {
    static void Describe(DescriptionOf<JsonPlain>& type) {
        type.Property("Value", [](const JsonPlain& self) { return PlainOf(self.content); });
    }
    JsonValue content;
};

Value Seen(const Ref<JsonPlace>& place) {
    if (!place || place->Get().IsNull()) return {};
    if (place->Get().Is<JsonObject>() || place->Get().Is<JsonArray>()) return place;
    return JsonPlain{place->Get()};
}

Value Converted(const Ref<JsonPlace>& place) { return place ? Value(LuaTable{place->Get()}) : Value(); }

struct JsonPlaceFace {
    static void Describe(DescriptionOf<JsonPlaceFace>& type) {
        using Self = Ref<JsonPlace>;
        type.Property("Count", [](const Self& self) -> int32_t {
            const auto* list = self->Get().TryAs<JsonArray>();
            return static_cast<int32_t>(list ? list->Count() : self->Get().As<JsonObject>().Count());
        });
        type.Property(
            "Item",
            [](const Self& self, const Value& key) {
                return key.Is<double>() ? Seen(self->At(static_cast<size_t>(key.As<double>())))
                                        : Seen(self->At(key.As<std::string>()));
            },
            [](const Self& self, const Value& key, const JsonValue& value) {
                (key.Is<double>() ? self->At(static_cast<size_t>(key.As<double>())) : self->At(key.As<std::string>()))
                    ->Set(value);
            });
        type.Method("Value",
                    [](const Self& self, int32_t index) {
                        const auto place = self->At(static_cast<size_t>(index));
                        const Value plain = PlainOf(place->Get());
                        return plain.IsEmpty() ? Seen(place) : plain;
                    },
                    {"self", "index"});
        type.Method("ToTable", [](const Self& self) { return Converted(self); }, {"self"});
        type.Method("SelectToken", [](const Self& self, const std::string& path) { return Seen(self->Select(path)); },
                    {"self", "path"});
        type.Method("GetValueAtPath",
                    [](const Self& self, const std::string& path) { return Converted(self->Select(path)); },
                    {"self", "path"});
    }
};

} // namespace

const Type* FaceOf(const Type& type) {
    static constexpr std::pair<const Type*, const Type*> cFaces[] = {
        {&TypeOf<JsonPlace>(), &TypeOf<JsonPlaceFace>()},
        {&TypeOf<JsonPlain>(), &TypeOf<JsonPlain>()},
        {&TypeOf<SceneObject>(), &TypeOf<SceneObjectFace>()},
        {&TypeOf<Vec2>(), &TypeOf<Vector2Face>()},
        {&TypeOf<Vec3>(), &TypeOf<Vector3Face>()},
        {&TypeOf<Color>(), &TypeOf<ColorFace>()},
        {&TypeOf<Rect>(), &TypeOf<RectFace>()},
        {&TypeOf<Matrix>(), &TypeOf<MatrixFace>()},
        {&TypeOf<Curve>(), &TypeOf<CurveFace>()},
        {&TypeOf<Component>(), &TypeOf<ComponentFace>()},
        {&TypeOf<Body>(), &TypeOf<BodyFace>()},
        {&TypeOf<Animator>(), &TypeOf<AnimatorFace>()},
        {&TypeOf<AnimationCurveUtil>(), &TypeOf<CurvesFace>()},
        {&TypeOf<Graphic>(), &TypeOf<GraphicFace>()},
        {&TypeOf<Image>(), &TypeOf<ImageFace>()},
        {&TypeOf<Label>(), &TypeOf<LabelFace>()},
        {&TypeOf<ScriptMaterial>(), &TypeOf<ScriptMaterial>()},
        {&TypeOf<BaseButton>(), &TypeOf<ButtonFace>()},
        {&TypeOf<DragSlider>(), &TypeOf<SliderFace>()},
        {&TypeOf<Dialog>(), &TypeOf<DialogFace>()},
        {&TypeOf<SliderDialog>(), &TypeOf<SliderDialogFace>()},
        {&TypeOf<CurrencyClaimer>(), &TypeOf<ClaimsFace>()},
        {&TypeOf<WagerController>(), &TypeOf<WagersFace>()},
        {&TypeOf<NTierProgressiveController>(), &TypeOf<JackpotsFace>()},
        {&TypeOf<LuaPool>(), &TypeOf<LuaPool>()},
    };
    const auto* face = std::ranges::find(cFaces, &type, &std::pair<const Type*, const Type*>::first);
    return face == std::end(cFaces) ? nullptr : face->second;
}

} // namespace ZodaDerira2
