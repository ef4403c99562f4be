#pragma once
// What a plain JSON value is as a number, a boolean or a text. Content says the same thing in several ways: 5 and "5"
// are one integer. Nothing is written if the value is no such thing.
//
//     int32_t level = 1;
//     if (!JsonHelpers::TryConvert(value, level)) …            // still 1
//
// An integer is never made of 5.0 or true; a float is made of anything but an object or array, and of null.
#include "core/numbers/FixedPointNumber.h"
#include "runtime/json/JsonValue.h"
#include "runtime/time/DateTime.h"

namespace Qz::DeferredSim::JsonHelpers {

bool TryConvert(const JsonValue& value, std::string& result);
bool TryConvert(const JsonValue& value, bool& result);
bool TryConvert(const JsonValue& value, uint8_t& result);
bool TryConvert(const JsonValue& value, int32_t& result);
bool TryConvert(const JsonValue& value, uint32_t& result);
bool TryConvert(const JsonValue& value, int64_t& result);
bool TryConvert(const JsonValue& value, float& result);
bool TryConvert(const JsonValue& value, Core::Math::FixedPointNumber& result);
// "1h 30m", "-2d", "1.5s", "500ms", or zero.
bool TryConvert(const JsonValue& value, TimeSpan& result);
// In UTC: "2021-03-04 10:30", or a day alone.
bool TryConvert(const JsonValue& value, DateTime& result);
// By name, whatever the case, by number, or several of both with commas.
bool TryConvertToEnum(const JsonValue& value, const Type& enumeration, int64_t& result);

} // namespace Qz::DeferredSim::JsonHelpers
