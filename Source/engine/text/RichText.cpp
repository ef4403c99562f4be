#include "engine/text/RichText.h"

#include "runtime/text/ReadFloat.h"
#include "runtime/text/Strings.h"

namespace Qz::Engine {

namespace {

struct Mark {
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

bool Apply(const Mark& mark, TextSpan& style, std::vector<std::string>& links) {
    if (mark.name == "b") return style.isBold = true;
    if (mark.name == "i") return style.isItalic = true;
    if (mark.name == "u") return style.isUnderlined = true;
    if (mark.name == "nobr") return style.staysTogether = true;
    if (mark.name == "color") return (style.color = ReadColor(mark.value)).has_value();
    if (mark.name == "size") {
        const bool isPart = mark.value.ends_with('%');
        const auto number = ReadNumber(mark.value.substr(0, mark.value.size() - isPart));
        if (number) isPart ? style.relativeSize *= number.value() / 100 : style.fixedSize = number.value();
        return number.has_value();
    }
    if (mark.name == "link") {
        const auto known = std::ranges::find(links, mark.value);
        style.link = static_cast<int32_t>(known - links.begin());
        if (known == links.end()) links.emplace_back(mark.value);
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
            if (!Take(text.substr(open + 1, close - open - 1), text.substr(from, open - from))) {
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
    // Returns false if this isn't a mark. Otherwise the text before it is added first.
    bool Take(std::string_view inside, std::string_view before) {
        if (inside.starts_with('/')) {
            const auto open = std::find_if(_open.rbegin(), _open.rend(),
                                           [&](const Mark& mark) { return mark.name == inside.substr(1); });
            if (open == _open.rend()) return false;
            Add(before);
            _open.erase(std::next(open).base());
            _style = {};
            for (const Mark& mark : _open) Apply(mark, _style, _text.links);
            return true;
        }
        const size_t equals = std::min(inside.find('='), inside.size());
        Mark mark{inside.substr(0, equals), inside.substr(std::min(equals + 1, inside.size()))};
        if (mark.value.size() > 1 && mark.value.starts_with('"') && mark.value.ends_with('"'))
            mark.value = mark.value.substr(1, mark.value.size() - 2);
        if (mark.name == "br") {
            Add(before);
            Add("\n");
            return true;
        }
        if (mark.name == "sprite" && !mark.value.empty()) {
            Add(before);
            _text.spans.push_back(_style);
            _text.spans.back().sprite = mark.value;
            return true;
        }
        TextSpan style = _style;
        if (!Apply(mark, style, _text.links)) return false;
        Add(before);
        _style = style;
        _open.push_back(mark);
        return true;
    }

    void Add(std::string_view text) {
        if (text.empty()) return;
        _text.spans.push_back(_style);
        _text.spans.back().text = text;
    }

    RichText _text;
    TextSpan _style;
    std::vector<Mark> _open;
};

} // namespace

RichText RichText::Parse(std::string_view text) {
    if (text.find('<') == text.npos) return {.spans = {{.text = std::string(text)}}};
    return Parser().Read(text);
}

// Puts an invisible character, the word joiner, after each "<", so that the parser recognises no mark.
std::string RichText::Escape(std::string_view text) { return Replace(Replace(text, "<", "<\u2060"), "\n", " "); }

} // namespace Qz::Engine
