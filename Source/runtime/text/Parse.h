#pragma once
// Parses values in the formats of the invariant culture: "1234", "1,234.5", "-1E+20", "True", "2021-03-04 05:06:07Z",
// "1.02:03:04".
//
//     int32_t level = Parse<int32_t>(text);             // throws FormatException, or OverflowException if out of range
//     if (std::optional<double> x = TryParse<double>(text)) …
//
// Supports all integer types, float, double and bool, and with TimeText.h also DateTime and TimeSpan. Surrounding white
// space is ignored.
#include <optional>
#include <string_view>

namespace Qz {

template<class T> T Parse(std::string_view text);
template<class T> std::optional<T> TryParse(std::string_view text);

} // namespace Qz
