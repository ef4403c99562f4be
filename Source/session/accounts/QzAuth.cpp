#include "session/accounts/QzAuth.h"

#include "core/config/Json.h"
#include "core/logging/QzLogger.h"
#include "runtime/tasks/TaskCompletionSource.h"

#include <random>

namespace Brackwen::Client {

static constexpr std::string_view cAccounts = "accounts", cGuestIdentity = "guest";

namespace {

class GuestProvider final : public Object, public IQzAuthProvider {
public:
    explicit GuestProvider(Ref<SecureStorage> secrets) : _secrets(std::move(secrets)) {}
    std::string Name() const override { return QzAuth::cGuest; }
    void Logout() override { _secrets->Delete(cGuestIdentity); }

    // Saves a new identity before it is used, because the player would lose the account without it. If the file was
    // unreadable until now, Save() replaces the new identity with the one in the file.
    Task<QzProviderAuthData> Authenticate() override {
        if (_secrets->GetText(cGuestIdentity).empty()) {
            const QzProviderAuthData guest{.provider = Name(), .token = CreateSecret(), .uuid = CreateSecret()};
            const std::string newIdentity = JsonValue(guest.ToJson()).ToJson();
            _secrets->SetText(cGuestIdentity, newIdentity);
            if (!_secrets->Save() && _secrets->GetText(cGuestIdentity) == newIdentity) {
                Logout(); // otherwise, the next attempt would use the unsaved identity
                throw Engine::UnwritableFileException("The guest's identity can't be saved.");
            }
        }
        return CompletedTask(QzProviderAuthData::FromJson(JsonValue::Parse(_secrets->GetText(cGuestIdentity))));
    }

private:
    static std::string CreateSecret() {
        std::random_device random;
        std::string secret;
        for (int32_t part = 0; part < 4; ++part) secret += Format("{0:x8}", static_cast<uint32_t>(random()));
        return secret;
    }

