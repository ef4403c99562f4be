#pragma once
// Notifications that the phone shows while the player is away. The game schedules them when the player leaves, and
// cancels them when the player returns.
//
//     phone->Schedule(PlanNotifications(wanted, TimeSpan::FromMinutes(5), sinceLogin));
//     phone->CancelAll();
#include "content/Names.h"
#include "runtime/time/TimeSpan.h"

#include <optional>
#include <string>
#include <vector>

namespace Brackwen::Client {

struct LocalNotification {
    std::string Name;
    std::string Title, Message;
    std::string Link; // deep link that opens when the player taps the notification
    std::string AccentColor, LargeIcon, BigPictureIcon, BigPictureSummary;
    int32_t Priority = 0;
    TimeSpan Delay;
};

struct RepeatedNotificationData : LocalNotification {
    std::string RepeatTime;  // "daily", "last_login" or "single"
    int32_t RepeatCount = 0; // not counting the first notification
};

// The device's notification service. If there is none, the player isn't asked about notifications.
class IPhoneNotifications {
public:
    struct Launch {
        std::string Name, Link;
    };

    virtual ~IPhoneNotifications() = default;
    virtual void CreateNotificationChannel(const std::string& name, const std::string& description) = 0;
    virtual void Schedule(const std::vector<LocalNotification>& notifications) = 0;
    virtual void CancelAll() = 0;                   // cancels all notifications that the game has scheduled
    virtual std::optional<Launch> TakeLaunch() = 0; // returns the notification that opened the game, but only once
    virtual void ShowOSNotificationPopup() = 0;     // lets the device ask the player for permission
};

// Returns a separate notification for each repetition, earliest first and at least `throttle` apart. If notifications
// are too close together, the one with the highest priority keeps its time, and the others are delayed. "daily"
// notifications repeat every 24 hours. "last_login" notifications repeat every 24 hours, counted from the login.
// `sinceLogin` is the time since the login.
std::vector<LocalNotification> PlanNotifications(const std::vector<RepeatedNotificationData>& wanted, TimeSpan throttle,
                                                 TimeSpan sinceLogin);

} // namespace Brackwen::Client
