#pragma once
// The account server (session/accounts/AccountServer.h lists its requests): signs in to accounts, and finds the player
// of a token. Anyone who sends a player's token is treated as that player.
//
//     JsonObject answer = SignIn(records, "create", fields);          // {"qzid": "1001", "token": "…"}
//     int64_t player = FindPlayer(records, fields.At("access_token"));
#include "engine/LoopbackServer.h"
#include "service/Records.h"

namespace Brackwen::Client::Testing {

using Form = Engine::Testing::LoopbackServer::Form;

inline std::string FieldIn(const Form& form, std::string_view name) {
    const std::string* field = form.Find(name);
    return field ? *field : "";
}

std::string NewToken(); // a token that can't be guessed
JsonObject SignIn(Records& records, const std::string& command, const Form& form);
int64_t FindPlayer(Records& records, const std::string& token); // throws InvalidOperationException if it is unknown

} // namespace Brackwen::Client::Testing