    const Ref<SecureStorage> _secrets;
};

} // namespace

QzAuth::QzAuth(Ref<AccountServer> server, Ref<SecureStorage> secrets)
    : _server(std::move(server)), _secrets(std::move(secrets)) {
    RegisterAuthProvider(New<GuestProvider>(_secrets));
}

Ref<IQzAuthProvider> QzAuth::GetAuthProvider(const std::string& name) const {
    const Ref<IQzAuthProvider>* provider = _providers.Find(name);
    if (!provider) throw ArgumentException(name + " is not a valid provider");
    return *provider;
}

static JsonObject AccountsIn(const SecureStorage& secrets) {
    const std::string accounts = secrets.GetText(cAccounts);
    return accounts.empty() ? JsonObject() : JsonValue::Parse(accounts).As<JsonObject>();
}

// All stored accounts belong to the same player, so the first one is enough.
std::string QzAuth::LastPlayerID(const SecureStorage& secrets) {
    const JsonObject accounts = AccountsIn(secrets);
    return accounts.IsEmpty() ? "" : Json::GetValue<std::string>(accounts.begin()->second, "qzid");
}

std::optional<QzLocalAuthData> QzAuth::GetCachedAuthData(const std::string& provider) const {
    const JsonValue account = AccountsIn(*_secrets)[provider];
    if (account.IsNull()) return std::nullopt;
    const auto text = [&](std::string_view key) { return Json::GetValue<std::string>(account, key); };
    return QzLocalAuthData{text("qzid"), text("token"), provider, text("providerUUID")};
}

QzLocalAuthData QzAuth::StoreAccount(const JsonObject& reply, const QzProviderAuthData& identity) {
    const auto text = [&](std::string_view key) { return Json::GetValue<std::string>(reply, key); };
    QzLocalAuthData account{text("qzid"), text("token"), identity.provider, identity.uuid};
    if (account.qzid.empty() || account.token.empty())
        throw QzAuthServerConnectionException("The account server doesn't say who the player is.");
    if (const JsonObject* patches = reply["dcc"].TryAs<JsonObject>()) _patchesAtLogin = *patches;
    // Keeps only the accounts that belong to this player.
    JsonObject accounts;
    for (const auto& [provider, known] : AccountsIn(*_secrets))
        if (known["qzid"] == JsonValue(account.qzid)) accounts.Set(provider, known);
    accounts.Set(account.provider,
                 JsonObject{{"qzid", account.qzid}, {"token", account.token}, {"providerUUID", account.providerUUID}});
    _secrets->SetText(cAccounts, JsonValue(accounts).ToJson());
    return account;
}

Task<JsonObject> QzAuth::LoginOrCreate(QzProviderAuthData identity) {
    try {
        co_return co_await _server->Request("login", identity);
    } catch (const QzAuthUnboundException&) {
    }
    QzLogger::LogNormal("QzAuth", "{0} has no account yet. New account will be created", identity.provider);
    co_return co_await _server->Request("create", identity);
}

Task<QzLocalAuthData> QzAuth::Authenticate(std::string provider) {
    const QzProviderAuthData identity = co_await GetAuthProvider(provider)->Authenticate();
    const Task<QzLocalAuthData> account = FindAccount(_lastSearch, identity);
    _lastSearch = account;
    co_return co_await account;
}

// Waits for the previous search, because it may create a guest account that this identity must be added to.
Task<QzLocalAuthData> QzAuth::FindAccount(Task<> previous, QzProviderAuthData identity) {
    if (previous) co_await previous.End();
    const std::optional<QzLocalAuthData> guest = GetCachedAuthData(cGuest);
    const std::optional<QzLocalAuthData> known = GetCachedAuthData(identity.provider);
    const bool isNewIdentity = !known || (identity.provider == cGuest && known->providerUUID != identity.uuid);
    try {
        if (guest && isNewIdentity) co_return co_await Bind(*guest, identity, false);
    } catch (const QzAuthException& failure) {
        // The server has forgotten this device's token. A guest logs in again instead, because rethrowing would lock
        // the player out for good.
        if (identity.provider != cGuest || failure.Message() != "Unauthorized") throw;
    }
    co_return StoreAccount(co_await LoginOrCreate(identity), identity);
}

Task<QzLocalAuthData> QzAuth::LoginWithAuthenticatedProvider(QzProviderAuthData identity) {
    const JsonObject reply = co_await _server->Request("login", identity);
    co_return StoreAccount(reply, identity);
}

Task<QzLocalAuthData> QzAuth::Bind(QzLocalAuthData account, QzProviderAuthData identity, bool isMerge) {
    AccountServer::Fields fields{{"qzid", account.qzid}, {"auth_token", account.token}};
    if (isMerge) fields.Add("merge", "1");
    const JsonObject reply = co_await _server->Request("bind", identity, std::move(fields));
    co_return StoreAccount(reply, identity);
}

Task<QzLocalAuthData> QzAuth::MergeAuthProviderBinding(int64_t playerId, QzProviderAuthData identity) {
    for (const auto& [provider, account] : AccountsIn(*_secrets))
        if (account["qzid"] == JsonValue(std::to_string(playerId)))
            co_return co_await Bind(*GetCachedAuthData(provider), identity, true);
    throw QzAuthGeneralProviderException(Format("This device has no account for player {0}.", playerId));
}

void QzAuth::ForgetProvider(const std::string& provider) {
    GetAuthProvider(provider)->Logout();
    JsonObject accounts = AccountsIn(*_secrets);
    const JsonValue account = accounts[provider];
    accounts.Remove(provider);
    if (!accounts.Contains(cGuest) && !account.IsNull()) {
        // The provider may have been the only way to sign in. The account therefore becomes a guest account, and the
        // next login adds a new guest identity to it.
        GetAuthProvider(cGuest)->Logout();
        accounts.Set(cGuest, account);
    }
    _secrets->SetText(cAccounts, JsonValue(accounts).ToJson());
    _secrets->Save();
}

void QzAuth::DeleteCachedAuthData() {
    for (const auto& [name, provider] : _providers) provider->Logout();
    _secrets->Delete(cAccounts);
    _secrets->Save();
}

} // namespace Brackwen::Client
