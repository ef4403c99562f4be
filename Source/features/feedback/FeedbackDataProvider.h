#pragma once
// Asks players what they think of the game. Those who like it are sent to the store to say so there; the others may
// tell us what is wrong.
//
//     panels->Open<FeedbackDataProvider>(New<FeedbackIntent>());
//
// Its buttons trigger "rate_us_stars_selection" with a number of stars, "rate_us_click_submit" and
// "rate_us_maybe_later". "select_feedback" with a page's name opens that page, "Submit" on "Feedback" sends the form,
// and "close_feedback" closes the dialog. Each change of the form triggers "rate_us_feedback_edit" with its three texts
// and the index of the category. The player's choices are reported to the telemetry.
#include "features/MetaDataProvider.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"
#include "simulation/telemetry/TelemetryType.h"

namespace Brackwen::Client {

// The device's own way to review a game, a service in the container. If there is none, or it fails, the configuration's
// "appStoreURL" opens.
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

    Own<BoolModel> ShowReview{true}, ShowFeedback, ShowSurvey, ShowThankYou; // one of them is true
    Own<BoolModel> ShowGlowEffect{true};
    Own<IntModel> StarRated;
    Own<InputModel> NameInput{"", true}, EmailInput{"", true}, FeedbackInput{"", true};
    Own<ChoiceModel> FeedbackTypes;
    Own<BoolModel> ShowSurveyButtonSubmit; // all three texts are filled in

private:
    enum class Page : int32_t { Review, Feedback, Survey, ThankYou };

    void ShowPage(Page page);
    void GoTo(const std::string& page);
    void TellOfEdit() const;
    void OnEdit(const Value& form);
    void OnStars(const std::string& stars);
    void OnSubmitRating();
    void OnMaybeLater();
    void OnDecline();
    void Send();
    void Acknowledge();
    void AskAgainIn(TimeSpan delay);
    Task<> ReviewInStore();
    void Report(TelemetryType type, JsonObject fields = {}) const;

    const WeakRef<Container> _container;
    const MetaServices _services;
    const Ref<ProtoMiscellaneous> _misc;
    bool _isReviewing = false; // whether the player is in the device's store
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
