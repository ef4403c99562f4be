#include "features/services/engagement/BrackwenNotificationManager.h"
#include "features/services/engagement/DesktopNotifications.h"
#include "features/services/engagement/RateUsManager.h"
#include "features/services/engagement/WyCorvathManager.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

void InstallNotifications(Container& services, std::function<Ref<IPhoneNotifications>(Container&)> phone) {
    services.AddSingle<IPhoneNotifications>(std::move(phone));
    services.AddSingle<BrackwenNotificationManager>(
        [](Container& c) { return New<BrackwenNotificationManager>(c, c.Resolve<IPhoneNotifications>()); });
    const auto as = [&]<class T>(std::type_identity<T>) {
        services.AddSingle<T>([](Container& c) -> Ref<T> { return c.Resolve<BrackwenNotificationManager>(); });
    };
    as(std::type_identity<INotificationSettings>());
    as(std::type_identity<INotificationPrompts>());
    as(std::type_identity<ISessionNotifications>());
}

// Services for player engagement: reviews, notifications and the loyalty programme.
Feature EngagementFeature() {
    return {.Install =
                [](Container& services) {
                    services.AddSingle<IRateUsManager>(
                        [](Container& c) -> Ref<IRateUsManager> { return New<RateUsManager>(c); });
                    services.AddSingle<WyCorvathManager>([](Container& c) { return New<WyCorvathManager>(c); });
                    if (Engine::CanShowNotices())
                        InstallNotifications(services, [](Container& c) -> Ref<IPhoneNotifications> {
                            return New<DesktopNotifications>(c.Resolve<IClock>());
                        });
                },
            .Start = [](Container& services,
                        ClientSystems& systems) { systems.Register(services.Resolve<WyCorvathManager>()); }};
}

} // namespace Brackwen::Client
