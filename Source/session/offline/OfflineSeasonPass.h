#pragma once
// Functions for the document in which the server records the claimed rewards of the season pass. Each reward is granted
// once. FindPassMilestone and FindPassBonus don't claim a reward: the server's action "claim_zidor_pass_reward" does.
// So a reward whose claim was refused, or failed, can still be claimed.
//
//     FindPassMilestone(document, request)          // the path of the reward's content; null if not available
//     document = WithPassClaim(document, claim)     // `claim` is the parameter of the server's action
//     PassProgressIn(document, season)              // the claims of that season, as the client reads them
#include "content/Names.h"
#include "runtime/json/JsonValue.h"

namespace Brackwen::Client {

inline constexpr std::string_view cPassDocument = "zidor_pass_progress"; // has the claims of the latest seasons

JsonValue PassProgressIn(const JsonValue& document, const JsonValue& season); // null if the season has no claims

// The requests are those of the claiming commands (game/pass/ZidorPassCommands.h).
JsonValue FindPassMilestone(const JsonValue& document, const JsonValue& request);
JsonValue FindPassBonus(const JsonValue& document, const JsonValue& request);
JsonValue WithPassClaim(const JsonValue& document, const JsonValue& claim);
JsonValue WithoutPassClaims(const JsonValue& document, const JsonValue& season); // for testers who restart the season

} // namespace Brackwen::Client
