#include "core/localization/TextTable.h"

#include "runtime/Exception.h"
#include "runtime/text/Parse.h"
#include "runtime/text/Strings.h"

#include <mutex>

namespace Qz::Core {

namespace {

struct Line {
    std::optional<int32_t> id; // empty if the line isn't an entry
    std::string_view text;
};

Line ReadLine(std::string_view line) {
    constexpr std::string_view cBetween = "\",\"";
    const size_t open = line.find('"');
    const size_t between = open == line.npos ? line.npos : line.find(cBetween, open + 1);
    if (between == line.npos) return {};
    const size_t start = between + cBetween.size(), end = line.rfind('"');
    if (end < start) return {};
    return {TryParse<int32_t>(line.substr(open + 1, between - open - 1)), line.substr(start, end - start)};
}

} // namespace

std::optional<std::string> TextTable::Find(int32_t id) const {
    std::shared_lock lock(_mutex);
    const std::string* text = _texts.Find(id);
    return text ? std::optional(*text) : std::nullopt;
}

Dictionary<int32_t, std::string> TextTable::Texts() const {
    std::shared_lock lock(_mutex);
    return _texts;
}

std::string TextTable::Register(int32_t id, std::string_view source) {
    std::lock_guard lock(_mutex);
    if (!_sources.TryAdd(id, std::string(source)) && _sources.At(id) != source)
        throw InvalidOperationException("Loc string hash collision");
    _texts.TryAdd(id, std::string(source));
    return _texts.At(id);
}

std::string TextTable::FindOrAdd(int32_t id, std::string_view text) {
    std::lock_guard lock(_mutex);
    _texts.TryAdd(id, std::string(text));
    return _texts.At(id);
}

void TextTable::Load(std::string_view locCSV) {
    std::lock_guard lock(_mutex);
    for (std::string_view line : Split(locCSV, '\n'))
        if (const Line entry = ReadLine(line); entry.id) _texts[*entry.id] = entry.text;
}

void TextTable::Clear() {
    std::lock_guard lock(_mutex);
    _texts.Clear();
    _sources.Clear();
}

} // namespace Qz::Core
