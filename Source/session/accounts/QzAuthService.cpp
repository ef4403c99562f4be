#include "session/accounts/QzAuthService.h"

#include "core/config/Json.h"
#include "core/logging/QzLogger.h"
#include "game/HardCodedStrings.h"
#include "runtime/text/Parse.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/frame/TaskExtensions.h"
#include "session/accounts/QzFacebookAuthProvider.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;

bool IAuthService::IsGuest() const {
    const std::string provider = GetCurrentAuthProvider();
    return provider.empty() || provider == QzAuth::cGuest;
}

std::string QzAuthService::GetCurrentAuthProvider() const { return _services.Preferences->GetText(cLastAuthProvider); }

// Returns whether the player or the provider has rejected the sign-in, as opposed to a connection failure.
static bool IsRejection(const Exception& failure) {
    return failure.Message() == "Unauthorized" || failure.Message().starts_with("Login cancelled");
}

Task<AuthenticationData> QzAuthService::AuthenticateAsync(std::string provider) {
    const std::string current = GetCurrentAuthProvider();
    const bool isReturning = provider.empty() && !IsGuest();
    if (provider.empty()) provider = current.empty() ? QzAuth::cGuest : current;
    if (!IsGuest() && current != provider)
        throw InvalidOperationException("Trying to auth with: " + provider +
                                        " but we already have auth. We don't support multi-auth");
    try {
        const QzLocalAuthData account = co_await _services.Accounts->Authenticate(provider);
        // The provider is read after the sign-in, because the player may have become a guest in the meantime.
        const bool wasGuest = GetCurrentAuthProvider() == QzAuth::cGuest;
        _services.Preferences->SetText(cLastAuthProvider, account.provider);
        if (wasGuest && provider != QzAuth::cGuest)
            _services.AccountLinks->MergeAccountWithProvider(
                provider, account.qzid,
                provider == QzFacebookAuthProvider::cName ? _services.SocialNetwork->CurrentAccessToken().UserId : "");
        co_return AuthenticationData{account.token, Parse<int64_t>(account.qzid)};
    } catch (const QzAuthExistingBindingException& conflict) {
        ShowAccountConflict(conflict.ConflictData);
        throw;
    } catch (const QzAuthException& failure) {
        if (isReturning && IsRejection(failure)) ResetLoginChoice(provider);
        throw;
    }
}

// Lets the player choose how to sign in at the next attempt. Otherwise, the player would be locked out of the game.
void QzAuthService::ResetLoginChoice(const std::string& rejected) const {
    _services.Accounts->ForgetProvider(rejected);
    _services.Preferences->Delete(cLastAuthProvider);
    _services.Preferences->SetInt(EnginePrefsDrivenConfig::cHasDismissedEarlyLogin_PrefKey, 0);
}

static bool TryOpenConflictDialog(const WeakRef<UIActionRegistry>& actions, const JsonArray& accounts) {
    const Ref<UIActionRegistry> registry = actions.Lock();
    return !registry || registry->TryTriggerAction("qzauth_profile_conflict", accounts);
}

// Opens the lobby's dialog for choosing one of the accounts. Retries in each frame, because the lobby may still be
// loading, or the sign-in dialog may still be closing.
static Task<> AskWhichAccount(WeakRef<UIActionRegistry> actions, JsonArray accounts) {
    actions.Lock()->TryTriggerAction("login_as_guest");
    while (!TryOpenConflictDialog(actions, accounts)) co_await Yield();
}

void QzAuthService::ShowAccountConflict(const JsonArray& accounts) const {
    for (const JsonValue& account : accounts) {
        const auto error = Json::GetValue<std::string>(account, "error");
        if (error.empty()) continue;
        QzLogger::LogError("QzAuth", "{0}\n{1}", Json::GetValue<std::string>(account, "message"), error);
        return _services.Notices.Show(TextOf(BuiltInLocStrings::FAILED_AUTH_GENERIC),
                                      _services.Notices.Text(Strings::authenticationConflictFailed));
    }
    DeferredClient::ForgetTask(AskWhichAccount(_services.Actions, accounts));
}

void QzAuthService::Logout() {
    if (_services.AccountLinks->IsLoggedIn()) _services.AccountLinks->Logout();
    if (_services.SocialNetwork->IsLoggedIn())
        _services.Notices.Show(_services.Notices.Text(Strings::AuthLogoutTitle),
                               _services.Notices.Text(Strings::AuthLogoutMessage));
    _services.Accounts->DeleteCachedAuthData(); // also logs out of all providers
    _services.Preferences->Delete(cLastAuthProvider);
    _services.Secrets->Delete(EnginePrefsDrivenConfig::cAccountLoginCredentials_PrefKey);
    _services.Secrets->Save();
}

void QzAuthService::DeleteCachedAuthData() {
    _services.Accounts->DeleteCachedAuthData();
    _services.Secrets->DeleteAll(); // also deletes the player's credentials for other services
    _services.Secrets->Save();
}

} // namespace Brackwen::Client
