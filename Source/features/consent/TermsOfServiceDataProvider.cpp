#include "features/consent/TermsOfServiceDataProvider.h"

#include "core/events/Publish.h"
#include "features/WebLinks.h"
#include "features/consent/AgeVerificationDataProvider.h"
#include "features/tutorial/TutorialEvents.h"
#include "game/EnvConfig.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/settings/ProtoTermsOfService.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/ui/root/UIManager.h"

namespace Brackwen::Client {

using Keys = EnginePrefsDrivenConfig;

static int32_t AcceptedVersion(Container& services) {
    return services.Resolve<Preferences>()->GetInt(Keys::cHasAcceptedTermsOfService_PrefKey, -1);
}

// Returns 0 if the environment has no terms of service.
static int32_t CurrentVersion(Container& services) {
    return static_cast<int32_t>(services.Resolve<Sim::GlobalContexts::Env>()->Config.AgreementsVersion);
}

static bool HasAcceptedTerms(Container& services) {
    const int32_t current = CurrentVersion(services);
    return current == 0 || AcceptedVersion(services) == current;
}

bool MayEnterCity(Container& services) {
    return services.Resolve<Keys>()->ConnectionMode == SessionConnectionMode::Offline ||
           (services.Resolve<Preferences>()->GetInt(Keys::cHasDismissedEarlyLogin_PrefKey) > 0 &&
            HasAcceptedTerms(services));
}

// After the first login, players aren't asked, because they have already accepted the terms on the login screen.
void AskForAgreement(Container& services, const Ref<ILoadingState>& lobby) {
    Preferences& preferences = *services.Resolve<Preferences>();
    const int32_t current = CurrentVersion(services), accepted = AcceptedVersion(services);
    if (preferences.GetInt(Keys::cHasAcceptedEarlyTermsOfService_PrefKey) == 1) {
        preferences.Delete(Keys::cHasAcceptedEarlyTermsOfService_PrefKey);
        return preferences.SetInt(Keys::cHasAcceptedTermsOfService_PrefKey, current);
    }
    if (accepted > 0) ConsentGDPR(services);
    if (HasAcceptedTerms(services)) return;
    const auto intent = New<TermsOfServiceIntent>();
    intent->LoadingState = lobby;
    intent->CurrentAgreementsVersion = current;
    intent->HasPreviouslyAgreed = accepted > 0;
    services.Resolve<UIManager>()->StackPanelManager->Open<TermsOfServiceDataProvider>(intent);
}

void TermsOfServiceDataProvider::Describe(DescriptionOf<TermsOfServiceDataProvider>& type) {
    using Self = TermsOfServiceDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, TitleModel, MessageModel, ButtonTextModel, TermsOfServiceLinkTextModel,
            PrivacyPolicyLinkTextModel, TermsOfServiceWeblinkModel, PrivacyPolicyWeblinkModel)
}

void TermsOfServiceDataProvider::Initialize(const Ref<IIntent>& intent) {
    bool hasAgreedBefore = false;
    if (const auto termsIntent = intent.As<TermsOfServiceIntent>()) {
        _loadingState = termsIntent->LoadingState;
        _currentAgreementsVersion = termsIntent->CurrentAgreementsVersion;
        hasAgreedBefore = termsIntent->HasPreviouslyAgreed;
    }
    const auto terms = Services().Content<ProtoTermsOfService>(HardCodedProtoIDs::TermsOfService);
    TitleModel->Set(TextOf(terms->Title));
    MessageModel->Set((hasAgreedBefore ? TextOf(terms->UpdateMessage) + "\n" : "") + TextOf(terms->Message));
    ButtonTextModel->Set(TextOf(terms->ButtonText));
    TermsOfServiceLinkTextModel->Set(TextOf(terms->TermsOfServiceLinkText));
    PrivacyPolicyLinkTextModel->Set(TextOf(terms->PrivacyPolicyLinkText));
    TermsOfServiceWeblinkModel->Set(terms->TermsOfServiceWebLinkAddress);
    PrivacyPolicyWeblinkModel->Set(terms->PrivacyPolicyWebLinkAddress);
    PublishGlobal(Sim::ClientEventDomains::Presentation(), TermsOfServiceDisplayedEvent());
}

void TermsOfServiceDataProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    const Ref<UIActionRegistry>& actions = Services().Actions;
    _actions.On(actions, "accept_terms_of_service", this, &TermsOfServiceDataProvider::OnAccept);
    ListenForLinks(_actions, *_container.Lock(), this);
}

void TermsOfServiceDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    MetaDataProvider::OnRemove();
}

void TermsOfServiceDataProvider::OnAccept() {
    const Ref<Container> services = _container.Lock();
    Preferences& preferences = *services->Resolve<Preferences>();
    preferences.SetInt(Keys::cHasAcceptedTermsOfService_PrefKey, _currentAgreementsVersion);
    ConsentGDPR(*services);
    PublishGlobal(Sim::ClientEventDomains::Presentation(), TermsOfServiceAcceptedEvent());
    const Ref<ILoadingState> lobby = _loadingState.Lock();
    if (lobby && lobby->Loaded()) { // otherwise, StripCameraNavigation publishes CameraReadyEvent later
        if (auto* screen = dynamic_cast<ILoadingScreen*>(services->Resolve<UIManager>()->LoadingScreen.Get()))
            screen->Hide();
        PublishGlobal(Sim::ClientEventDomains::Presentation(), CameraReadyEvent());
    }
    Services().Actions->TryTriggerAction("Close");
}

} // namespace Brackwen::Client
