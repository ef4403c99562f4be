#include "expressions/functions/Json.h"

#include "core/helpers/UntypedData.h"
#include "core/time/TimeUtils.h"
#include "expressions/functions/JsonReaders.h"
#include "runtime/text/Strings.h"
#include "runtime/types/Describe.h"

namespace Qz::Express::GlobalContext {

namespace {

using Map = std::optional<JsonObject>;
using Path = Array<std::string>;

// A described reader keeps its row in place of a function.
const JsonReader& ReaderOf(const Method::Function& function) {
    const JsonReader* reader;
    std::memcpy(&reader, function.data(), sizeof reader);
    return *reader;
}

Value ReadValue(const Method::Function& function, void*, Value* arguments) {
    return ReaderOf(function).read(arguments[0], nullptr);
}

const JsonObject& RequireMap(const Map& map) {
    if (!map) throw ArgumentNullException("map");
    return *map;
}

Value ReadKey(const Method::Function& function, void*, Value* arguments) {
    const JsonReader& reader = ReaderOf(function);
    const Map map = arguments[0].As<Map>();
    const std::string& key = arguments[1].As<std::string>();
    if (!reader.isStrict && !map) return {};
    const JsonValue* entry = RequireMap(map).Find(key);
    if (!entry && reader.isStrict) throw KeyNotFoundException("The given key '" + key + "' was not present.");
    return entry ? reader.read(Core::ViewOf(*entry), &key) : Value();
}

Value ReadPath(const Method::Function& function, void*, Value* arguments) {
    const JsonReader& reader = ReaderOf(function);
    const Map map = arguments[0].As<Map>();
    const Path& path = arguments[1].As<Path>();
    if (!reader.isStrict && !map) return {};
    const JsonObject* at = &RequireMap(map);
    const JsonValue* entry = nullptr;
    const std::string* missing = nullptr;
    for (const std::string& key : path) {
        if (entry) at = entry->TryAs<JsonObject>();
        entry = at ? at->Find(key) : nullptr;
        if (entry) continue;
        // What can't be stepped into is what is missing.
        missing = at || &key == &path.front() ? &key : &key - 1;
        break;
    }
    const std::string dotted = Join(path, ".");
    if (entry) return reader.read(Core::ViewOf(*entry), &dotted);
    if (!reader.isStrict) return {};
    throw InvalidOperationException("Json key '" + (missing ? *missing : std::string()) +
                                    "' not found when resolving path '" + dotted + "'");
}

} // namespace

void Json::Describe(DescriptionOf<Json>& type) {
    const auto add = [](Method& method, const JsonReader& reader, auto call) {
        const JsonReader* row = &reader;
        std::memcpy(method.function.data(), &row, sizeof row);
        method.call = call;
        method.result = reader.result;
    };
    for (const JsonReader& reader : JsonReaders()) {
        const std::string name(reader.name);
        add(type.Method(name, [](const Value&) {}, {"val"}), reader, &ReadValue);
        add(type.Method(name, [](const Map&, const std::string&) {}, {"map", "key"}), reader, &ReadKey);
        add(type.Method(name, [](const Map&, const Path&) {}, {"map", "path"}), reader, &ReadPath);
    }
    type.Method("Stringify", &Json::Stringify, {"val"});
    type.Method("FromString", &Json::FromString, {"json"});
    type.Method("SafeFromString", &Json::SafeFromString, {"json"});
    type.Method("DateTimeFromUnixTs", &Json::DateTimeFromUnixTs, {"unixTs"});
    type.Method("DateTimeToUnixTs", &Json::DateTimeToUnixTs, {"dateTime"});
}

std::string Json::Stringify(const Value& val) { return ToJson(val).ToJson(); }

Value Json::FromString(const std::string& json) { return Value(Core::ViewOf(JsonValue::Parse(json))); }

Value Json::SafeFromString(const std::string& json) {
    try {
        return FromString(json);
    } catch (const Exception&) {
        return {};
    }
}

DateTime Json::DateTimeFromUnixTs(int64_t unixTs) {
    return Core::Time::TimeUtils::FromMillisecondsSinceUnixEpoch(unixTs);
}
int64_t Json::DateTimeToUnixTs(DateTime dateTime) {
    return Core::Time::TimeUtils::ToMillisecondsSinceUnixEpoch(dateTime);
}

} // namespace Qz::Express::GlobalContext
