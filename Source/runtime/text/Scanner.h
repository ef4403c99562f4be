#pragma once
// Reads a string piece by piece. Skip consumes the next character only if it matches.
//
//     Scanner scanner("12:05");
//     std::optional<int32_t> hour = scanner.TakeNumber(2);
//     if (!hour || !scanner.Skip(':')) return {};
#include <algorithm>
#include <cstdint>
#include <optional>
#include <string_view>

namespace Qz {

class Scanner {
public:
    explicit Scanner(std::string_view text) noexcept : _rest(text) {}

    std::string_view Rest() const noexcept { return _rest; }
    bool IsAtEnd() const noexcept { return _rest.empty(); }
    char Peek() const noexcept { return _rest.empty() ? '\0' : _rest.front(); }

    std::string_view Take(size_t length) noexcept {
        const std::string_view taken = _rest.substr(0, length);
        _rest.remove_prefix(taken.size());
        return taken;
    }
    bool Skip(char c) noexcept { return Peek() == c && !Take(1).empty(); }
    void SkipSpaces() noexcept { Take(std::min(_rest.find_first_not_of(' '), _rest.size())); }
    std::string_view TakeDigits() noexcept {
        return Take(std::min(_rest.find_first_not_of("0123456789"), _rest.size()));
    }

    // Reads a number of up to `maxDigits` digits. `maxDigits` must be at most 9. Returns an empty optional if there are
    // no digits or too many. All digits are consumed, even if there are too many.
    std::optional<int32_t> TakeNumber(size_t maxDigits = 9) noexcept {
        const std::string_view digits = TakeDigits();
        if (digits.empty() || digits.size() > maxDigits) return {};
        int32_t number = 0;
        for (char digit : digits) number = number * 10 + (digit - '0');
        return number;
    }

private:
    std::string_view _rest;
};

} // namespace Qz
