#pragma once
// These functions read a plain JSON value as a number, a boolean or a string. Content may write the same value in
// several ways: 5 and "5" are the same integer. If the value can't be read as that type, the result stays as it was.
//
//     int32_t level = 1;
//     if (!JsonHelpers::TryConvert(value, level)) …            // still 1
//
// Integers aren't read from 5.0 or true. Floats are read from null, booleans, numbers, and strings that hold a number.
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
// A time span is written as "1h 30m", "-2d", "1.5s" or "500ms"; zero needs no unit.
bool TryConvert(const JsonValue& value, TimeSpan& result);
// A date is written in UTC, as "2021-03-04 10:30" or as a day alone.
bool TryConvert(const JsonValue& value, DateTime& result);
// An enumerator is written as a string: its name, in any case, or its number. Flags are several of these, separated by
// commas.
bool TryConvertToEnum(const JsonValue& value, const Type& enumeration, int64_t& result);

} // namespace Qz::DeferredSim::JsonHelpers
