#pragma once
// The account server. It signs players in, and identifies them by their tokens. Anyone who sends a player's token is
// treated as that player. session/accounts/AccountServer.h lists the requests.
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

std::string NewToken(); // returns a random token that can't be guessed
JsonObject SignIn(Records& records, const std::string& command, const Form& form);
int64_t FindPlayer(Records& records, const std::string& token); // throws InvalidOperationException for unknown tokens

} // namespace Brackwen::Client::Testing
