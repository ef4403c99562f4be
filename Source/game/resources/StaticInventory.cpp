#include "game/resources/StaticInventory.h"

namespace Brackwen::Sim {

StackGrant StackGrant::Of(int32_t count, int32_t softLimit, int32_t amount, bool honorSoftCap) {
    if (honorSoftCap && count >= softLimit) return {0, count};
    const int64_t sum = int64_t{count} + amount;
    if (honorSoftCap && sum > softLimit) return {softLimit - count, softLimit};
    return {amount, static_cast<int32_t>(std::clamp<int64_t>(sum, 0, INT32_MAX))};
}

} // namespace Brackwen::Sim
