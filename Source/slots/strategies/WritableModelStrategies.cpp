#include "slots/strategies/WritableModelStrategies.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(WritableModelUtilityStrategy, AViewStrategy, (),
            (ClearValue, AddLongValue, AddValue, AddValueFromModel, ValueExists))
QZ_STRATEGY(StateAccessStrategy, AViewStrategy, (), (SetCurrentState))

namespace {

template<class T> std::optional<Value> ParseNumbers(const std::vector<std::string_view>& parts) {
    if (!TryParse<T>(parts[0])) return std::nullopt;
    std::vector<T> list;
    for (const std::string_view part : parts)
        if (const auto number = TryParse<T>(part)) list.push_back(*number);
    return list;
}

std::string_view WithoutBrackets(const std::string& text) {
    return std::string_view(text).substr(1, text.size() < 2 ? 0 : text.size() - 2);
}

// Returns an empty Value for an empty list.
Value ParseList(const std::string& text) {
    const auto parts = Split(WithoutBrackets(text), ',');
    if (parts[0].empty()) return {};
    if (auto list = ParseNumbers<int32_t>(parts)) return *list;
    if (auto list = ParseNumbers<float>(parts)) return *list;
    return Words(parts.begin(), parts.end());
}

Value ParseVector(const std::string& text) {
    const auto parts = Split(WithoutBrackets(text), ',');
    const auto part = [&](size_t at) { return at < parts.size() ? TryParse<float>(parts[at]).value_or(0.0f) : 0.0f; };
    return Vec3{part(0), part(1), part(2)};
}

Value ParseValue(const std::string& text) {
    if (text.starts_with('(')) return ParseList(text);
    if (text.starts_with('<')) return ParseVector(text);
    if (const auto number = TryParse<int32_t>(text)) return *number;
    if (const auto number = TryParse<float>(text)) return *number;
    if (const auto flag = TryParse<bool>(text)) return *flag;
    return text;
}

} // namespace

void WritableModelUtilityStrategy::AddLongValue(const Words& words) {
    const auto number = words.size() == 2 ? TryParse<int64_t>(words[1]) : std::nullopt;
    if (number) Values().Set(words[0], *number);
}

void WritableModelUtilityStrategy::AddValue(const Words& words) {
    const Value value = words.size() == 2 ? ParseValue(words[1]) : Value();
    if (!value.IsEmpty()) Values().Set(words[0], value);
}

void WritableModelUtilityStrategy::ValueExists(const Words& words) {
    const Value* value = words.size() == 1 ? Values().Find(words[0]) : nullptr;
    if (value && !value->IsEmpty()) DispatchEvent(CoreEvents::CHANGE_STATE, words[0] + "Exists");
}

} // namespace ZodaDerira2::Strategies
