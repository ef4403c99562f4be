#include "toolkit/hashing/KnuthHash.h"

#include "runtime/text/Utf.h"

namespace Qz::Core::Hashing {

namespace {
template<class Number> Number HashUnits(std::string_view text, Number start, Number factor) {
    Number hash = start;
    for (char16_t unit : Utf16Units(text)) hash = (hash + unit) * factor;
    return hash;
}
} // namespace

uint64_t KnuthHash::Hash64(std::string_view text) {
    return HashUnits<uint64_t>(text, 3074457345618258791u, 3074457345618258799u);
}

uint32_t KnuthHash::Hash32(std::string_view text) { return HashUnits<uint32_t>(text, 2654435761u, 2654435761u); }

} // namespace Qz::Core::Hashing
