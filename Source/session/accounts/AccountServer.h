#pragma once
// The service that knows which account belongs to a person. It receives forms, and answers with JSON:
//
//     POST login   provider, uuid, token             who has signed in, and the provider's proof of it
//     POST create  the same                          creates an account for a person who has none
//     POST bind    the same, with qzid, auth_token   connects the person to the account of this device
//          merge=1                                   even if the person has another account, which is given up
//
//     {"qzid": "42", "token": "…", "dcc": {…}}       the player, and the content patch for this player, if any
//                                                    (session/delivery/patches/Manifests.h)
//     {"error": "UnboundProviderUUID"}               login: the person has no account
//     {"error": "ExistingAuthBinding", "data": […]}  bind: the person has another account; the data describe both
//
// Creating the same account twice returns the first one, even if both requests come at the same time.
//
//     AccountServer server(clock, http, "https://accounts.example", "Bingo 1.0");
//     const JsonObject account = co_await server.Request("login", identity);
#include "content/Names.h"
#include "engine/device/Http.h"
#include "runtime/json/JsonValue.h"
#include "runtime/time/Clock.h"

namespace Brackwen::Client {

QZ_EXCEPTION(QzAuthException, Exception, "The account server refuses.");
QZ_EXCEPTION(QzAuthServerConnectionException, QzAuthException, "The account server can't be reached.");
QZ_EXCEPTION(QzAuthGeneralProviderException, QzAuthException, "The provider can't sign the player in.");
QZ_EXCEPTION(QzAuthUnboundException, QzAuthException, "Nobody has an account with this identity.");

// The identity belongs to another account already.
class QzAuthExistingBindingException : public QzAuthException {
public:
    explicit QzAuthExistingBindingException(JsonArray conflictData)
        : QzAuthException("ExistingAuthBinding"), ConflictData(std::move(conflictData)) {}
    const JsonArray ConflictData; // objects that describe the accounts
};

// A person, as known to a provider.
struct QzProviderAuthData {
    std::string provider, token, uuid;
    bool forceRefreshToken = false;

    static QzProviderAuthData FromJson(const JsonValue& json);
    JsonObject ToJson() const;
};

class AccountServer final : public Object {
public:
    using Fields = Dictionary<std::string, std::string>;

    AccountServer(Ref<IClock> clock, Ref<Engine::IQzHttpClient> http, std::string url, std::string client)
        : _clock(std::move(clock)), _http(std::move(http)), _url(std::move(url)), _client(std::move(client)) {}

    // Throws one of the exceptions above.
    Task<JsonObject> Request(std::string command, QzProviderAuthData identity, Fields more = {});

private:
    const Ref<IClock> _clock;
    const Ref<Engine::IQzHttpClient> _http;
    const std::string _url, _client;
};

} // namespace Brackwen::Client
