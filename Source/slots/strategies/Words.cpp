#include "slots/strategies/Words.h"

namespace ZodaDerira2 {

std::string Word(const Words& words, size_t at, std::string_view byDefault) {
    return at < words.size() ? words[at] : std::string(byDefault);
}

Vec3 Word(const Words& words, size_t at, Vec3 byDefault) {
    if (at >= words.size()) return byDefault;
    const auto parts = Split(words[at], ',');
    float* const numbers[] = {&byDefault.x, &byDefault.y, &byDefault.z};
    for (size_t i = 0; i < std::min(parts.size(), std::size(numbers)); ++i) *numbers[i] = Parse<float>(parts[i]);
    return byDefault;
}

} // namespace ZodaDerira2
