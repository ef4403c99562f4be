#include "client/login/EarlyLogin.h"

#include "core/events/Publish.h"
#include "core/helpers/UntypedData.h"
#include "core/logging/QzLogger.h"
#include "engine/device/Device.h"
#include "features/consent/AgeVerificationDataProvider.h"
#include "features/tutorial/TutorialEvents.h"
#include "game/EventDomains.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/assets/DataAsset.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/root/UIManager.h"
#include "session/accounts/QzFacebookAuthProvider.h"
#include "session/accounts/QzManualAuthService.h"
#include "session/diagnostics/FailureText.h"

namespace Brackwen::Client {

using Keys = EnginePrefsDrivenConfig;

EarlyLogin::EarlyLogin(const Ref<Container>& services) : _services(services) {
    _actions.On(services->Resolve<UIActionRegistry>(), "login_to_facebook", this,
                [](EarlyLogin& self) { DeferredClient::ForgetTask(self.SignIn()); });
}

Task<std::optional<AuthenticationData>> EarlyLogin::AskForAccount() {
    const Ref<Container> services = _services.Lock();
    if (services->Resolve<Preferences>()->GetInt(Keys::cHasDismissedEarlyLogin_PrefKey) != 0) co_return std::nullopt;
    const TaskCompletionSource<> closed;
    services->Resolve<UIManager>()->StackPanelManager->ActivatePanel(
        "EarlyLoginDialog", UILayerId::LoadingScreenLayer, {{&TypeOf<EarlyLoginDataProvider>(), nullptr}},
        StackInsertPosition::Active,
        [closed](BrackwenStackedPanel& dialog) { dialog.CloseAction = [closed] { closed.TrySetResult(); }; });
    co_await closed.GetTask();
    co_return _player;
}

// If the login fails, the dialog stays open so that the player can retry or play as a guest.
Task<> EarlyLogin::SignIn() {
    const Ref<Container> services = _services.Lock();
    const Task<AuthenticationData> player =
        services->Resolve<IAuthService>()->AuthenticateAsync(QzFacebookAuthProvider::cName);
    co_await player.End();
    if (!player.HasSucceeded()) {
        QzLogger::LogError("LoginFlow", "Early Login Auth failed, exception: {0}",
                           FailureText::Of(player.Failure()).trace);
        services->Resolve<QzManualAuthService>()->ShowFailure(player.Failure());
        co_return;
    }
    _player = player.Result();
    services->Resolve<UIActionRegistry>()->TriggerAction("logged_in_successfully");
}

void EarlyLoginDataProvider::Describe(DescriptionOf<EarlyLoginDataProvider>& type) {
    using Self = EarlyLoginDataProvider;
    type.Base<BrackwenDataProviderBase>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, TermsOfServiceWeblink, PrivacyWebLink, _showFacebookLogin)
    type.Injects(&Self::_container);
}

void EarlyLoginDataProvider::Initialize(const Ref<IIntent>&) {
    const Ref<Container> services = _container.Lock();
    const auto file = services->Resolve<IAssetLoader>()->Load<DataAsset>("ProtoData/terms_of_service.json");
    const JsonValue terms = JsonValue::Parse(file->text())["terms_of_service"];
    TermsOfServiceWeblink->Set(GetAndConvert<std::string>(terms.As<JsonObject>(), "terms_of_service_weblink"));
    PrivacyWebLink->Set(GetAndConvert<std::string>(terms.As<JsonObject>(), "privacy_policy_weblink"));
    _showFacebookLogin->Set(services->Resolve<FacebookSDKManager>()->IsAvailable());
    PublishGlobal(Sim::ClientEventDomains::Presentation(), TermsOfServiceDisplayedEvent());
}

void EarlyLoginDataProvider::OnAdd() {
    const auto actions = _container.Lock()->Resolve<UIActionRegistry>();
    for (const char* action : {"login_as_guest", "logged_in_successfully"})
        _actions.On(actions, action, this, &EarlyLoginDataProvider::AcceptAndClose);
    _actions.On(actions, "Goto", this, [](EarlyLoginDataProvider&, const Ref<StringModel>& address) {
        if (!address->Value().empty()) Engine::OpenInBrowser(address->Value());
    });
}

void EarlyLoginDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    BrackwenDataProviderBase::OnRemove();
}

// Records that the player has accepted the terms, because continuing implies consent.
void EarlyLoginDataProvider::AcceptAndClose() {
    const Ref<Container> services = _container.Lock();
    const auto preferences = services->Resolve<Preferences>();
    for (const char* key : {Keys::cHasAcceptedEarlyTermsOfService_PrefKey, Keys::cHasDismissedEarlyLogin_PrefKey})
        preferences->SetInt(key, 1);
    ConsentGDPR(*services);
    services->Resolve<UIActionRegistry>()->TryTriggerAction("Close");
}

} // namespace Brackwen::Client
