#pragma once
// Functions for the document in which the server records the claimed rewards of the season pass. Each reward can be
// claimed once. FindPassMilestone() and FindPassBonus() only look up a reward; the server action
// "claim_zidor_pass_reward" claims it. So the reward stays available if the claim is refused or fails.
//
//     FindPassMilestone(document, request)          // the reward's content path; null if it isn't available
//     document = WithPassClaim(document, claim)     // `claim` is the parameter of the server action
//     PassProgressIn(document, season)              // the season's claims, in the client's format
#include "content/Names.h"
#include "runtime/json/JsonValue.h"

namespace Brackwen::Client {

inline constexpr std::string_view cPassDocument = "zidor_pass_progress"; // contains the claims of the latest seasons

JsonValue PassProgressIn(const JsonValue& document, const JsonValue& season); // null if the season has no claims

// `request` comes from the commands that claim rewards (game/pass/ZidorPassCommands.h).
JsonValue FindPassMilestone(const JsonValue& document, const JsonValue& request);
JsonValue FindPassBonus(const JsonValue& document, const JsonValue& request);
JsonValue WithPassClaim(const JsonValue& document, const JsonValue& claim);
JsonValue WithoutPassClaims(const JsonValue& document, const JsonValue& season); // for testers who restart the season

} // namespace Brackwen::Client
