#pragma once
// The client for the account server, which maps a person's identity at a provider to an account. Requests are
// form-encoded, and responses are JSON:
//
//     POST login   provider, uuid, token             finds an identity's account; the token proves the identity
//     POST create  the same                          creates an account for an identity that has none
//     POST bind    the same, with qzid, auth_token   adds the identity to the account of this device
//          merge=1                                   even if the identity has another account, which it then loses
//
//     {"qzid": "42", "token": "…", "dcc": {…}}       the player's id and token, and the player's content patch, if any
//                                                    (session/delivery/patches/Manifests.h)
//     {"error": "UnboundProviderUUID"}               login: the identity has no account
//     {"error": "ExistingAuthBinding", "data": […]}  bind: the identity has another account; "data" describes both
//
// Creating an account twice for the same identity returns the existing account, even if both requests are concurrent.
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

// Thrown if the identity already belongs to another account.
class QzAuthExistingBindingException : public QzAuthException {
public:
    explicit QzAuthExistingBindingException(JsonArray conflictData)
        : QzAuthException("ExistingAuthBinding"), ConflictData(std::move(conflictData)) {}
    const JsonArray ConflictData; // one object for each account
};

// A person's identity at a provider, such as a social network.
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
