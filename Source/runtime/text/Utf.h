#pragma once
// Conversions between UTF-8 and UTF-16. Text is stored as UTF-8 in std::string. Lengths that matter to file formats or
// players are counted in UTF-16 code units:
//
//     for (char16_t unit : Utf16Units(name)) hash = hash * 31 + unit;
//     if (CountUtf16(name) > 16) name = CutToUtf16Units(name, 16);
//     std::u16string wide = ToUtf16(name);
//
// Each malformed sequence and each lone surrogate becomes one U+FFFD.
#include <cstddef>
#include <cstdint>
#include <iterator>
#include <string>
#include <string_view>
#include <utility>

namespace Qz {

inline constexpr char32_t cReplacementCharacter = 0xFFFD;

// Reads the character that begins at `at`, and moves `at` past it. `at` must be inside the text.
char32_t DecodeUtf8(std::string_view text, size_t& at) noexcept;
void AppendUtf8(std::string& out, char32_t character);

std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);

// Returns the same text, with U+FFFD in place of malformed bytes.
std::string ReplaceInvalidUtf8(std::string text);

int32_t CountUtf16(std::string_view text) noexcept;
// Returns the beginning of the text, at most `units` UTF-16 units long. Surrogate pairs are never split.
std::string_view CutToUtf16Units(std::string_view text, int32_t units) noexcept;

class Utf16Units {
public:
    explicit Utf16Units(std::string_view text) noexcept : _text(text) {}

    class Iterator {
    public:
        using value_type = char16_t;
        using difference_type = ptrdiff_t;

        explicit Iterator(std::string_view text) noexcept : _text(text) { Read(); }
        char16_t operator*() const noexcept { return _unit; }
        Iterator& operator++() noexcept {
            if (!_second)
                Read();
            else
                _unit = std::exchange(_second, 0);
            return *this;
        }
        void operator++(int) noexcept { ++*this; }
        bool operator==(std::default_sentinel_t) const noexcept { return _atEnd; }

    private:
        void Read() noexcept {
            if ((_atEnd = _next >= _text.size())) return;
            const char32_t character = DecodeUtf8(_text, _next);
            const bool isPair = character > 0xFFFF;
            _unit = static_cast<char16_t>(isPair ? 0xD7C0 + (character >> 10) : character);
            _second = static_cast<char16_t>(isPair ? 0xDC00 + (character & 0x3FF) : 0);
        }

        std::string_view _text;
        size_t _next = 0;
        char16_t _unit = 0;
        char16_t _second = 0; // the low surrogate that comes next; 0 if there is none
        bool _atEnd = false;
    };

    Iterator begin() const noexcept { return Iterator(_text); }
    std::default_sentinel_t end() const noexcept { return {}; }

private:
    std::string_view _text;
};

} // namespace Qz
