#pragma once
// Inserts values into a format string. All messages are built with these functions.
//
//     Format("{0} of {1:N0}, {2:X8}", name, total, id)       // "3 of 1,200, 0000ABCD"
//     Format(DeviceCulture(), "{0:C}", price)                // formatted for the player's language
//     Format("{0,-8}|{1,4}", "left", 7)                      // "left    |   7": at least 8 and 4 characters wide
//     FormatOrRaw("{0} {", 5)                                // "{0} {": for logs, where a stray brace must not throw
//
// `{{` and `}}` produce single braces. The styles after the colon depend on the type of the value: see NumberText.h and
// TimeText.h. Throws FormatException if a placeholder is malformed or has no argument.
//
// Functions that pass on a format string and its arguments take the arguments as `std::span<const TextArgument>`.
#include "runtime/text/Text.h"

#include <initializer_list>
#include <span>

namespace Qz {

// Refers to the value of a placeholder. The value isn't copied, so it must outlive this object.
class TextArgument {
public:
    using AppendFunction = void (*)(std::string& out, const void* value, std::string_view style,
                                    const Culture& culture);

    TextArgument(const char* text) noexcept
        : _value(text), _append([](std::string& out, const void* value, std::string_view, const Culture&) {
              if (value) out += static_cast<const char*>(value);
          }) {}
    template<HasText T>
    TextArgument(const T& value) noexcept
        : _value(&value),
          _append([](std::string& out, const void* given, std::string_view style, const Culture& culture) {
              AppendText(out, *static_cast<const T*>(given), style, culture);
          }) {}
    TextArgument(const void* value, AppendFunction append) noexcept : _value(value), _append(append) {}

    void AppendTo(std::string& out, std::string_view style, const Culture& culture) const {
        _append(out, _value, style, culture);
    }

private:
    const void* _value;
    AppendFunction _append;
};

// The most common types of arguments are compiled once, in Format.cpp.
#define QZ_COMMON_ARGUMENTS(DO)                                                                                        \
    DO(std::string) DO(std::string_view) DO(bool) DO(int32_t) DO(uint32_t) DO(int64_t) DO(uint64_t) DO(double)
#define QZ_INSTANTIATED_ELSEWHERE(TYPE) extern template TextArgument::TextArgument(const TYPE&) noexcept;
QZ_COMMON_ARGUMENTS(QZ_INSTANTIATED_ELSEWHERE)
#undef QZ_INSTANTIATED_ELSEWHERE

using TextArguments = std::span<const TextArgument>;

std::string FormatWith(const Culture& culture, std::string_view format, TextArguments arguments);
std::optional<std::string> TryFormatWith(const Culture& culture, std::string_view format, TextArguments arguments);
std::string FormatOrRawWith(const Culture& culture, std::string_view format, TextArguments arguments);

template<HasText... Args> std::string Format(const Culture& culture, std::string_view format, const Args&... args) {
    return FormatWith(culture, format, std::initializer_list<TextArgument>{args...});
}
template<HasText... Args> std::string Format(std::string_view format, const Args&... args) {
    return FormatWith(InvariantCulture(), format, std::initializer_list<TextArgument>{args...});
}
template<HasText... Args> std::string FormatOrRaw(std::string_view format, const Args&... args) {
    return FormatOrRawWith(InvariantCulture(), format, std::initializer_list<TextArgument>{args...});
}

} // namespace Qz
