#include "session/delivery/configuration/JsonForms.h"

#include "runtime/numbers/Checked.h"
#include "runtime/numbers/Decimal.h"
#include "runtime/text/Format.h"
#include "runtime/types/Array.h"
#include "session/delivery/configuration/SafeDictionary.h"

#include <charconv>
#include <cmath>

namespace Brackwen::Client {

using Engine::Color;
using Engine::Vec3;

Color StringToColorConverter::GetColor(const std::string& hexColor) {
    float channels[4];
    for (size_t i = 0; i < 4; ++i) {
        uint8_t byte = 0;
        const char* digits = hexColor.data() + 1 + 2 * i;
        if (!hexColor.starts_with('#') || hexColor.size() < 9 ||
            std::from_chars(digits, digits + 2, byte, 16).ptr != digits + 2)
            throw InvalidCastException("Could not convert " + hexColor +
                                       " to a Color. It should be in the form #RRGGBBAA.");
        channels[i] = static_cast<float>(byte) / 255;
    }
    return {channels[0], channels[1], channels[2], channels[3]};
}

std::string StringToColorConverter::GetHexString(const Color& color) {
    const auto byte = [](float channel) { return static_cast<int32_t>(channel * 255); };
    return Format("#{0:X2}{1:X2}{2:X2}{3:X2}", byte(color.r), byte(color.g), byte(color.b), byte(color.a));
}

JsonForm ColorSerializer() {
    return {[](const JsonValue& json) { return Value(StringToColorConverter::GetColor(json.As<std::string>())); },
            [](const ValueView& value) { return JsonValue(StringToColorConverter::GetHexString(value.As<Color>())); }};
}

JsonForm SafeDictionarySerializer() {
    return {[](const JsonValue& json) { return Value(SafeDictionary::FromJson(json.As<JsonObject>())); },
            [](const ValueView& value) { return JsonValue(value.As<SafeDictionary>().ToJson()); }};
}

JsonForm StringListToObjectArraySerializer() {
    return {[](const JsonValue& json) {
                Array<Value> items;
                for (const JsonValue& item : json.As<JsonArray>()) items.push_back(JsonForms::Read<std::string>(item));
                return Value(items);
            },
            [](const ValueView& value) {
                JsonArray items;
                for (const Value& item : value.As<Array<Value>>()) items.Add(WriteJson(item));
                return JsonValue(items);
            }};
}

static JsonValue WithoutFraction(double number) {
    if (number != std::trunc(number)) return number;
    return CheckedTo<int32_t>(number);
}

JsonForm StringToDecimalSerializer() {
    return {nullptr, [](const ValueView& value) {
                const auto& text = value.As<std::string>();
                Decimal number;
                return Decimal::TryParse(text, number) ? WithoutFraction(static_cast<double>(number)) : JsonValue(text);
            }};
}

JsonForm Vector3Serializer() {
    return {nullptr, [](const ValueView& value) {
                const auto& v = value.As<Vec3>();
                const auto write = [](const float& part) {
                    return WithoutFraction(JsonForms::Write(part).As<double>());
                };
                return JsonValue(JsonObject{{"x", write(v.x)}, {"y", write(v.y)}, {"z", write(v.z)}});
            }};
}

JsonForm WholeNumberSerializer() {
    return {nullptr, [](const ValueView& value) { return WithoutFraction(WriteJson(value).As<double>()); }};
}

} // namespace Brackwen::Client
