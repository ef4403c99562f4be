#include "serialization/metadata/DataNode.h"

#include "core/helpers/UntypedData.h"
#include "runtime/text/Collation.h"

#include <algorithm>

namespace Qz::Serialization::DataNode {

static bool IsCapital(char c) { return c >= 'A' && c <= 'Z'; }

std::string FormatKey(std::string_view name) {
    const size_t start = name.find_first_not_of('_');
    if (start == name.npos) return std::string(name);
    name = name.substr(start, name.find_last_not_of('_') + 1 - start);

    // An upper-case letter begins a word if the previous character isn't upper-case, or if a lower-case letter follows,
    // like the "S" in "IOStream".
    auto beginsWord = [&](size_t i) {
        if (i == 0 || !IsCapital(name[i]) || name[i - 1] == '_') return false;
        return !IsCapital(name[i - 1]) || (i + 1 < name.size() && !IsCapital(name[i + 1]) && name[i + 1] != '_');
    };
    std::string key;
    for (size_t i = 0; i < name.size(); ++i) {
        if (beginsWord(i)) key += '_';
        key += IsCapital(name[i]) ? static_cast<char>(name[i] - 'A' + 'a') : name[i];
    }
    return key;
}

JsonObject Sort(const JsonObject& node) {
    std::vector<std::pair<std::string_view, const JsonValue*>> members;
    for (const auto& [key, value] : node) members.emplace_back(key, &value);
    std::sort(members.begin(), members.end(),
              [](const auto& a, const auto& b) { return CompareNames(a.first, b.first) < 0; });
    JsonObject sorted;
    for (const auto& [key, value] : members) sorted.Set(key, *value);
    return sorted;
}

std::string ReadText(const JsonValue& data) { return data.IsNull() ? std::string() : data.As<std::string>(); }

std::optional<int32_t> ReadNumber(const JsonValue& data) {
    if (data.IsNull()) return std::nullopt;
    return Core::ConvertTo<int32_t>(Core::ViewOf(data));
}

bool ReadFlag(const JsonValue& data) { return !data.IsNull() && Core::ConvertTo<bool>(Core::ViewOf(data)); }

} // namespace Qz::Serialization::DataNode
