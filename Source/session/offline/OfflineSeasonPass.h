#pragma once
// What the player has got of the season pass, as the server's service for it keeps it: each reward is given once. Who
// asks for one takes nothing. It is noted when the server's action "claim_zidor_pass_reward" says that he has got it,
// so a claim that is refused, or fails, leaves the reward there.
//
//     FindPassMilestone(document, request)          // the path of the reward's content; null if he can't have it
//     document = WithPassClaim(document, claim)     // the action's record
//     PassProgressIn(document, season)              // what he has got there, as the client reads it
#include "content/Names.h"
#include "runtime/json/JsonValue.h"

namespace Brackwen::Client {

inline constexpr std::string_view cPassDocument = "zidor_pass_progress"; // of the latest seasons in which he claimed

JsonValue PassProgressIn(const JsonValue& document, const JsonValue& season); // null if he has claimed nothing there

// The requests are those of the claiming commands (game/pass/ZidorPassCommands.h).
JsonValue FindPassMilestone(const JsonValue& document, const JsonValue& request);
JsonValue FindPassBonus(const JsonValue& document, const JsonValue& request);
JsonValue WithPassClaim(const JsonValue& document, const JsonValue& claim);

} // namespace Brackwen::Client
