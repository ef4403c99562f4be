#pragma once
// A log argument that is shown as JSON. It is only converted if the message is actually logged.
//
//     QzLogger::LogDebug("Net", "Sent {0}", LazyJsonStringify(request, [](const Request& r) { return r.ToData(); }));
//
// A JsonValue doesn't need this class: it can be logged directly.
#include "runtime/json/JsonValue.h"

#include <functional>
#include <optional>

namespace Qz::Core {

// Returns indented JSON with one line for each value. Values that are nested deeper than `levels` share a line. 0 means
// no limit.
std::string ToIndentedJson(const JsonValue& json, int32_t levels);

template<class T> class LazyJsonStringify {
public:
    // If `jsonTransform` is empty or returns null, the value itself is shown, or null if its type can't be converted to
    // JSON.
    explicit LazyJsonStringify(T value, std::type_identity_t<std::function<JsonValue(const T&)>> jsonTransform = {})
        : Value(std::move(value)), _jsonTransform(std::move(jsonTransform)) {}

    std::string ToString() const {
        JsonValue json = _jsonTransform ? _jsonTransform(Value) : JsonValue();
        if constexpr (std::convertible_to<const T&, JsonValue>)
            if (json.IsNull()) json = Value;
        return PrettyPrint ? ToIndentedJson(json, NumPrettyPrintLevels.value_or(0)) : json.ToJson();
    }

    T Value;
    bool PrettyPrint = false;
    std::optional<int32_t> NumPrettyPrintLevels = {}; // see ToIndentedJson

private:
    std::function<JsonValue(const T&)> _jsonTransform;
};

} // namespace Qz::Core
