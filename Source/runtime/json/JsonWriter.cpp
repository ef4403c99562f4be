#include "runtime/json/JsonValue.h"

#include <charconv>
#include <cmath>

namespace Qz {

namespace {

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
        out += '"';
        for (char character : text) {
            if (size_t at = cEscaped.find(character); at != cEscaped.npos)
                (out += '\\') += cLetters[at];
            else if (static_cast<uint8_t>(character) < 0x20)
                ((out += "\\u00") += cHex[character >> 4]) += cHex[character & 15];
            else
                out += character;
        }
        out += '"';
    }

    template<class T> void WriteNumber(T number) {
        char digits[32];
        out.append(digits, std::to_chars(digits, std::end(digits), number).ptr);
    }

    // The fewest digits that read back as the same number, and as a floating-point one.
    void WriteDouble(double number) {
        if (!std::isfinite(number)) {
            out += "null"; // JSON has no word for it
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
