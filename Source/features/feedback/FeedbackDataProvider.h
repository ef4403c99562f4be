#pragma once
// Asks players to rate the game. Players who give it a high rating are sent to the store to write a review. All others
// can fill in a feedback form.
//
//     panels->Open<FeedbackDataProvider>(New<FeedbackIntent>());
//
// The dialog's buttons trigger "rate_us_stars_selection" with the number of stars, "rate_us_click_submit" and
// "rate_us_maybe_later". "select_feedback" with a page's name opens that page, "Submit" on "Feedback" sends the form,
// and "close_feedback" closes the dialog. Each edit of the form triggers "rate_us_feedback_edit" with the three texts
// and the index of the category. The player's choices are reported to telemetry.
#include "features/MetaDataProvider.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"
#include "simulation/telemetry/TelemetryType.h"

namespace Brackwen::Client {

// Lets the player review the game in the device's store. If the container doesn't have this service, or the review
// fails, "appStoreURL" from the configuration is opened in the browser.
class IStoreReviews {
public:
    virtual ~IStoreReviews() = default;
    virtual Task<> ReviewAsync() = 0;
};

class FeedbackModelData final : public NamedModelCollection {
public:
    FeedbackModelData(const MetaServices& services, const Ref<Container>& container);
    static void Describe(DescriptionOf<FeedbackModelData>& type);
    void OnAdd() override;
    void OnRemove() override;
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;
    void OnBack();

    Own<BoolModel> ShowReview{true}, ShowFeedback, ShowSurvey, ShowThankYou; // exactly one of these is true
    Own<BoolModel> ShowGlowEffect{true};
    Own<IntModel> StarRated;
    Own<InputModel> NameInput{"", true}, EmailInput{"", true}, FeedbackInput{"", true};
    Own<ChoiceModel> FeedbackTypes;
    Own<BoolModel> ShowSurveyButtonSubmit; // whether all three texts are filled in

private:
    enum class Page : int32_t { Review, Feedback, Survey, ThankYou };

    void ShowPage(Page page);
    void GoTo(const std::string& page);
    void TriggerEditAction() const;
    void OnEdit(const Value& form);
    void OnStars(const std::string& stars);
    void OnSubmitRating();
    void OnMaybeLater();
    void OnDecline();
    void SendForm();
    void AcknowledgeAppReview();
    void AskAgainIn(TimeSpan delay);
    Task<> ReviewInStore();
    void Report(TelemetryType type, JsonObject fields = {}) const;

    const WeakRef<Container> _container;
    const MetaServices _services;
    const Ref<ProtoMiscellaneous> _misc;
    bool _isReviewing = false; // whether a store review is in progress
    ActionSubscriber _actions;
};

class FeedbackDataProvider final : public MetaDataProvider {
public:
    static constexpr DialogPlace cDialog{"FeedbackDialog", UILayerId::LocalPopupLayer6};
    static void Describe(DescriptionOf<FeedbackDataProvider>& type);
    void Initialize(const Ref<IIntent>&) override;

    Ref<FeedbackModelData> Feedback;
};

} // namespace Brackwen::Client
