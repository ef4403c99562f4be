#pragma once
// How old the player is. Who is too young may correct himself once; then there is only the way out.
//
//     co_await AskForAge(services);                              // nothing if he is known to be old enough
//
// The slider shows "AgeModel"; the buttons trigger "confirm_age", "back_to_age_verification" and "exit_application",
// and "close_age_verification" follows when he may play. The texts lie in Data/ProtoData/age_verification.json.
#include "core/injection/Container.h"
#include "engine/device/Preferences.h"
#include "screens/binding/Models.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"

namespace Brackwen::Client {

Task<> AskForAge(Ref<Container> services);

// Whoever shows advertisements, a service of the container. There may be none.
class IAdConsent {
public:
    virtual ~IAdConsent() = default;
    virtual void SetHasUserConsent(bool hasConsent) = 0;
};

// The player agrees that advertisers learn of him. It counts from the first time on.
void ConsentGDPR(Container& services);

class AgeVerificationDataProvider final : public BrackwenDataProviderBase {
public:
    static constexpr DialogPlace cDialog{"AgeVerificationDialog", UILayerId::GlobalPopupLayer};
    static constexpr int32_t Max_Number_Of_Attempts = 2;

    static void Describe(DescriptionOf<AgeVerificationDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // an AgeVerificationIntent
    void OnAdd() override;
    void OnRemove() override;

    Own<StringModel> TitleModel, BodyTextModel, SliderMessageModel, ButtonTextModel, BottomTextModel;
    Own<StringModel> TermsOfServiceLinkTextModel, PrivacyPolicyLinkTextModel, TermsOfServiceWeblinkModel,
        PrivacyPolicyWeblinkModel;
    Own<StringModel> ErrorTitleModel, ErrorMessageModel, ExitGameButtonTextModel;
    Own<StringModel> CurrentAge;
    Own<BoundedNumberModel> AgeModel{0, 100, 0};
    Own<BoolModel> IsUnderAgeModel, MaxAttemptsReachedModel;

private:
    void FillTexts();
    void OnSliderChange();
    void OnConfirmAge();
    void Report(const char* status) const;
    int32_t FailedAttemptCount() const;

    WeakRef<Container> _container;
    int32_t _age = 0, _ageRequirement = 0;
    bool _interactedWithSlider = false;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
