#pragma once
// Finds wagers per line among those that a machine offers, the lowest first, each with the level that unlocks it.
//
//     const auto bets = game.Service<WagerController>().GetLineBetUnlocks();
//     GetNearestLineBetValue(bets, 150)            // 200, of 100, 200 and 500; 500 for all that is above it
//
// No program uses this header yet.
#include "slots/model/WagerController.h"

namespace ZodaDerira2 {

using LineBets = std::vector<MetaInfoUnlock>;

bool IsLineBetUnlockedAtLevel(const LineBets& bets, int32_t level);     // by exactly that level
int64_t GetLineBetUnlockedAtLevel(const LineBets& bets, int32_t level); // 0 if there is none
int64_t GetBetAtIndex(const LineBets& bets, int32_t index);             // -1 means the first; returns -1 past the end
int32_t GetWagerPerLineIndex(const LineBets& bets, int64_t wager);      // the first that is no lower, or the last
int64_t GetNearestLineBetValue(const LineBets& bets, int64_t value);    // the value of that bet

} // namespace ZodaDerira2
