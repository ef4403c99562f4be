#include "engine/text/RichText.h"

#include "runtime/text/ReadFloat.h"
#include "runtime/text/Strings.h"

namespace Qz::Engine {

namespace {

struct Tag {
    std::string_view name, value;
};

std::optional<float> ReadNumber(std::string_view text) {
    float number = 0;
    const auto [end, error] = ReadFloat(text, number);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

std::optional<Color> ReadColor(std::string_view text) {
    static const std::unordered_map<std::string_view, const char*> cNames{
        {"black", "#000000"}, {"white", "#ffffff"},  {"grey", "#808080"},   {"gray", "#808080"},
        {"red", "#ff0000"},   {"green", "#008000"},  {"blue", "#0000ff"},   {"yellow", "#ffff00"},
        {"cyan", "#00ffff"},  {"orange", "#ffa500"}, {"purple", "#a020f0"}, {"magenta", "#ff00ff"}};
    const auto name = cNames.find(text);
    const std::string hex(name == cNames.end() ? text : name->second);
    const bool isHex = (hex.size() == 7 || hex.size() == 9) && hex[0] == '#' &&
                       hex.find_first_not_of("0123456789abcdefABCDEF", 1) == hex.npos;
    return isHex ? std::optional(Color::FromHex(hex)) : std::nullopt;
}

bool Apply(const Tag& tag, TextSpan& style, std::vector<std::string>& links) {
    if (tag.name == "b") return style.isBold = true;
    if (tag.name == "i") return style.isItalic = true;
    if (tag.name == "u") return style.isUnderlined = true;
    if (tag.name == "nobr") return style.staysTogether = true;
    if (tag.name == "color") return (style.color = ReadColor(tag.value)).has_value();
    if (tag.name == "size") {
        const bool isPart = tag.value.ends_with('%');
        const auto number = ReadNumber(tag.value.substr(0, tag.value.size() - isPart));
        if (number) isPart ? style.relativeSize *= number.value() / 100 : style.fixedSize = number.value();
        return number.has_value();
    }
    if (tag.name == "link") {
        const auto known = std::ranges::find(links, tag.value);
        style.link = static_cast<int32_t>(known - links.begin());
        if (known == links.end()) links.emplace_back(tag.value);
        return true;
    }
    return false;
}

class Parser {
public:
    RichText Read(std::string_view text) {
        size_t from = 0;
        while (from < text.size()) {
            const size_t open = text.find('<', from), close = text.find('>', open);
            if (close == text.npos) break;
            if (!ReadTag(text.substr(open + 1, close - open - 1), text.substr(from, open - from))) {
                Add(text.substr(from, open + 1 - from));
                from = open + 1;
            } else {
                from = close + 1;
            }
        }
        Add(text.substr(std::min(from, text.size())));
        return std::move(_text);
    }

private:
    // Adds the text `before` the tag, then reads the tag. If `inside` isn't a tag, adds nothing and returns false.
    bool ReadTag(std::string_view inside, std::string_view before) {
        if (inside.starts_with('/')) {
            const auto open = std::find_if(_open.rbegin(), _open.rend(),
                                           [&](const Tag& tag) { return tag.name == inside.substr(1); });
            if (open == _open.rend()) return false;
            Add(before);
            _open.erase(std::next(open).base());
            _style = {};
            for (const Tag& tag : _open) Apply(tag, _style, _text.links);
            return true;
        }
        const size_t equals = std::min(inside.find('='), inside.size());
        Tag tag{inside.substr(0, equals), inside.substr(std::min(equals + 1, inside.size()))};
        if (tag.value.size() > 1 && tag.value.starts_with('"') && tag.value.ends_with('"'))
            tag.value = tag.value.substr(1, tag.value.size() - 2);
        if (tag.name == "br") {
            Add(before);
            Add("\n");
            return true;
        }
        if (tag.name == "sprite" && !tag.value.empty()) {
            Add(before);
            _text.spans.push_back(_style);
            _text.spans.back().sprite = tag.value;
            return true;
        }
        TextSpan style = _style;
        if (!Apply(tag, style, _text.links)) return false;
        Add(before);
        _style = style;
        _open.push_back(tag);
        return true;
    }

    void Add(std::string_view text) {
        if (text.empty()) return;
        _text.spans.push_back(_style);
        _text.spans.back().text = text;
    }

    RichText _text;
    TextSpan _style;
    std::vector<Tag> _open;
};

} // namespace

RichText RichText::Parse(std::string_view text) {
    if (text.find('<') == text.npos) return {.spans = {{.text = std::string(text)}}};
    return Parser().Read(text);
}

// Inserts an invisible character, the word joiner, after each "<", so that the parser doesn't recognise any tags.
std::string RichText::Escape(std::string_view text) { return Replace(Replace(text, "<", "<\u2060"), "\n", " "); }

} // namespace Qz::Engine
