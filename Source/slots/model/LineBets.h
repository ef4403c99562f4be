#pragma once
// Functions that search the result of WagerController::GetLineBetUnlocks(), the wagers per line that a machine offers
// in ascending order.
//
//     const auto bets = game.Service<WagerController>().GetLineBetUnlocks();
//     GetNearestLineBetValue(bets, 150)            // 200 for bets of 100, 200 and 500; 500 for values above 500
//
// No program uses this header yet.
#include "slots/model/WagerController.h"

namespace ZodaDerira2 {

using LineBets = std::vector<MetaInfoUnlock>;

bool IsLineBetUnlockedAtLevel(const LineBets& bets, int32_t level);     // whether a bet unlocks at exactly this level
int64_t GetLineBetUnlockedAtLevel(const LineBets& bets, int32_t level); // 0 if no bet unlocks at this level
int64_t GetBetAtIndex(const LineBets& bets, int32_t index);             // -1 is the first bet; returns -1 past the end
int32_t GetWagerPerLineIndex(const LineBets& bets, int64_t wager);      // the first bet >= `wager`, or the last
int64_t GetNearestLineBetValue(const LineBets& bets, int64_t value);    // the wager at GetWagerPerLineIndex()

} // namespace ZodaDerira2
