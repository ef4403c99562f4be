#pragma once
// Shows notifications on the desktop while the game's window is hidden. No notifications are shown after the game has
// exited.
#include "engine/device/Notices.h"
#include "features/services/engagement/LocalNotifications.h"
#include "runtime/time/Clock.h"

namespace Brackwen::Client {

class DesktopNotifications final : public Object, public IPhoneNotifications {
public:
    explicit DesktopNotifications(Ref<IClock> clock) : _clock(std::move(clock)) {}
    ~DesktopNotifications() override { CancelAll(); }

    // Does nothing, because desktops group notifications by program.
    void CreateNotificationChannel(const std::string&, const std::string&) override {}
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
    // Clicking a notification doesn't start the game.
    std::optional<Launch> TakeLaunch() override { return std::nullopt; }
    void ShowOSNotificationPopup() override {} // desktops need no permission

private:
    const Ref<IClock> _clock;
    std::vector<Timer> _timers;
};

} // namespace Brackwen::Client
