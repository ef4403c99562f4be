#pragma once
// Notifications on a desktop. They appear as its notices while the game's window is hidden, and not at all once the
// game has ended.
#include "engine/device/Notices.h"
#include "features/services/engagement/LocalNotifications.h"
#include "runtime/time/Clock.h"

namespace Brackwen::Client {

class DesktopNotifications final : public Object, public IPhoneNotifications {
public:
    explicit DesktopNotifications(Ref<IClock> clock) : _clock(std::move(clock)) {}
    ~DesktopNotifications() override { CancelAll(); }

    void CreateNotificationChannel(const std::string&, const std::string&) override {} // desktops sort by program
    void Schedule(const std::vector<LocalNotification>& notifications) override {
        for (const LocalNotification& each : notifications)
            _timers.push_back(
                _clock->CallAt(_clock->Elapsed() + each.Delay, [title = each.Title, message = each.Message] {
                    Engine::ShowNotice(title.c_str(), message.c_str());
                }));
    }
    void CancelAll() override {
        for (Timer& timer : _timers) timer.Cancel();
        _timers.clear();
    }
    std::optional<Launch> TakeLaunch() override { return std::nullopt; } // a notice starts no program
    void ShowOSNotificationPopup() override {}                           // desktops need no permission

private:
    const Ref<IClock> _clock;
    std::vector<Timer> _timers;
};

} // namespace Brackwen::Client
