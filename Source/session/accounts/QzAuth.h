#pragma once
// The accounts that this device can play with, and the providers that identify people.
//
//     const auto accounts = New<QzAuth>(server, secrets);
//     accounts->RegisterAuthProvider(New<QzFacebookAuthProvider>(…));
//     const QzLocalAuthData player = co_await accounts->Authenticate("facebook");
//
// There is always the provider "qzguest", for players whom only this device knows. Guests keep their accounts when they
// sign in with another provider. All of this is in the device's secure storage.
#include "session/accounts/AccountServer.h"
#include "session/accounts/SecureStorage.h"
#include "session/delivery/patches/Manifests.h"

namespace Brackwen::Client {

class IQzAuthProvider {
public:
    virtual ~IQzAuthProvider() = default;
    virtual std::string Name() const = 0;
    virtual Task<QzProviderAuthData> Authenticate() = 0; // throws QzAuthGeneralProviderException
    virtual void Logout() = 0;
};

struct QzLocalAuthData {
    std::string qzid, token, provider, providerUUID; // the first is the player's id
};

class QzAuth final : public Object, public IAccountPatches {
public:
    static constexpr const char* cGuest = "qzguest";

    QzAuth(Ref<AccountServer> server, Ref<SecureStorage> secrets);

    void RegisterAuthProvider(const Ref<IQzAuthProvider>& provider) { _providers[provider->Name()] = provider; }
    Ref<IQzAuthProvider> GetAuthProvider(const std::string& name) const; // throws ArgumentException if there is none

    // A player who signs in while a guest account is still being created keeps that account.
    Task<QzLocalAuthData> Authenticate(std::string provider = cGuest);
    // Switches this device to the account that the identity has.
    Task<QzLocalAuthData> LoginWithAuthenticatedProvider(QzProviderAuthData identity);
    // Connects the identity to that player's account, and gives up any other account that it had.
    Task<QzLocalAuthData> MergeAuthProviderBinding(int64_t playerId, QzProviderAuthData identity);

    // The player who played last on this device; empty if nobody has.
    static std::string LastPlayerID(const SecureStorage& secrets);
    std::optional<QzLocalAuthData> GetCachedAuthData(const std::string& provider) const;
    // Forgets a provider that rejects the player, who keeps the account as a guest on this device.
    void ForgetProvider(const std::string& provider);
    void DeleteCachedAuthData(); // including the guest's, for good

    JsonObject PatchesAtLogin() const override { return _patchesAtLogin; }

private:
    Task<QzLocalAuthData> FindAccount(Task<> previous, QzProviderAuthData identity);
    Task<JsonObject> LoginOrCreate(QzProviderAuthData identity);
    Task<QzLocalAuthData> Bind(QzLocalAuthData account, QzProviderAuthData identity, bool isMerge);
    QzLocalAuthData Keep(const JsonObject& reply, const QzProviderAuthData& identity);

    const Ref<AccountServer> _server;
    const Ref<SecureStorage> _secrets;
    Task<> _lastSearch; // the latest search for an account, which ends after all others; null before the first
    Dictionary<std::string, Ref<IQzAuthProvider>> _providers;
    JsonObject _patchesAtLogin{{"manifest", JsonObject{{"hash", ""}, {"configHashes", JsonObject()}}}, // no patches
                               {"segments", JsonObject()},
                               {"success", true}};
};

} // namespace Brackwen::Client
