#include "slots/scripts/JsonFace.h"

#include "core/helpers/ValueConversion.h"
#include "slots/scripts/Exchange.h"

namespace ZodaDerira2 {

void JsonPlain::Describe(DescriptionOf<JsonPlain>& type) {
    type.Property("Value", [](const JsonPlain& self) { return PlainOf(self.content); });
}

std::string JsonPlain::ToString() const { return PlainOf(content).ToString(); }

// Returns a member of an object by its name, or an element of a list by its index.
static Ref<JsonPlace> At(const Ref<JsonPlace>& place, const Value& key) {
    return key.Is<double>() ? place->At(size_t{ConvertTo<uint32_t>(key)}) : place->At(key.As<std::string>());
}

static Value ToScriptValue(const Ref<JsonPlace>& place) {
    if (!place || place->Get().IsNull()) return {};
    if (place->Get().Is<JsonObject>() || place->Get().Is<JsonArray>()) return place;
    return JsonPlain{place->Get()};
}

// A null in the document becomes a JsonPlain, because scripts may read its `Value`.
static Value ToScriptMember(const Ref<JsonPlace>& place) {
    return place->Get().IsNull() && place->IsThere() ? Value(JsonPlain{}) : ToScriptValue(place);
}

static Value ToLuaTable(const Ref<JsonPlace>& place) { return place ? Value(LuaTable{place->Get()}) : Value(); }

void JsonPlaceFace::Describe(DescriptionOf<JsonPlaceFace>& type) {
    using Self = Ref<JsonPlace>;
    type.Property("Count", [](const Self& self) -> int32_t {
        const auto* list = self->Get().TryAs<JsonArray>();
        return static_cast<int32_t>(list ? list->Count() : self->Get().As<JsonObject>().Count());
    });
    type.Property(
        "Item", [](const Self& self, const Value& key) { return ToScriptMember(At(self, key)); },
        [](const Self& self, const Value& key, const JsonValue& value) { At(self, key)->Set(value); });
    type.Method("Value",
                [](const Self& self, uint32_t index) {
                    const auto place = self->At(size_t{index});
                    const Value plain = PlainOf(place->Get());
                    return plain.IsEmpty() ? ToScriptValue(place) : plain;
                },
                {"self", "index"});
    type.Method("ToTable", [](const Self& self) { return ToLuaTable(self); }, {"self"});
    type.Method("SelectToken",
                [](const Self& self, const std::string& path) {
                    const auto place = self->Select(path);
                    return place ? ToScriptMember(place) : Value();
                },
                {"self", "path"});
    type.Method("GetValueAtPath",
                [](const Self& self, const std::string& path) { return ToLuaTable(self->Select(path)); },
                {"self", "path"});
}

} // namespace ZodaDerira2
