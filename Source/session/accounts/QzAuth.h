#pragma once
// Manages the accounts on this device, and the providers that identify people.
//
//     const auto accounts = New<QzAuth>(server, secrets);
//     accounts->RegisterAuthProvider(New<QzFacebookAuthProvider>(…));
//     const QzLocalAuthData player = co_await accounts->Authenticate("facebook");
//
// The provider "qzguest" is always available. It is for players who are only known to this device, and who keep their
// account when they sign in with another provider. All accounts are kept in the device's secure storage.
#include "session/accounts/AccountServer.h"
#include "session/accounts/SecureStorage.h"
#include "session/delivery/patches/Manifests.h"

namespace Brackwen::Client {

class IQzAuthProvider {
public:
    virtual ~IQzAuthProvider() = default;
    virtual std::string Name() const = 0;
    virtual Task<QzProviderAuthData> Authenticate() = 0; // throws QzAuthGeneralProviderException on failure
    virtual void Logout() = 0;
};

struct QzLocalAuthData {
    std::string qzid, token, provider, providerUUID; // `qzid` is the player's id
};

class QzAuth final : public Object, public IAccountPatches {
public:
    static constexpr const char* cGuest = "qzguest";

    QzAuth(Ref<AccountServer> server, Ref<SecureStorage> secrets);

    void RegisterAuthProvider(const Ref<IQzAuthProvider>& provider) { _providers[provider->Name()] = provider; }
    Ref<IQzAuthProvider> GetAuthProvider(const std::string& name) const; // throws ArgumentException for unknown names

    // Signs the player in. If a guest account is still being created, the player keeps that account.
    Task<QzLocalAuthData> Authenticate(std::string provider = cGuest);
    // Switches this device to the identity's existing account.
    Task<QzLocalAuthData> LoginWithAuthenticatedProvider(QzProviderAuthData identity);
    // Adds the identity to the account of `playerId`. The identity loses any other account that it had.
    Task<QzLocalAuthData> MergeAuthProviderBinding(int64_t playerId, QzProviderAuthData identity);

    // Returns the id of the last player on this device, or an empty string if there is none.
    static std::string LastPlayerID(const SecureStorage& secrets);
    std::optional<QzLocalAuthData> GetCachedAuthData(const std::string& provider) const;
    // Forgets a provider that has rejected the player. The player keeps the account as a guest on this device.
    void ForgetProvider(const std::string& provider);
    void DeleteCachedAuthData(); // permanent: guests lose their accounts

    JsonObject PatchesAtLogin() const override { return _patchesAtLogin; }

private:
    Task<QzLocalAuthData> FindAccount(Task<> previous, QzProviderAuthData identity);
    Task<JsonObject> LoginOrCreate(QzProviderAuthData identity);
    Task<QzLocalAuthData> Bind(QzLocalAuthData account, QzProviderAuthData identity, bool isMerge);
    QzLocalAuthData StoreAccount(const JsonObject& reply, const QzProviderAuthData& identity);

    const Ref<AccountServer> _server;
    const Ref<SecureStorage> _secrets;
    Task<> _lastSearch; // the latest account search, which waits for all earlier ones; null before the first
    Dictionary<std::string, Ref<IQzAuthProvider>> _providers;
    JsonObject _patchesAtLogin{{"manifest", JsonObject{{"hash", ""}, {"configHashes", JsonObject()}}}, // no patches
                               {"segments", JsonObject()},
                               {"success", true}};
};

} // namespace Brackwen::Client
