#include "service/Accounts.h"

#include "runtime/Exception.h"
#include "runtime/text/Format.h"
#include "runtime/text/Parse.h"
#include "session/accounts/QzAuth.h"

#include <random>

namespace Brackwen::Client::Testing {

// The names of the records that map accounts ("provider uuid") and tokens to players.
static constexpr const char *cPlayers = "accounts", *cTokens = "tokens";
static constexpr int64_t cFirstPlayer = 1001;

std::string NewToken() {
    std::random_device random;
    return Format("{0:x8}{1:x8}{2:x8}{3:x8}", random(), random(), random(), random());
}

static std::string TokenOf(Records& records, const std::string& player) {
    for (const auto& [token, owner] : records[cTokens])
        if (owner == player) return token;
    return {};
}

JsonObject SignIn(Records& records, const std::string& command, const Form& form) {
    // Only a guest's uuid is a secret. To accept users of a social network, first ask the network whether the token
    // belongs to the uuid. Otherwise, anyone who knows a user's uuid could sign in as that user.
    if (FieldIn(form, "provider") != QzAuth::cGuest) return {{"error", "Unauthorized"}};
    const std::string identity = FieldIn(form, "provider") + " " + FieldIn(form, "uuid");
    const JsonValue known = records[cPlayers][identity];
    if (command == "bind") {
        const std::string player = FieldIn(form, "qzid");
        if (records[cTokens][FieldIn(form, "auth_token")] != player) return {{"error", "Unauthorized"}};
        if (!known.IsNull() && known != player && FieldIn(form, "merge").empty())
            return {{"error", "ExistingAuthBinding"},
                    {"data", JsonArray{JsonObject{{"qzid", known}}, JsonObject{{"qzid", player}}}}};
        records.Edit(cPlayers).Set(identity, player);
    } else if (known.IsNull()) {
        if (command != "create") return {{"error", "UnboundProviderUUID"}};
        const std::string player = std::to_string(cFirstPlayer + static_cast<int64_t>(records[cTokens].Count()));
        records.Edit(cTokens).Set(NewToken(), player);
        records.Edit(cPlayers).Set(identity, player);
    }
    const std::string player = records[cPlayers][identity].As<std::string>();
    return {{"qzid", player}, {"token", TokenOf(records, player)}};
}

int64_t FindPlayer(Records& records, const std::string& token) {
    const std::string* player = records[cTokens][token].TryAs<std::string>();
    if (!player) throw InvalidOperationException("Unauthorized");
    return Parse<int64_t>(*player);
}

} // namespace Brackwen::Client::Testing
