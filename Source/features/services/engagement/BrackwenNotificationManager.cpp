#include "features/services/engagement/BrackwenNotificationManager.h"

#include "content/ProtoCollection.h"
#include "core/logging/QzLogger.h"
#include "features/rewards/RewardFlights.h"
#include "features/rewards/SimpleRewardsDataProvider.h"
#include "features/settings/NotificationPermissionDataProvider.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/HardCodedStrings.h"
#include "game/loot/LootContainerManager.h"
#include "game/rewards/OneTimeRewards.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "screens/frame/TaskExtensions.h"
#include "session/diagnostics/ExceptionManager.h"

namespace Brackwen::Client {

namespace IDs = HardCodedProtoIDs;

static constexpr const char* cChannel = "BrackwenNotificationManager";
static constexpr const char* cTutorialDoneKey = "PostFTUENotificationToggle";

BrackwenNotificationManager::BrackwenNotificationManager(Container& services, Ref<IPhoneNotifications> phone)
    : _services(RefTo(&services)), _phone(std::move(phone)), _preferences(services.Resolve<Engine::Preferences>()),
      _content(services.Resolve<IProtoResolver>()), _player(services.Resolve<ISimulationProvider<MetaSimulation>>()),
      _clock(services.Resolve<IClock>()) {
    using Self = BrackwenNotificationManager;
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), {this, &Self::OnAppStateChanged});
    _actions.On(services.Resolve<UIActionRegistry>(), "territory_state_entry", this, &Self::OnCityEntered);
}

void BrackwenNotificationManager::Initialize(const Ref<IMetaServerSession>&) {
    _sessionStart = _clock->Elapsed();
    const std::string name = TextIn(*_content, IDs::Strings::NotificationChannelName);
    const std::string description = TextIn(*_content, IDs::Strings::NotificationChannelDescription);
    QzLogger::LogNormal(cChannel, "channelName: {0} channelDescription: {1}", name, description);
    _phone->CreateNotificationChannel(name, description);
    _phone->CancelAll();
}

void BrackwenNotificationManager::CheckForDeeplinkAndCancelLocalNotification() {
    if (const auto launch = _phone->TakeLaunch()) {
        if (!launch->Link.empty()) QzLogger::LogNormal(cChannel, "Received deep link: {0}", launch->Link);
        if (_player->Sim())
            BrackwenTelemetry::Emit(_player->Sim()->TelemetryReceiver(), TelemetryType::NotificationSent,
                                    {{"notification_name", launch->Name}, {"notification_type", launch->Link}});
    }
    _phone->CancelAll();
}

void BrackwenNotificationManager::OnAppStateChanged(const AppStateChangedEvent& event) {
    QzLogger::LogNormal(cChannel, "OnAppStateChanged: {0}", event.StateChange);
    if (event.StateChange == AppStateChange::Paused) ScheduleNotifications();
    if (event.StateChange == AppStateChange::Unpaused) CheckForDeeplinkAndCancelLocalNotification();
}

// Enables notifications once the player has finished the tutorial. After that, the player can disable them, and a
// prompt asks for permission to show them.
void BrackwenNotificationManager::OnCityEntered() {
    const Ref<MetaSimulation> player = _player->Sim();
    if (!player || !player->FTUEComplete()) return;
    if (_preferences->GetInt(cTutorialDoneKey) == 0) {
        SetEnabled(true);
        _preferences->SetInt(cTutorialDoneKey, 1);
    }
    if (_waitingPrompt || player->HasClaimedNotificationPermissionReward || !player->ShouldShowNotificationPrompt())
        return;
    const auto prompts = _content->GetOrDefaultByID<ProtoCollection<ProtoNotificationPermissionPrompt>>(
        IDs::NotificationPermissionPrompts);
    if (!prompts) return;
    for (const Ref<ProtoNotificationPermissionPrompt>& prompt : *prompts)
        if (!_waitingPrompt) ScheduleNotificationPermissionPrompt(prompt->Name());
}

// Scheduling of the notifications that are shown while the player is away.

