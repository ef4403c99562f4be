#include "runtime/json/JsonValue.h"
#include "runtime/text/Utf.h"

#include <bit>
#include <charconv>
#include <cmath>

namespace Qz {

namespace {

// Returns the number of ASCII characters at the start of the text that need no escaping. Speed matters, because the
// whole state of a player is written as JSON. Therefore, whole blocks are checked in a loop that the compiler can
// vectorize.
size_t CountPlain(std::string_view text) {
    constexpr size_t cBlock = 32;
    const auto isSpecial = [](char character) { // non-ASCII bytes are negative, so they are special, too
        return static_cast<int8_t>(character) < 0x20 || character == '"' || character == '\\';
    };
    size_t count = 0;
    for (; count + cBlock <= text.size(); count += cBlock) {
        uint8_t special = 0;
        for (size_t i = 0; i < cBlock; ++i) special |= isSpecial(text[count + i]);
        if (special) break;
    }
    // Checks keys, short texts and the rest of long ones eight characters at a time. In `special`, the highest bit of
    // each special character's byte is set. The subtractions may also set that bit in later bytes, but only the first
    // one counts.
    static_assert(std::endian::native == std::endian::little);
    constexpr uint64_t cOnes = 0x0101010101010101;
    for (uint64_t word; count + sizeof word <= text.size(); count += sizeof word) {
        std::memcpy(&word, text.data() + count, sizeof word);
        const uint64_t special =
            (word | (word - 0x20 * cOnes) | ((word ^ '"' * cOnes) - cOnes) | ((word ^ '\\' * cOnes) - cOnes)) &
            0x80 * cOnes;
        if (special) return count + static_cast<size_t>(std::countr_zero(special)) / 8;
    }
    while (count < text.size() && !isSpecial(text[count])) ++count;
    return count;
}

struct Writer {
    std::string out;
    bool indented;
    size_t depth = 0;

    void NewLine() {
        if (!indented) return;
        out += '\n';
        out.append(depth * 2, ' ');
    }

    template<class Container> void WriteAll(const Container& container, char open, char close) {
        out += open;
        ++depth;
        bool isFirst = true;
        for (const auto& entry : container) {
            if (!std::exchange(isFirst, false)) out += ',';
            NewLine();
            Write(entry);
        }
        --depth;
        if (!container.IsEmpty()) NewLine();
        out += close;
    }

    void Write(const std::pair<const std::string, JsonValue>& member) {
        WriteText(member.first);
        out += indented ? ": " : ":";
        Write(member.second);
    }

    void WriteText(std::string_view text) {
        constexpr std::string_view cEscaped = "\"\\\b\f\n\r\t", cLetters = "\"\\bfnrt", cHex = "0123456789abcdef";
        // Reserves extra space. Otherwise, the first character after a long text would make the buffer grow again.
        if (out.capacity() - out.size() < text.size()) out.reserve(2 * (out.size() + text.size()));
        out += '"';
        for (size_t at = 0; at < text.size();) {
            const size_t plain = CountPlain(text.substr(at));
            out.append(text, at, plain);
            at += plain;
            if (at == text.size()) break;
            const char character = text[at];
            if (static_cast<int8_t>(character) < 0) {
                AppendUtf8(out, DecodeUtf8(text, at)); // replaces invalid UTF-8, so that the document stays valid
                continue;
            }
            ++at;
            if (const size_t letter = cEscaped.find(character); letter != cEscaped.npos)
                (out += '\\') += cLetters[letter];
            else
                ((out += "\\u00") += cHex[character >> 4]) += cHex[character & 15];
        }
        out += '"';
    }

    template<class T> void WriteNumber(T number) {
        char digits[32];
        out.append(digits, std::to_chars(digits, std::end(digits), number).ptr);
    }

    // Writes the fewest digits that read back as the same number. Whole numbers end in ".0", so that they aren't read
    // as integers.
    void WriteDouble(double number) {
        if (!std::isfinite(number)) {
            out += "null"; // JSON has no NaN or infinity
            return;
        }
        size_t start = out.size();
        WriteNumber(number);
        if (out.find_first_of(".e", start) == out.npos) out += ".0";
    }

    void Write(const JsonValue& value) {
        switch (value.Kind()) {
        case JsonKind::Null: out += "null"; break;
        case JsonKind::Bool: out += value.As<bool>() ? "true" : "false"; break;
        case JsonKind::Integer: WriteNumber(value.As<int64_t>()); break;
        case JsonKind::Unsigned: WriteNumber(value.As<uint64_t>()); break;
        case JsonKind::Double: WriteDouble(value.As<double>()); break;
        case JsonKind::Text: WriteText(value.As<std::string>()); break;
        case JsonKind::Array: WriteAll(value.As<JsonArray>(), '[', ']'); break;
        case JsonKind::Object: WriteAll(value.As<JsonObject>(), '{', '}'); break;
        }
    }
};

} // namespace

std::string JsonValue::ToJson(bool indented) const {
    Writer writer{.indented = indented};
    writer.Write(*this);
    return std::move(writer.out);
}

} // namespace Qz
