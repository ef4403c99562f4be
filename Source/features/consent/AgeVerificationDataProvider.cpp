#include "features/consent/AgeVerificationDataProvider.h"

#include "core/helpers/UntypedData.h"
#include "core/localization/LocalizedString.h"
#include "core/logging/QzLogger.h"
#include "features/WebLinks.h"
#include "screens/ClientReports.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/GameClientServices.h"
#include "screens/assets/DataAsset.h"
#include "screens/ui/root/UIManager.h"
#include "simulation/telemetry/TelemetryEvent.h"
#include "simulation/telemetry/TelemetryType.h"

namespace Brackwen::Client {

using Keys = EnginePrefsDrivenConfig;

static constexpr int32_t cAgeRequirement = 18;

Task<> AskForAge(Ref<Container> services) {
    const int32_t age = services->Resolve<Preferences>()->GetInt(Keys::cConfirmedAge_PrefKey, -1);
    if (age >= cAgeRequirement) co_return;
    const auto intent = New<AgeVerificationIntent>();
    intent->CurrentAge = age;
    intent->AgeRequirement = cAgeRequirement;
    const TaskCompletionSource<> closed;
    services->Resolve<UIManager>()->StackPanelManager->Open<AgeVerificationDataProvider>(
        intent, StackInsertPosition::Active,
        [closed](BrackwenStackedPanel& dialog) { dialog.CloseAction = [closed] { closed.TrySetResult(); }; });
    co_await closed.GetTask();
}

void ConsentGDPR(Container& services) {
    Preferences& preferences = *services.Resolve<Preferences>();
    if (preferences.Has(Keys::cConsentGDPR_PrefKey)) return;
    if (services.Has<IAdConsent>()) services.Resolve<IAdConsent>()->SetHasUserConsent(true);
    QzLogger::LogForced("GDPR", "Consent GDPR");
    preferences.SetInt(Keys::cConsentGDPR_PrefKey, 1);
}

void AgeVerificationDataProvider::Describe(DescriptionOf<AgeVerificationDataProvider>& type) {
    using Self = AgeVerificationDataProvider;
    type.Base<BrackwenDataProviderBase>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, TitleModel, BodyTextModel, SliderMessageModel, ButtonTextModel, BottomTextModel,
            TermsOfServiceLinkTextModel, PrivacyPolicyLinkTextModel, TermsOfServiceWeblinkModel,
            PrivacyPolicyWeblinkModel, ErrorTitleModel, ErrorMessageModel, ExitGameButtonTextModel, CurrentAge,
            AgeModel, IsUnderAgeModel, MaxAttemptsReachedModel)
    type.Injects(&Self::_container);
}

void AgeVerificationDataProvider::Initialize(const Ref<IIntent>& intent) {
    if (const auto ageIntent = intent.As<AgeVerificationIntent>()) {
        _ageRequirement = ageIntent->AgeRequirement;
        _age = std::max(ageIntent->CurrentAge, 0);
        IsUnderAgeModel->Set(ageIntent->CurrentAge >= 1 && ageIntent->CurrentAge < ageIntent->AgeRequirement);
    }
    CurrentAge->Set(std::to_string(_age));
    AgeModel->Current->SetUntyped(_age);
    AgeModel->OnCurrentChanged.Add(WeakDelegate(this, &AgeVerificationDataProvider::OnSliderChange));
    MaxAttemptsReachedModel->Set(FailedAttemptCount() >= Max_Number_Of_Attempts);
    FillTexts();
    Report("age_verification_displayed");
}

void AgeVerificationDataProvider::FillTexts() {
    const auto file = _container.Lock()->Resolve<IAssetLoader>()->Load<DataAsset>("ProtoData/age_verification.json");
    const JsonValue texts = JsonValue::Parse(file->text())["age_verification"];
    const std::pair<const char*, const Own<StringModel>&> models[] = {
        {"title", TitleModel},
        {"body_text", BodyTextModel},
        {"slider_message", SliderMessageModel},
        {"button_text", ButtonTextModel},
        {"bottom_text", BottomTextModel},
        {"terms_of_service_link_text", TermsOfServiceLinkTextModel},
        {"privacy_policy_link_text", PrivacyPolicyLinkTextModel},
        {"terms_of_service_weblink", TermsOfServiceWeblinkModel},
        {"privacy_policy_weblink", PrivacyPolicyWeblinkModel},
        {"error_title", ErrorTitleModel},
        {"error_message", ErrorMessageModel},
        {"exit_game_button_text", ExitGameButtonTextModel},
    };
    for (const auto& [key, model] : models)
        model->Set(Translated(GetAndConvert<std::string>(texts.As<JsonObject>(), key)));
}

void AgeVerificationDataProvider::OnAdd() {
    BrackwenDataProviderBase::OnAdd();
    using Self = AgeVerificationDataProvider;
    const auto actions = _container.Lock()->Resolve<UIActionRegistry>();
    _actions.On(actions, "confirm_age", this, &Self::OnConfirmAge);
    ListenForLinks(_actions, *_container.Lock(), this);
    _actions.On(actions, "back_to_age_verification", this, [](Self& self) {
        self.IsUnderAgeModel->Set(false);
        self.Report("back_button");
    });
    _actions.On(actions, "exit_application", this, [](Self& self) {
        self.Report("app_close");
        self._container.Lock()->Resolve<GameClientServices>()->Quit();
    });
}

void AgeVerificationDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    BrackwenDataProviderBase::OnRemove();
}

void AgeVerificationDataProvider::OnSliderChange() {
    _age = AgeModel->Current->AsInt();
    CurrentAge->Set(std::to_string(_age));
    if (!std::exchange(_interactedWithSlider, true)) Report("slider_used");
}

// Ignores an age of 0, because it means that the player hasn't moved the slider yet.
void AgeVerificationDataProvider::OnConfirmAge() {
    if (_age == 0 || MaxAttemptsReachedModel->Value()) return;
    const Ref<Container> services = _container.Lock();
    Preferences& preferences = *services->Resolve<Preferences>();
    preferences.SetInt(Keys::cConfirmedAge_PrefKey, _age);
    const bool isEligible = _age >= _ageRequirement;
    if (isEligible) {
        ConsentGDPR(*services);
    } else {
        IsUnderAgeModel->Set(true);
        preferences.SetInt(Keys::cConfirmedAgeAttempts_PrefKey, FailedAttemptCount() + 1);
    }
    Report(isEligible ? "confirmed_eligible" : "confirmed_ineligible");
    MaxAttemptsReachedModel->Set(FailedAttemptCount() >= Max_Number_Of_Attempts);
    if (isEligible) services->Resolve<UIActionRegistry>()->TryTriggerAction("close_age_verification");
}

int32_t AgeVerificationDataProvider::FailedAttemptCount() const {
    return _container.Lock()->Resolve<Preferences>()->GetInt(Keys::cConfirmedAgeAttempts_PrefKey);
}

void AgeVerificationDataProvider::Report(const char* status) const {
    const Ref<Container> services = _container.Lock();
    if (!services->Has<IClientTelemetry>()) return;
    const auto event = New<TelemetryEvent>(TelemetryType::AgeConfirmed);
    event->InputParams = {{"status", status}, {"failed_attempt_count", FailedAttemptCount()}};
    services->Resolve<IClientTelemetry>()->LogEvent(event);
}

} // namespace Brackwen::Client
