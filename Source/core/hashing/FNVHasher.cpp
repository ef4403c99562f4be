#include "core/hashing/FNVHasher.h"

#include "runtime/text/Utf.h"

namespace Qz::Core::Hashing {

FNVHasher& FNVHasher::Combine(std::string_view text) {
    // The upper three bytes of an ASCII character are zero, so hashing them only multiplies by Prime.
    size_t ascii = 0;
    for (; ascii < text.size() && static_cast<int8_t>(text[ascii]) >= 0; ++ascii) {
        _hash *= Prime * Prime * Prime;
        Combine(static_cast<uint8_t>(text[ascii]));
    }
    for (char16_t unit : Utf16Units(text.substr(ascii))) Combine(static_cast<int32_t>(unit));
    return *this;
}

int32_t HashingExt::FNVHash(std::string_view text) { return FNVHasher::Create().Combine(text).Hash(); }

} // namespace Qz::Core::Hashing
