#pragma once
// Schedules the notifications that the phone shows while the player is away. The content defines the notifications
// (game/liveevents/Notifications.h). The manager also stores whether the player wants notifications, and asks for
// permission.
//
//     notifications->ScheduleNotificationPermissionPrompt("chips_ready");    // shows a popup at the next opportunity
//
// Initialize() is called at the start of each session. Notifications are disabled until the player has finished the
// tutorial.
#include "core/events/Subscriber.h"
#include "engine/device/Preferences.h"
#include "features/popups/PopupLobby.h"
#include "features/services/engagement/LocalNotifications.h"
#include "features/settings/SettingsDataProvider.h"
#include "game/liveevents/Notifications.h"
#include "session/AppStateChangedEvent.h"
#include "session/LoginServices.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

class BrackwenNotificationManager final : public Object,
                                          public INotificationSettings,
                                          public INotificationPrompts,
                                          public ISessionNotifications {
public:
    static constexpr TimeSpan MIN_NOTIFICATION_DELAY = TimeSpan::FromMinutes(2); // doesn't apply to chests
    static constexpr const char* cSeenCountsKey = "notification_prompt_seen_counts";
    static constexpr const char* cEnabledKey = "notification_enable";

    BrackwenNotificationManager(Container& services, Ref<IPhoneNotifications> phone);

    void Initialize(const Ref<IMetaServerSession>& session) override;
    void CheckForDeeplinkAndCancelLocalNotification() override;

    bool IsEnabled() const override { return _preferences->GetInt(cEnabledKey) == 1; }
    void SetEnabled(bool isEnabled) override { _preferences->SetInt(cEnabledKey, isEnabled ? 1 : 0); }

    bool HasPendingPermissionPrompt() const override { return _waitingPrompt != nullptr; }
    void ScheduleNotificationPermissionPrompt(const std::string& promptName);
    void ShowWaitingPermissionPrompt() override;
    int32_t GetPromptSeenCount(const std::string& promptName) const;
    void ResetNotificationPromptCounts() { _preferences->Delete(cSeenCountsKey); }

    std::vector<RepeatedNotificationData> WantedNotifications() const;

private:
    void OnAppStateChanged(const AppStateChangedEvent& event);
    void OnCityEntered();
    void ScheduleNotifications();
    std::optional<RepeatedNotificationData> CreateNotification(const ProtoNotification& proto,
                                                               const Ref<LootContainerSlot>& slot) const;
    JsonObject SeenCounts() const;
    void IncrementPromptSeenCount(const std::string& promptName);
    void HandleAnswer(bool isYes);
    MetaServices Services() const { return MetaServices(*_services.Lock()); }

    const WeakRef<Container> _services;
    const Ref<IPhoneNotifications> _phone;
    const Ref<Engine::Preferences> _preferences;
    const Ref<IProtoResolver> _content;
    const Ref<ISimulationProvider<MetaSimulation>> _player;
    const Ref<IClock> _clock;
    TimeSpan _sessionStart; // measured by `_clock`, because players can't change it
    Ref<ProtoNotificationPermissionPrompt> _waitingPrompt;
    ActionSubscriber _actions;
    Subscriber _subscriber;
};

// Installs the services for notifications. Must be called on each device that can show notifications;
// EngagementFeature.cpp calls it on desktops. `phone` creates the service that shows the notifications.
void InstallNotifications(Container& services, std::function<Ref<IPhoneNotifications>(Container&)> phone);

} // namespace Brackwen::Client
