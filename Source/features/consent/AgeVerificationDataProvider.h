#pragma once
// Asks how old the player is. Players who are too young may correct themselves once; after that, they can only exit.
//
//     co_await AskForAge(services);                              // does nothing if the player is known to be of age
//
// The slider shows "AgeModel"; the buttons trigger "confirm_age", "back_to_age_verification" and "exit_application",
// and "close_age_verification" follows if the player may play. The texts are in Data/ProtoData/age_verification.json.
#include "core/injection/Container.h"
#include "engine/device/Preferences.h"
#include "screens/binding/Models.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"

namespace Brackwen::Client {

Task<> AskForAge(Ref<Container> services);

// The service in the container that shows advertisements. There may be none.
class IAdConsent {
public:
    virtual ~IAdConsent() = default;
    virtual void SetHasUserConsent(bool hasConsent) = 0;
};

// Stores that the player agrees to share data with advertisers. Only the first call has an effect.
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
