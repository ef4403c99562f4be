#include "slots/model/LineBets.h"

namespace ZodaDerira2 {

bool IsLineBetUnlockedAtLevel(const LineBets& bets, int32_t level) {
    return std::ranges::find(bets, level, &MetaInfoUnlock::level) != bets.end();
}

int64_t GetLineBetUnlockedAtLevel(const LineBets& bets, int32_t level) {
    const auto found = std::ranges::find(bets, level, &MetaInfoUnlock::level);
    return found == bets.end() ? 0 : found->value;
}

int64_t GetBetAtIndex(const LineBets& bets, int32_t index) {
    const auto place = static_cast<size_t>(index == -1 ? 0 : index);
    return place < bets.size() ? bets[place].value : -1;
}

int32_t GetWagerPerLineIndex(const LineBets& bets, int64_t wager) {
    const auto found = std::ranges::lower_bound(bets, wager, {}, &MetaInfoUnlock::value);
    return static_cast<int32_t>(std::min(found - bets.begin(), std::max<ptrdiff_t>(std::ssize(bets) - 1, 0)));
}

int64_t GetNearestLineBetValue(const LineBets& bets, int64_t value) {
    return bets.empty() ? value : bets[static_cast<size_t>(GetWagerPerLineIndex(bets, value))].value;
}

} // namespace ZodaDerira2
