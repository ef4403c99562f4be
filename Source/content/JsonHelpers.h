#pragma once
// Converts simple JSON values to numbers, strings, times and enumerators. Content may write the same value in several
// ways: 5 and "5" are the same integer. If a value can't be converted, `result` is left unchanged.
//
//     int32_t level = 1;
//     if (!JsonHelpers::TryConvert(value, level)) …            // still 1
//
// Integers can't be converted from 5.0 or true. Floats can be converted from null, booleans, numbers and numeric
// strings.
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
// Accepts time spans such as "1h 30m", "-2d", "1.5s" and "500ms". Zero needs no unit.
bool TryConvert(const JsonValue& value, TimeSpan& result);
// Accepts dates in UTC, with or without a time: "2021-03-04 10:30" or "2021-03-04".
bool TryConvert(const JsonValue& value, DateTime& result);
// Accepts a string with the name of an enumerator, ignoring case, or with its number. Flags can be combined with
// commas.
bool TryConvertToEnum(const JsonValue& value, const Type& enumeration, int64_t& result);

} // namespace Qz::DeferredSim::JsonHelpers
