#include "core/hashing/FNVHasher.h"

#include "runtime/text/Utf.h"

namespace Qz::Core::Hashing {

FNVHasher& FNVHasher::Combine(std::string_view text) {
    for (char16_t unit : Utf16Units(text)) Combine(static_cast<int32_t>(unit));
    return *this;
}

int32_t HashingExt::FNVHash(std::string_view text) { return FNVHasher::Create().Combine(text).Hash(); }

} // namespace Qz::Core::Hashing
