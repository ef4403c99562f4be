#pragma once
// A value that a log line shows as JSON, and that is only converted if the line is written.
//
//     QzLogger::LogDebug("Net", "Sent {0}", LazyJsonStringify(request, [](const Request& r) { return r.ToData(); }));
//
// A JsonValue needs none of this: it goes into a log line as it is.
#include "runtime/json/JsonValue.h"

#include <functional>
#include <optional>

namespace Qz::Core {

// Writes JSON with one line for each value down to that many levels, and everything deeper on the same line. 0 means no
// limit.
std::string ToIndentedJson(const JsonValue& json, int32_t levels);

template<class T> class LazyJsonStringify {
public:
    // If the transformation returns null, or there is none, the value itself is shown.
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
    std::optional<int32_t> NumPrettyPrintLevels = {}; // as for ToIndentedJson

private:
    std::function<JsonValue(const T&)> _jsonTransform;
};

} // namespace Qz::Core
