#pragma once
// The accounts that this device can play with, and the providers that say who somebody is.
//
//     const auto accounts = New<QzAuth>(server, secrets);
//     accounts->RegisterAuthProvider(New<QzFacebookAuthProvider>(…));
//     const QzLocalAuthData player = co_await accounts->Authenticate("facebook");
//
// There is always the provider "qzguest": somebody whom only this device knows. If he signs in elsewhere later on, he
// keeps his account. All of it lies in the device's secure storage.
#include "session/accounts/AccountServer.h"
#include "session/accounts/SecureStorage.h"
#include "session/delivery/patches/Manifests.h"

namespace Brackwen::Client {

class IQzAuthProvider {
public:
    virtual ~IQzAuthProvider() = default;
    virtual std::string Name() const = 0;
    virtual Task<QzProviderAuthData> Authenticate() = 0; // QzAuthGeneralProviderException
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
    Ref<IQzAuthProvider> GetAuthProvider(const std::string& name) const; // ArgumentException if there is none

    // Who signs in while he is still made a guest keeps that guest's account.
    Task<QzLocalAuthData> Authenticate(std::string provider = cGuest);
    // The device changes to the account that he has.
    Task<QzLocalAuthData> LoginWithAuthenticatedProvider(QzProviderAuthData identity);
    // That player's account is his from now on, and he gives up any other one.
    Task<QzLocalAuthData> MergeAuthProviderBinding(int64_t playerId, QzProviderAuthData identity);

    // Who has played on this device last; empty before anybody has.
    static std::string LastPlayerID(const SecureStorage& secrets);
    std::optional<QzLocalAuthData> GetCachedAuthData(const std::string& provider) const;
    // For somebody whom the provider rejects: he keeps his account as this device's guest.
    void ForgetProvider(const std::string& provider);
    void DeleteCachedAuthData(); // also the guest is forgotten, for good

    JsonObject PatchesAtLogin() const override { return _patchesAtLogin; }

private:
    Task<QzLocalAuthData> FindAccount(Task<> previous, QzProviderAuthData identity);
    Task<JsonObject> LoginOrCreate(QzProviderAuthData identity);
    Task<QzLocalAuthData> Bind(QzLocalAuthData account, QzProviderAuthData identity, bool isMerge);
    QzLocalAuthData Keep(const JsonObject& reply, const QzProviderAuthData& identity);

    const Ref<AccountServer> _server;
    const Ref<SecureStorage> _secrets;
    Task<> _lastSearch; // for an account, which ends after those before it; none before the first
    Dictionary<std::string, Ref<IQzAuthProvider>> _providers;
    JsonObject _patchesAtLogin{{"manifest", JsonObject{{"hash", ""}, {"configHashes", JsonObject()}}}, // none
                               {"segments", JsonObject()},
                               {"success", true}};
};

} // namespace Brackwen::Client
