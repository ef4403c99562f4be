// Parses JSON text. Boost.JSON handles the grammar, and TreeBuilder builds the tree of JsonValues.
#include "runtime/Exception.h"
#include "runtime/json/JsonValue.h"
#include "runtime/text/ReadFloat.h"
#include "runtime/text/Utf.h"

#include <algorithm>
#include <charconv>

#include <boost/json/basic_parser_impl.hpp>

namespace Qz {

namespace {

namespace bj = boost::json;

// Receives the parser's events, and adds each value to the innermost open array or object.
struct TreeBuilder {
    static constexpr size_t max_object_size = SIZE_MAX;
    static constexpr size_t max_array_size = SIZE_MAX;
    static constexpr size_t max_key_size = SIZE_MAX;
    static constexpr size_t max_string_size = SIZE_MAX;

    struct Container {
        JsonValue value;
        std::string key; // the container's key in its parent object
    };
    std::vector<Container> open; // the innermost container is last
    std::string key;             // the key of the next value
    std::string text;            // a key or string that the parser passes in parts
    JsonValue root;
    bool uniqueNames = false;
    std::string duplicateKey; // the repeated key at which parsing stopped

    bool Append(bj::string_view part) {
        text.append(part.data(), part.size());
        return true;
    }
    bool AddValue(const std::string& valueKey, JsonValue value) {
        if (open.empty())
            root = std::move(value);
        else if (open.back().value.Is<JsonArray>())
            open.back().value.Edit<JsonArray>().Add(std::move(value));
        else
            open.back().value.Edit<JsonObject>().Set(valueKey, std::move(value));
        return true;
    }
    bool BeginContainer(JsonValue value) {
        open.push_back({std::move(value), std::move(key)});
        return true;
    }
    bool EndContainer() {
        Container ended = std::move(open.back());
        open.pop_back();
        return AddValue(ended.key, std::move(ended.value));
    }

    bool on_document_begin(bj::error_code&) { return true; }
    bool on_document_end(bj::error_code&) { return true; }
    bool on_object_begin(bj::error_code&) { return BeginContainer(JsonObject()); }
    bool on_object_end(size_t, bj::error_code&) { return EndContainer(); }
    bool on_array_begin(bj::error_code&) { return BeginContainer(JsonArray()); }
    bool on_array_end(size_t, bj::error_code&) { return EndContainer(); }
    bool on_key_part(bj::string_view part, size_t, bj::error_code&) { return Append(part); }
    bool on_key(bj::string_view part, size_t, bj::error_code& error) {
        Append(part);
        key = ReplaceInvalidUtf8(std::exchange(text, {}));
        if (!uniqueNames || !open.back().value.As<JsonObject>().Contains(key)) return true;
        duplicateKey = key;
        error = bj::error::syntax;
        return false;
    }
    bool on_string_part(bj::string_view part, size_t, bj::error_code&) { return Append(part); }
    bool on_string(bj::string_view part, size_t, bj::error_code&) {
        Append(part);
        return AddValue(key, ReplaceInvalidUtf8(std::exchange(text, {})));
    }
    bool on_number_part(bj::string_view, bj::error_code&) { return true; }
    bool on_int64(int64_t value, bj::string_view, bj::error_code&) { return AddValue(key, value); }
    bool on_uint64(uint64_t value, bj::string_view, bj::error_code&) { return AddValue(key, value); }
    // Parses the digits again, because the last digit of the parser's own result may be wrong.
    bool on_double(double value, bj::string_view digits, bj::error_code&) {
        ReadFloat<double>(digits, value);
        return AddValue(key, value);
    }
    bool on_bool(bool value, bj::error_code&) { return AddValue(key, value); }
    bool on_null(bj::error_code&) { return AddValue(key, nullptr); }
    bool on_comment_part(bj::string_view, bj::error_code&) { return true; }
    bool on_comment(bj::string_view, bj::error_code&) { return true; }
};

// Returns the UTF-16 code unit of the escape sequence at `at`, such as \u20AC. Returns 0 if there is none.
uint16_t EscapedUnit(std::string_view text, size_t at) {
    const std::string_view escape = text.substr(std::min(at, text.size()), 6);
    uint16_t unit = 0;
    if (escape.size() < 6 || !escape.starts_with("\\u")) return 0;
    const char* end = escape.data() + escape.size();
    return std::from_chars(escape.data() + 2, end, unit, 16).ptr == end ? unit : uint16_t{0};
}

// Replaces escaped lone surrogates with \uFFFD. Otherwise, a single broken name would make the whole document
// unreadable.
std::string_view ReplaceLoneSurrogates(std::string_view text, std::string& scratch) {
    for (size_t at = text.find('\\'); at < text.size(); at = text.find('\\', at)) {
        const uint16_t unit = EscapedUnit(text, at);
        const bool isFirst = (unit & 0xFC00) == 0xD800, isSecond = (unit & 0xFC00) == 0xDC00;
        if (isFirst && (EscapedUnit(text, at + 6) & 0xFC00) == 0xDC00) {
            at += 12;
        } else if (isFirst || isSecond) {
            if (scratch.empty()) text = scratch = text;
            scratch.replace(at + 2, 4, "FFFD");
            at += 6;
        } else {
            at += 2;
        }
    }
    return text;
}

[[noreturn]] void RaiseAt(std::string_view text, size_t position, const std::string& problem) {
    std::string_view before = text.substr(0, position);
    size_t line = 1 + static_cast<size_t>(std::ranges::count(before, '\n'));
    size_t column = before.size() - (before.rfind('\n') + 1) + 1;
    throw FormatException("The JSON text can't be read at line " + std::to_string(line) + ", column " +
                          std::to_string(column) + ": " + problem + ".");
}

} // namespace

JsonValue JsonValue::Parse(std::string_view given, JsonLimits limits) {
    if (given.size() > limits.size)
        throw FormatException("The JSON text is longer than " + std::to_string(limits.size) + " bytes.");
    std::string scratch;
    const std::string_view text = ReplaceLoneSurrogates(given, scratch);
    bj::parse_options options;
    options.allow_comments = true;
    options.allow_invalid_utf8 = true; // TreeBuilder replaces invalid UTF-8
    options.max_depth = limits.depth;
    bj::basic_parser<TreeBuilder> parser(options);
    parser.handler().uniqueNames = limits.uniqueNames;
    bj::error_code error;
    size_t read = parser.write_some(false, text.data(), text.size(), error);
    if (!error && read < text.size()) error = bj::error::extra_data;
    if (const std::string& name = parser.handler().duplicateKey; !name.empty())
        RaiseAt(text, read, "'" + name + "' occurs twice");
    if (error) RaiseAt(text, read, error.message());
    return std::move(parser.handler().root);
}

} // namespace Qz
