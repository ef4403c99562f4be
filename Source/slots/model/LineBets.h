#pragma once
// Searches the result of WagerController::GetLineBetUnlocks(): the wagers per line that a machine offers, from the
// lowest to the highest.
//
//     const auto bets = game.Service<WagerController>().GetLineBetUnlocks();
//     GetNearestLineBetValue(bets, 150)            // 200 if the bets are 100, 200 and 500; for 600, it is 500
//
// No program uses this header yet.
#include "slots/model/WagerController.h"

namespace ZodaDerira2 {

using LineBets = std::vector<MetaInfoUnlock>;

bool IsLineBetUnlockedAtLevel(const LineBets& bets, int32_t level);     // whether a bet has exactly that level
int64_t GetLineBetUnlockedAtLevel(const LineBets& bets, int32_t level); // 0 if there is none
int64_t GetBetAtIndex(const LineBets& bets, int32_t index);             // -1 means the first; returns -1 past the end
int32_t GetWagerPerLineIndex(const LineBets& bets, int64_t wager);      // the first bet >= `wager`, or the last
int64_t GetNearestLineBetValue(const LineBets& bets, int64_t value);    // the wager at GetWagerPerLineIndex()

} // namespace ZodaDerira2
