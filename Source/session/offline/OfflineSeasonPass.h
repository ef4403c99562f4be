#pragma once
// The rewards of the season pass that were claimed, in the form that the server's service uses. Each is granted
// once. Finding a reward doesn't claim it. It counts as claimed when the server's action "claim_zidor_pass_reward" says
// so: if a claim is refused, or fails, the reward is still there.
//
//     FindPassMilestone(document, request)          // the path of the reward's content; null if not available
//     document = WithPassClaim(document, claim)     // the action's record
//     PassProgressIn(document, season)              // what was claimed there, as the client reads it
#include "content/Names.h"
#include "runtime/json/JsonValue.h"

namespace Brackwen::Client {

inline constexpr std::string_view cPassDocument = "zidor_pass_progress"; // covers the latest seasons with claims

JsonValue PassProgressIn(const JsonValue& document, const JsonValue& season); // null if nothing was claimed there

// The requests are those of the claiming commands (game/pass/ZidorPassCommands.h).
JsonValue FindPassMilestone(const JsonValue& document, const JsonValue& request);
JsonValue FindPassBonus(const JsonValue& document, const JsonValue& request);
JsonValue WithPassClaim(const JsonValue& document, const JsonValue& claim);
JsonValue WithoutPassClaims(const JsonValue& document, const JsonValue& season); // for testers, who begin it again

} // namespace Brackwen::Client
