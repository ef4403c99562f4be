#include "slots/strategies/Words.h"

namespace ZodaDerira2 {

std::string Word(const Words& words, size_t at, std::string_view byDefault) {
    return at < words.size() ? words[at] : std::string(byDefault);
}

} // namespace ZodaDerira2
