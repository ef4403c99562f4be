#include "features/feedback/FeedbackDataProvider.h"

#include "core/config/QzConfig.h"
#include "core/localization/Translated.h"
#include "core/logging/QzLogger.h"
#include "engine/device/Device.h"
#include "game/HardCodedProtoIDs.h"
#include "game/player/Player.h"
#include "game/player/PlayerCommands.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "runtime/text/Parse.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

static constexpr std::string_view cChannel = "FeedbackDataProvider";

QZ_SCREEN_DATA(FeedbackModelData, NamedModelCollection, ShowReview, ShowFeedback, ShowSurvey, ShowThankYou,
               ShowGlowEffect, StarRated, NameInput, EmailInput, FeedbackInput, FeedbackTypes, ShowSurveyButtonSubmit)

static std::vector<std::string> TypesOf(const ProtoMiscellaneous& misc) {
    return misc.AppReviewFeedbackTypes.empty() ? std::vector<std::string>{""}
                                               : TranslatedEach(misc.AppReviewFeedbackTypes);
}

FeedbackModelData::FeedbackModelData(const MetaServices& services, const Ref<Container>& container)
    : FeedbackTypes(TypesOf(*services.Content<ProtoMiscellaneous>(HardCodedProtoIDs::Misc))), _container(container),
      _services(services), _misc(services.Content<ProtoMiscellaneous>(HardCodedProtoIDs::Misc)) {
    using Self = FeedbackModelData;
    for (const auto& input : {NameInput, EmailInput, FeedbackInput})
        input->OnValueChanged.Add(WeakDelegate(this, [](Self& self, const std::string&) { self.TriggerEditAction(); }));
    FeedbackTypes->PropertyChanged.Add(
        WeakDelegate(this, [](Self& self, ModelBase&, const std::string&) { self.TriggerEditAction(); }));
}

void FeedbackModelData::TriggerEditAction() const {
    _services.Actions->TryTriggerAction(
        "rate_us_feedback_edit",
        ActionParams{NameInput->ToString(), EmailInput->ToString(), FeedbackInput->ToString(), FeedbackTypes->Index()});
}

void FeedbackModelData::OnEdit(const Value& form) {
    if (!form.Is<ActionParams>()) return;
    const auto& fields = form.As<ActionParams>();
    const auto isFilled = [&](size_t text) { return !fields.at(text).As<std::string>().empty(); };
    ShowSurveyButtonSubmit->Set(isFilled(0) && isFilled(1) && isFilled(2));
}

void FeedbackModelData::OnAdd() {
    NamedModelCollection::OnAdd();
    using Self = FeedbackModelData;
    const Ref<UIActionRegistry>& actions = _services.Actions;
    _actions.On(actions, "select_feedback", this, [](Self& self, const DataKey& page) { self.GoTo(page.ToString()); });
    _actions.On(actions, "rate_us_stars_selection", this,
                [](Self& self, const DataKey& stars) { self.OnStars(stars.ToString()); });
    _actions.On(actions, "rate_us_feedback_edit", this, &Self::OnEdit);
    _actions.On(actions, "rate_us_maybe_later", this, &Self::OnMaybeLater);
    _actions.On(actions, "rate_us_click_submit", this, &Self::OnSubmitRating);
    _actions.On(actions, "rate_us_android_back_press", this, &Self::OnBack);
    _actions.On(actions, "close_feedback", this, [](Self& self) {
        self.Report(TelemetryType::ReviewPrompt, {{"prompt_chosen", "close"}});
    });

    _services.Audio->PostEvent("Play_ui_rate_us_popup");
    const std::vector<std::string>& reasons = _services.Player->Player()->AppReview.Reasons;
    for (const std::string& reason : reasons)
        if (!reason.empty()) Report(TelemetryType::RatePopupAppear, {{"reason", reason}});
    if (reasons.empty())
        QzLogger::LogError(cChannel,
                           "Fail to emit rate popup appear event because ShowAppReviewReason is null or empty");
    AskAgainIn(_misc->FeedbackCooldownTime); // in case the player closes the dialog without answering
}

void FeedbackModelData::OnRemove() {
    _actions.UnsubscribeAll();
    NamedModelCollection::OnRemove();
}

void FeedbackModelData::Report(TelemetryType type, JsonObject fields) const {
    fields.Set("qzid", std::to_string(_services.Player->Player()->QzID()));
    BrackwenTelemetry::Emit(_services.Player->TelemetryReceiver(), type, std::move(fields));
}

void FeedbackModelData::ShowPage(Page page) {
    ShowReview->Set(page == Page::Review);
    ShowFeedback->Set(page == Page::Feedback);
    ShowSurvey->Set(page == Page::Survey);
    ShowThankYou->Set(page == Page::ThankYou);
}

