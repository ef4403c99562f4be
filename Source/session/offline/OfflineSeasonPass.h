#pragma once
// What the player has claimed of the season pass, as the server's service for it keeps it: each reward is given once.
//
//     ClaimPassMilestone(documents, request)        // the path of the reward's content; null if he can't have it
//     PassProgressIn(documents.FetchSharedValue(cPassDocument), season)   // the record, as the client reads it
//
// A claim counts from the end of the server's call on, so one that fails takes nothing away.
#include "session/offline/OfflineSharedDataProvider.h"

namespace Brackwen::Client {

inline constexpr std::string_view cPassDocument = "zidor_pass_progress"; // of the latest seasons in which he claimed

JsonValue PassProgressIn(const JsonValue& document, const JsonValue& season); // null if he has claimed nothing there

// The requests are those of the claiming commands (game/pass/ZidorPassCommands.h).
JsonValue ClaimPassMilestone(OfflineSharedDataProvider& documents, const JsonValue& request);
JsonValue ClaimPassBonusBank(OfflineSharedDataProvider& documents, const JsonValue& request);

} // namespace Brackwen::Client
