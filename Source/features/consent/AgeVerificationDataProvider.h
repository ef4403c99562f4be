#pragma once
// Asks for the player's age. Underage players can correct their answer once. After a second failed attempt, they can
// only exit the game.
//
//     co_await AskForAge(services);                              // does nothing if the player is known to be an adult
//
// The slider is bound to "AgeModel". The buttons trigger "confirm_age", "back_to_age_verification" and
// "exit_application". "close_age_verification" is triggered once the player has confirmed a sufficient age. The texts
// are in Data/ProtoData/age_verification.json.
#include "core/injection/Container.h"
#include "engine/device/Preferences.h"
#include "screens/binding/Models.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"

namespace Brackwen::Client {

Task<> AskForAge(Ref<Container> services);

// Passes the player's consent to the advertising service. The container may not have this service.
class IAdConsent {
public:
    virtual ~IAdConsent() = default;
    virtual void SetHasUserConsent(bool hasConsent) = 0;
};

// Records the player's consent to sharing data with advertisers. Only the first call has an effect.
void ConsentGDPR(Container& services);

class AgeVerificationDataProvider final : public BrackwenDataProviderBase {
public:
    static constexpr DialogPlace cDialog{"AgeVerificationDialog", UILayerId::GlobalPopupLayer};
    static constexpr int32_t Max_Number_Of_Attempts = 2;

    static void Describe(DescriptionOf<AgeVerificationDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // expects an AgeVerificationIntent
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
