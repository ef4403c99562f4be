#include "runtime/types/Equality.h"

#include <random>

namespace Qz::Detail {

TextSecret MakeTextSecret() noexcept {
    std::random_device random;
    const auto draw = [&] { return uint64_t{random()} << 32 | random(); };
    return {draw(), draw() | 1, draw() | 1};
}

} // namespace Qz::Detail