void FeedbackModelData::GoTo(const std::string& page) {
    Report(TelemetryType::ReviewPrompt, {{"prompt_chosen", page}});
    if (page == "feedback") return ShowPage(Page::Feedback);
    if (page == "thankyou") return ShowPage(Page::ThankYou);
    if (page == "decline_feedback") return OnDecline();
    if (page == "survey") {
        ShowGlowEffect->Set(false);
        ShowPage(Page::Survey);
        Report(TelemetryType::RateFormAppear);
    } else if (page == "review") {
        AcknowledgeAppReview();
        if (!_isReviewing) DeferredClient::ForgetTask(ReviewInStore());
        _services.Audio->PostEvent("Play_ui_rank_up_fireworks");
        _services.Actions->TryTriggerAction("close_feedback");
    }
}

void FeedbackModelData::OnStars(const std::string& stars) {
    StarRated->Set(TryParse<int32_t>(stars).value_or(0));
    _services.Audio->PostEvent(Format("Play_ui_rate_us_{0}_star", StarRated->Value()));
}

void FeedbackModelData::OnSubmitRating() {
    Report(TelemetryType::RatePopupClick, {{"player_action", std::to_string(StarRated->Value())}});
    const bool isUnhappy = StarRated->Value() < _misc->NumberStarToSendRate;
    GoTo(isUnhappy ? "survey" : "review");
    AskAgainIn(isUnhappy ? _misc->FeedbackCooldownTime : _misc->Rate5StarsCooldownTime);
}

void FeedbackModelData::OnMaybeLater() {
    Report(TelemetryType::RatePopupClick, {{"player_action", "later"}});
    _services.Actions->TryTriggerAction("close_feedback");
    AskAgainIn(_misc->FeedbackCooldownTime);
}

void FeedbackModelData::OnDecline() {
    AcknowledgeAppReview();
    _services.Actions->TryTriggerAction("close_feedback");
    Report(TelemetryType::RateFormClosed);
}

void FeedbackModelData::OnBack() {
    if (ShowReview->Value()) return OnMaybeLater();
    if (ShowSurvey->Value()) return OnDecline();
    _services.Actions->TryTriggerAction("close_feedback");
}

bool FeedbackModelData::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (actionName != "Submit") return NamedModelCollection::TryDefaultActionHandling(actionName, params);
    SendForm();
    return true;
}

void FeedbackModelData::SendForm() {
    const std::string name = NameInput->ToString(), email = EmailInput->ToString(), text = FeedbackInput->ToString();
    // The category is sent untranslated, so that it can be read without knowing the player's language.
    const std::vector<std::string>& types = _misc->AppReviewFeedbackTypes;
    const std::string category = types.empty() ? "" : types[static_cast<size_t>(FeedbackTypes->Index())];
    Report(TelemetryType::Feedback,
           {{"feedback_name", name}, {"feedback_email", email}, {"feedback_type", category}, {"feedback_text", text}});
    Report(TelemetryType::RateFormSent, {{"name", name}, {"email", email}, {"category", category}, {"feedback", text}});
    GoTo("thankyou");
}

void FeedbackModelData::AcknowledgeAppReview() {
    if (_services.Player->Player()->AppReview.State == AppReviewState::AcknowledgedAppReview) return;
    const auto command = New<SetAppReviewStateCmd>();
    command->NewAppReviewState = AppReviewState::AcknowledgedAppReview;
    _services.Commands->Dispatch(command);
}

void FeedbackModelData::AskAgainIn(TimeSpan delay) {
    const auto command = New<SetAppReviewStateCmd>();
    command->NewAppReviewState = AppReviewState::ClosedAppReview;
    command->NextShowTime = SimTime(_services.Time->CoordinatedNow() + delay);
    command->IncrementCloseCount = true;
    _services.Commands->Dispatch(command);
}

Task<> FeedbackModelData::ReviewInStore() {
    const Ref<Container> services = _container.Lock();
    if (services->Has<IStoreReviews>()) {
        _isReviewing = true;
        const Task<> review = services->Resolve<IStoreReviews>()->ReviewAsync();
        co_await review.End();
        _isReviewing = false;
        if (review.HasSucceeded()) co_return;
        QzLogger::LogError(cChannel, "The store can't take a review: {0}", MessageOf(review.Failure()));
    }
    const auto page = services->Resolve<Config::QzConfig>()->GetValue<std::string>("appStoreURL");
    if (!page.empty()) Engine::OpenInBrowser(page);
}

QZ_SCREEN_DATA(FeedbackDataProvider, MetaDataProvider, Feedback)

void FeedbackDataProvider::Initialize(const Ref<IIntent>&) {
    Feedback = New<FeedbackModelData>(Services(), _container.Lock());
}

} // namespace Brackwen::Client