void BrackwenNotificationManager::ScheduleNotifications() {
    if (!IsEnabled() || !_player->Sim()) return;
    QzLogger::LogNormal("NotificationManager", "Scheduling Notifications");
    const auto settings = _content->GetOrDefaultByID<ProtoNotificationSystemSettings>(IDs::NotificationSystemSettings);
    const TimeSpan throttle = TimeSpan::FromSeconds(settings ? settings->ThrottleTimeSeconds : 0);
    const std::vector<RepeatedNotificationData> wanted = WantedNotifications();
    QzLogger::LogNormal(cChannel, "notificationList Count: {0}", wanted.size());
    _phone->Schedule(PlanNotifications(wanted, throttle, _clock->Elapsed() - _sessionStart));
}

// Returns the notifications for the player's chests, followed by all others. Notifications that can't be created are
// logged and skipped, because an exception that isn't caught here would end the game.
std::vector<RepeatedNotificationData> BrackwenNotificationManager::WantedNotifications() const {
    std::vector<RepeatedNotificationData> wanted;
    const auto add = [&](const ProtoNotification& proto, const Ref<LootContainerSlot>& slot) {
        try {
            if (auto notification = CreateNotification(proto, slot)) wanted.push_back(std::move(*notification));
        } catch (const Exception& failure) {
            QzLogger::LogError(cChannel, "The notification {0} failed: {1}", proto.Name(), failure.Message());
        }
    };
    const auto all = _content->GetOrDefaultByID<ProtoCollection<ProtoNotification>>(IDs::Notifications);
    if (!all) return wanted;
    for (const Ref<ProtoNotification>& proto : *all)
        if (proto->LootContainerSlot)
            for (const Ref<LootContainerSlot>& slot : _player->Sim()->LootContainerManager()->LootSlots())
                if (slot->CurrentLootContainer) add(*proto, slot);
    for (const Ref<ProtoNotification>& proto : *all)
        if (!proto->LootContainerSlot) add(*proto, nullptr);
    return wanted;
}

std::optional<RepeatedNotificationData>
BrackwenNotificationManager::CreateNotification(const ProtoNotification& proto,
                                                const Ref<LootContainerSlot>& slot) const {
    const auto context = New<NotificationContext>(_player->Sim(), slot);
    const bool isWanted = proto.Requirements->CheckRequirements(context);
    if (!slot)
        QzLogger::LogNormal(cChannel, isWanted ? "Requirements met: {0}" : "Requirements not met: {0}", proto.Name());
    if (!isWanted) return std::nullopt;
    const auto text = [&](const ProtoNotification::LocText& content) {
        return content ? TextOf(content->Evaluate(context)) : "";
    };
    RepeatedNotificationData notification;
    notification.Name = proto.Name();
    notification.Title = text(proto.Title);
    notification.Message = text(proto.Text);
    notification.Link = proto.Link;
    notification.AccentColor = proto.AccentColor;
    notification.LargeIcon = proto.LargeIcon;
    notification.BigPictureIcon = proto.BigPictureIcon;
    notification.BigPictureSummary = text(proto.BigPictureSummaryText);
    notification.Priority = proto.Priority;
    notification.RepeatTime = proto.RepeatTime;
    notification.RepeatCount = proto.RepeatCount;
    notification.Delay = proto.TimerExpr->Evaluate(context).ToTimeSpan();
    if (!slot && notification.Delay < MIN_NOTIFICATION_DELAY) {
        QzLogger::LogWarning(
            cChannel, "SimTimer is in the past ({0} seconds), setting delay to minimum of {1} seconds for: {2}",
            notification.Delay.TotalSeconds(), MIN_NOTIFICATION_DELAY.TotalSeconds(), notification.Name);
        notification.Delay = MIN_NOTIFICATION_DELAY;
    }
    return notification;
}

// Prompts that ask the player for permission.

