#include "expressions/functions/JsonFunctions.h"

#include "core/helpers/UntypedData.h"
#include "core/time/TimeUtils.h"
#include "expressions/functions/JsonConversions.h"
#include "runtime/text/Strings.h"
#include "runtime/types/Describe.h"

namespace Qz::Express::GlobalContext {

namespace {

using Map = std::optional<JsonObject>;
using Path = Array<std::string>;

// ReadValue, ReadKey and ReadPath implement the methods of all conversions. `function.subject` is the method's
// conversion.
const JsonConversion& ConversionOf(const Method::Function& function) {
    return *static_cast<const JsonConversion*>(function.subject);
}

Value ReadValue(const Method::Function& function, void*, Value* arguments) {
    return ConversionOf(function).read(arguments[0], nullptr);
}

const JsonObject& RequireMap(const Map& map) {
    if (!map) throw ArgumentNullException("map");
    return *map;
}

Value ReadKey(const Method::Function& function, void*, Value* arguments) {
    const JsonConversion& conversion = ConversionOf(function);
    const Map map = arguments[0].As<Map>();
    const std::string& key = arguments[1].As<std::string>();
    if (!conversion.isStrict && !map) return {};
    const JsonValue* entry = RequireMap(map).Find(key);
    if (!entry && conversion.isStrict) throw KeyNotFoundException("The given key '" + key + "' was not present.");
    return entry ? conversion.read(Core::ViewOf(*entry), &key) : Value();
}

Value ReadPath(const Method::Function& function, void*, Value* arguments) {
    const JsonConversion& conversion = ConversionOf(function);
    const Map map = arguments[0].As<Map>();
    const Path& path = arguments[1].As<Path>();
    if (!conversion.isStrict && !map) return {};
    const JsonObject* object = &RequireMap(map);
    const JsonValue* entry = nullptr;
    const std::string* missing = nullptr;
    for (const std::string& key : path) {
        if (entry) object = entry->TryAs<JsonObject>();
        entry = object ? object->Find(key) : nullptr;
        if (entry) continue;
        // If the parent of this key isn't an object, the parent's key is reported as missing.
        missing = object || &key == &path.front() ? &key : &key - 1;
        break;
    }
    const std::string dotted = Join(path, ".");
    if (entry) return conversion.read(Core::ViewOf(*entry), &dotted);
    if (!conversion.isStrict) return {};
    throw InvalidOperationException("Json key '" + (missing ? *missing : std::string()) +
                                    "' not found when resolving path '" + dotted + "'");
}

} // namespace

void JsonFunctions::Describe(DescriptionOf<JsonFunctions>& type) {
    type.Name("Json");
    const auto add = [](Method& method, const JsonConversion& conversion, auto call) {
        method.function.subject = &conversion;
        method.call = call;
        method.result = conversion.result;
    };
    for (const JsonConversion& conversion : JsonConversions()) {
        const std::string name(conversion.name);
        add(type.Method(name, [](const Value&) {}, {"val"}), conversion, &ReadValue);
        add(type.Method(name, [](const Map&, const std::string&) {}, {"map", "key"}), conversion, &ReadKey);
        add(type.Method(name, [](const Map&, const Path&) {}, {"map", "path"}), conversion, &ReadPath);
    }
    type.Method("Stringify", &JsonFunctions::Stringify, {"val"});
    type.Method("FromString", &JsonFunctions::FromString, {"json"});
    type.Method("SafeFromString", &JsonFunctions::SafeFromString, {"json"});
    type.Method("DateTimeFromUnixTs", &JsonFunctions::DateTimeFromUnixTs, {"unixTs"});
    type.Method("DateTimeToUnixTs", &JsonFunctions::DateTimeToUnixTs, {"dateTime"});
}

std::string JsonFunctions::Stringify(const Value& val) { return ToJson(val).ToJson(); }

Value JsonFunctions::FromString(const std::string& json) { return Value(Core::ViewOf(JsonValue::Parse(json))); }

Value JsonFunctions::SafeFromString(const std::string& json) {
    try {
        return FromString(json);
    } catch (const Exception&) {
        return {};
    }
}

DateTime JsonFunctions::DateTimeFromUnixTs(int64_t unixTs) {
    return Core::Time::TimeUtils::FromMillisecondsSinceUnixEpoch(unixTs);
}
int64_t JsonFunctions::DateTimeToUnixTs(DateTime dateTime) {
    return Core::Time::TimeUtils::ToMillisecondsSinceUnixEpoch(dateTime);
}

} // namespace Qz::Express::GlobalContext
