#pragma once
// The offline player's score on each scoreboard, stored with the player's documents. Other players' scores aren't
// stored.
//
//     UpdateOfflineScore(documents, update, now);          // `update` comes from the action "update_scoreboard"
//     OfflineScoreOn("london_2026-01-05", documents)       // 0 if the player isn't on that board
#include "runtime/time/DateTime.h"
#include "session/offline/OfflineSharedDataProvider.h"

namespace Brackwen::Client {

void UpdateOfflineScore(OfflineSharedDataProvider& documents, const JsonValue& update, DateTime now);
int32_t OfflineScoreOn(const std::string& scoreboard, const OfflineSharedDataProvider& documents);

} // namespace Brackwen::Client
