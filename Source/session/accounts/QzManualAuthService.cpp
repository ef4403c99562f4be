#include "session/accounts/QzManualAuthService.h"

#include "core/logging/QzLogger.h"
#include "game/HardCodedStrings.h"
#include "game/player/Player.h"
#include "runtime/IsCausedBy.h"
#include "runtime/text/Parse.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "session/diagnostics/FailureText.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;
using Keys = EnginePrefsDrivenConfig;

static constexpr std::string_view cLogChannel = "QzManualAuthService";

static bool IsCancelled(const std::string& trace) { return trace.find("Login cancelled") != trace.npos; }

static void LogFailure(const std::exception_ptr& failure) {
    const std::string trace = FailureText::Of(failure).trace;
    if (IsCancelled(trace))
        QzLogger::LogNormal(cLogChannel, "Manual Auth cancelled, exception: {0}", trace);
    else
        QzLogger::LogError(cLogChannel, "Manual Auth failed, exception: {0}", trace);
}

Task<> QzManualAuthService::Login(std::string providerName, int64_t playerId) {
    if (!_services.Auth->IsGuest() && _services.Auth->GetCurrentAuthProvider() != providerName) {
        _services.Notices.Show(TextOf(BuiltInLocStrings::ERROR), TextOf(BuiltInLocStrings::FAILED_AUTH_NO_MULTIAUTH));
        co_return;
    }
    co_await SignIn(providerName, playerId);
}

Task<> QzManualAuthService::SignIn(std::string providerName, int64_t playerId) {
    try {
        co_await _services.Batch->FlushPendingBatchAsync(); // pending commands belong to the current account
        ApplyAccount(co_await _services.Auth->AuthenticateAsync(providerName), playerId);
    } catch (...) {
        const std::exception_ptr failure = std::current_exception();
        if (IsCausedBy<QzAuthExistingBindingException>(failure)) co_return; // the player has already been informed
        LogFailure(failure);
        ShowFailure(failure);
    }
}

// If the account belongs to another player, drops the pending commands, because they belong to the old account.
void QzManualAuthService::ApplyAccount(const AuthenticationData& account, int64_t playerId) {
    if (account.QzID != playerId) {
        QzLogger::LogNormal(cLogChannel, "Account changed after login");
        _accountChanged = true;
        _services.Batch->AbortAll();
    } else {
        _services.Sessions->Session()->SetAccessToken(account.AccessToken);
    }
    _services.Actions->TryTriggerAction("logged_in_successfully");
}

void QzManualAuthService::ShowFailure(const std::exception_ptr& failure) const {
    if (IsCausedBy<QzAuthExistingBindingException>(failure)) return; // the player has already been informed
    const bool isCancelled = IsCancelled(FailureText::Of(failure).trace);
    _services.Notices.Show(
        TextOf(BuiltInLocStrings::ERROR),
        TextOf(isCancelled ? BuiltInLocStrings::CANCELLED_AUTH : BuiltInLocStrings::FAILED_AUTH_GENERIC));
}

Task<> QzManualAuthService::MergeAuthToCloud(int64_t playerId) {
    const int64_t ownId = _services.Player->Sim()->Player()->QzID();
    const bool keepsAccount = playerId == ownId;
    try {
        const auto identity = QzProviderAuthData::FromJson(
            JsonValue::Parse(_services.Secrets->GetText(Keys::cAccountLoginCredentials_PrefKey)));
        if (keepsAccount) {
            co_await _services.Accounts->MergeAuthProviderBinding(playerId, identity);
            co_await SignIn(identity.provider, ownId);
        } else {
            _services.AccountLinks->Logout();
            const QzLocalAuthData chosen = co_await _services.Accounts->LoginWithAuthenticatedProvider(identity);
            _services.Preferences->SetText(QzAuthService::cLastAuthProvider, chosen.provider);
            ApplyAccount({chosen.token, Parse<int64_t>(chosen.qzid)}, ownId);
        }
        co_return;
    } catch (const Exception& e) {
        QzLogger::LogError(cLogChannel, "The accounts can't be merged: {0}", e.Message());
    }
    GenericMessageBoxOption ok{.ButtonText = TextOf(BuiltInLocStrings::OK)};
    if (keepsAccount)
        ok.ButtonCallback = [actions = _services.Actions] { actions->TryTriggerAction("failed_to_login"); };
    _services.Notices.Show(TextOf(BuiltInLocStrings::ERROR), TextOf(BuiltInLocStrings::FAILED_AUTH_GENERIC), {ok});
}

void QzManualAuthService::Logout() const {
    const auto disconnect = [services = _services] {
        services.Auth->Logout();
        services.Preferences->SetInt(Keys::cHasDismissedEarlyLogin_PrefKey, 0); // the next start asks how to sign in
        services.RestartApp();
    };
    _services.Notices.Show(
        _services.Notices.Text(Strings::SignOutTitle), _services.Notices.Text(Strings::SignOutMessage),
        {{.ButtonText = TextOf(BuiltInLocStrings::DISCONNECT), .ButtonCallback = disconnect, .IsDefaultAction = true},
         {.ButtonText = TextOf(BuiltInLocStrings::CANCEL)}});
}

} // namespace Brackwen::Client