JsonObject BrackwenNotificationManager::SeenCounts() const {
    const std::string text = _preferences->GetText(cSeenCountsKey);
    if (text.empty()) return {};
    try {
        return JsonValue::Parse(text).As<JsonObject>();
    } catch (const Exception&) {
        QzLogger::LogError(cChannel, "The preference {0} contains invalid data", cSeenCountsKey);
        return {};
    }
}

int32_t BrackwenNotificationManager::GetPromptSeenCount(const std::string& promptName) const {
    const JsonObject counts = SeenCounts();
    const int64_t* count = counts[promptName].TryAs<int64_t>();
    return count ? static_cast<int32_t>(*count) : 0;
}

void BrackwenNotificationManager::IncrementPromptSeenCount(const std::string& promptName) {
    JsonObject counts = SeenCounts();
    counts.Set(promptName, GetPromptSeenCount(promptName) + 1);
    _preferences->SetText(cSeenCountsKey, JsonValue(counts).ToJson());
}

void BrackwenNotificationManager::ScheduleNotificationPermissionPrompt(const std::string& promptName) {
    const auto prompt = _content->GetOrDefaultByID<ProtoNotificationPermissionPrompt>(
        Sim::Proto::ProtoIDGen::FromPath("notification_permission_prompts." + promptName));
    if (!prompt) return;
    if (prompt->Limit != -1 && GetPromptSeenCount(promptName) >= prompt->Limit)
        return QzLogger::LogNormal("NotificationManager", "Already seen this prompt the limit number of times");
    if (IsEnabled() && _player->Sim()->HasClaimedNotificationPermissionReward)
        return QzLogger::LogNormal("NotificationManager", "Notifications are already enabled");
    _waitingPrompt = prompt;
}

// Triggers "popup_done" if no prompt is waiting. Otherwise, the dialog triggers it when it closes.
void BrackwenNotificationManager::ShowWaitingPermissionPrompt() {
    const MetaServices services = Services();
    const auto prompt = std::exchange(_waitingPrompt, nullptr);
    if (!prompt) {
        services.Actions->TryTriggerAction("popup_done");
        return;
    }
    IncrementPromptSeenCount(prompt->Name());
    const auto question = New<NotificationPermissionIntent>();
    question->HeaderText = prompt->HeaderText ? prompt->HeaderText->ToString() : "";
    question->MessageText = prompt->BodyText ? prompt->BodyText->ToString() : "";
    question->Icon = prompt->Icon;
    question->OnOk = [self = RefTo(this)] { self->HandleAnswer(true); };
    question->OnNo = [self = RefTo(this)] { self->HandleAnswer(false); };
    const auto settings = _content->GetOrDefaultByID<ProtoNotificationSystemSettings>(IDs::NotificationSystemSettings);
    if (settings && !services.Player->HasClaimedNotificationPermissionReward)
        question->AcceptPushNotesReward = settings->AcceptPushNotesReward;
    services.Panels().Open<NotificationPermissionDataProvider>(question, StackInsertPosition::NextInLine);
}

static Task<> ClaimReward(MetaServices services, Ref<Container> container, bool isYes) {
    const auto claimed = DispatchForLoot(services, New<ClaimNotificationRewardCmd>(isYes));
    co_await claimed.End();
    if (claimed.HasFailed())
        co_return container->Resolve<ExceptionManager>()->HandleException(
            claimed.Failure(), ExceptionPresentation::ForceReset, {.ContextHint = "ClaimNotificationReward"});
    ShowRewards(services, claimed.Result(), UILayerId::GlobalPopupLayer);
}

// Both answers use up the reward. Players who decline don't get it, and can't get it later.
void BrackwenNotificationManager::HandleAnswer(bool isYes) {
    if (isYes) _phone->ShowOSNotificationPopup();
    SetEnabled(isYes);
    const MetaServices services = Services();
    if (services.Player->HasClaimedNotificationPermissionReward)
        return QzLogger::LogError(cChannel, "Attempt to enable notifications failed");
    DeferredClient::ForgetTask(ClaimReward(services, _services.Lock(), isYes));
}

} // namespace Brackwen::Client
