#include "session/accounts/QzFacebookAuthProvider.h"

#include "core/config/Json.h"
#include "core/logging/QzLogger.h"
#include "game/player/FriendsList.h"
#include "game/player/SocialMediaData.h"
#include "runtime/text/TimeText.h"
#include "runtime/time/SystemClock.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;

static constexpr std::string_view cChannel = "QzFacebookAuthProvider";
static constexpr const char* cTokenExpiry = "fb_access_token_expiry_key";

Task<QzProviderAuthData> QzFacebookAuthProvider::Authenticate() {
    const FacebookSDKManager::AuthResult result = co_await _services.SocialNetwork->Login(_services.Permissions);
    if (!result.Success)
        throw QzAuthGeneralProviderException(Format("Login {0}.  Error: {1}", result.Cancelled ? "cancelled" : "failed",
                                                    result.ErrorString.empty() ? "<null>" : result.ErrorString));
    QzLogger::LogNormal(cChannel, "FB Login success");
    const FacebookSDKManager::AccessToken token = _services.SocialNetwork->CurrentAccessToken();
    QzProviderAuthData identity{.provider = cName,
                                .token = token.TokenString,
                                .uuid = token.UserId,
                                .forceRefreshToken = UpdateTokenExpiry(token)};
    _services.Secrets->SetText(EnginePrefsDrivenConfig::cAccountLoginCredentials_PrefKey,
                               JsonValue(identity.ToJson()).ToJson());
    ForgetTask(FetchFriends());
    ForgetTask(RecordProfile());
    co_return identity;
}

bool QzFacebookAuthProvider::UpdateTokenExpiry(const FacebookSDKManager::AccessToken& token) const {
    const auto expiry = TryParse<DateTime>(_services.Preferences->GetText(cTokenExpiry));
    if (expiry && *expiry > SystemClock::Now()) return false;
    _services.Preferences->SetText(cTokenExpiry, token.LastRefresh ? TextOf(*token.LastRefresh, "o") : "");
    return true;
}

void QzFacebookAuthProvider::Logout() {
    QzLogger::LogNormal(cChannel, "FB LogOut");
    _services.SocialNetwork->Logout();
}

Task<std::optional<JsonObject>> QzFacebookAuthProvider::FetchObject(std::string path) {
    try {
        co_return JsonValue::Parse(co_await _services.SocialNetwork->Get(path)).As<JsonObject>();
    } catch (const Exception&) {
        co_return std::nullopt;
    }
}

Task<bool> QzFacebookAuthProvider::WaitUntilPossible(WeakRef<QzFacebookAuthProvider> provider,
                                                     Ref<ISimCommand> command) {
    for (;; co_await Yield()) {
        const Ref<QzFacebookAuthProvider> self = provider.Lock();
        if (!self) co_return false;
        if (self->_services.Player->Sim() && self->_services.Commands->CanExecuteCommand(*command)) co_return true;
    }
}

Task<> QzFacebookAuthProvider::FetchFriends() {
    const std::optional<JsonObject> reply = co_await FetchObject("/me/friends?fields=id,name,picture{url}");
    if (!reply) {
        QzLogger::LogWarning(cChannel, "Failed to get FB Friends list");
        co_return;
    }
    const auto command = New<FriendsListReceivedCmd>();
    command->FriendsList = Json::GetValue<JsonArray>(*reply, "data");
    if (!co_await WaitUntilPossible(WeakTo(this), command)) co_return;
    const Task<bool> received = _services.Commands->CheckAndDispatchAsync(command);
    co_await received.End();
    if (received.HasFailed())
        QzLogger::LogWarning(cChannel, "Failed to deserialize FB Friends list");
    else
        _services.Actions->TryTriggerAction("refresh_friends_list");
}

Task<> QzFacebookAuthProvider::RecordProfile() {
    const std::optional<JsonObject> reply = co_await FetchObject("/me?fields=first_name,last_name,email");
    if (!reply) {
        QzLogger::LogWarning(cChannel, "Facebook API failed to get player social media data.");
        co_return;
    }
    const auto text = [&](std::string_view key) {
        const std::string* value = (*reply)[key].TryAs<std::string>();
        return value ? *value : std::string();
    };
    const auto command = New<CapturePlayerSocialMediaDataCmd>();
    command->ProviderName = cName;
    command->ProviderId = _services.SocialNetwork->CurrentAccessToken().UserId;
    command->FirstName = text("first_name");
    command->LastName = text("last_name");
    command->EMail = text("email");
    command->PlayerAction = "login";
    if (!co_await WaitUntilPossible(WeakTo(this), command)) co_return;
    const Task<bool> recorded = _services.Commands->CheckAndDispatchAsync(command);
    co_await recorded.End();
    if (recorded.HasFailed())
        QzLogger::LogWarning("PublishPlayerLoginSocialEvent", "Failed to deserialize player social media data.");
}

} // namespace Brackwen::Client
