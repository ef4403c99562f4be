#include "session/accounts/QzAuthService.h"

#include "core/config/Json.h"
#include "core/logging/QzLogger.h"
#include "game/HardCodedStrings.h"
#include "runtime/text/Parse.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "session/accounts/QzFacebookAuthProvider.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;

static constexpr const char* cLastAuthProvider = "LastAuthProvider";

bool IAuthService::IsGuest() const {
    const std::string provider = GetCurrentAuthProvider();
    return provider.empty() || provider == QzAuth::cGuest;
}

std::string QzAuthService::GetCurrentAuthProvider() const { return _services.Preferences->GetText(cLastAuthProvider); }

Task<AuthenticationData> QzAuthService::AuthenticateAsync(std::string provider) {
    const std::string current = GetCurrentAuthProvider();
    if (provider.empty()) provider = current.empty() ? QzAuth::cGuest : current;
    if (!IsGuest() && current != provider)
        throw InvalidOperationException("Trying to auth with: " + provider +
                                        " but we already have auth. We don't support multi-auth");
    try {
        const QzLocalAuthData account = co_await _services.Accounts->Authenticate(provider);
        _services.Preferences->SetText(cLastAuthProvider, account.provider);
        if (current == QzAuth::cGuest && provider != current)
            _services.AccountLinks->MergeAccountWithProvider(
                provider, account.qzid,
                provider == QzFacebookAuthProvider::cName ? _services.SocialNetwork->CurrentAccessToken().UserId : "");
        co_return AuthenticationData{account.token, Parse<int64_t>(account.qzid)};
    } catch (const QzAuthExistingBindingException& conflict) {
        TellOfConflict(conflict.ConflictData);
        throw;
    }
}

void QzAuthService::TellOfConflict(const JsonArray& accounts) const {
    for (const JsonValue& account : accounts) {
        const auto error = Json::GetValue<std::string>(account, "error");
        if (error.empty()) continue;
        QzLogger::LogError("QzAuth", "{0}\n{1}", Json::GetValue<std::string>(account, "message"), error);
        return _services.Notices.Show(TextOf(BuiltInLocStrings::FAILED_AUTH_GENERIC),
                                      _services.Notices.Text(Strings::authenticationConflictFailed));
    }
    _services.Actions->TryTriggerAction("qzauth_profile_conflict", accounts);
}

void QzAuthService::Logout() {
    if (_services.AccountLinks->IsLoggedIn()) _services.AccountLinks->Logout();
    if (_services.SocialNetwork->IsLoggedIn())
        _services.Notices.Show(_services.Notices.Text(Strings::AuthLogoutTitle),
                               _services.Notices.Text(Strings::AuthLogoutMessage));
    _services.Accounts->DeleteCachedAuthData(); // providers log out with it
    _services.Preferences->Delete(cLastAuthProvider);
    _services.Secrets->Delete(EnginePrefsDrivenConfig::cAccountLoginCredentials_PrefKey);
    _services.Secrets->Save();
}

} // namespace Brackwen::Client
