#pragma once
// Replaces std::from_chars for floating-point numbers, because the standard libraries of phones don't have it yet.
//
//     const auto [stop, error] = ReadFloat(text, number);
#include <charconv>
#include <concepts>
#include <string_view>

#ifndef __cpp_lib_to_chars
#include <cmath>
#include <cstdlib>
#include <string>
#endif

namespace Qz {

template<std::floating_point T> std::from_chars_result ReadFloat(std::string_view text, T& value) {
#ifdef __cpp_lib_to_chars
    return std::from_chars(text.data(), text.data() + text.size(), value);
#else
    // strtof and strtod round just as precisely. But they also accept hexadecimal numbers and "inf", so only the
    // characters of decimal numbers are passed on. The decimal point is always "." because the program never sets a
    // locale.
    const std::string number(text.substr(0, text.find_first_not_of("+-.0123456789eE")));
    char* end = nullptr;
    T read;
    if constexpr (std::same_as<T, float>)
        read = std::strtof(number.c_str(), &end);
    else
        read = std::strtod(number.c_str(), &end);
    const size_t length = static_cast<size_t>(end - number.c_str());
    const char* stop = text.data() + length;
    if (length == 0 || number[0] == '+') return {text.data(), std::errc::invalid_argument};
    const bool isZero = number.substr(0, number.find_first_of("eE")).find_first_of("123456789") == number.npos;
    if (std::isinf(read) || (read == 0 && !isZero)) return {stop, std::errc::result_out_of_range};
    value = read;
    return {stop, std::errc()};
#endif
}

} // namespace Qz
