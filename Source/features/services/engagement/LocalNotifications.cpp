#include "features/services/engagement/LocalNotifications.h"

#include <algorithm>

namespace Brackwen::Client {

std::vector<LocalNotification> PlanNotifications(const std::vector<RepeatedNotificationData>& wanted, TimeSpan throttle,
                                                 TimeSpan sinceLogin) {
    static constexpr int32_t cMostRepeats = 365; // even if the content says 999999, to mean "for ever"
    std::vector<LocalNotification> planned;
    for (const RepeatedNotificationData& each : wanted) {
        planned.push_back(each);
        if (each.RepeatTime == "single") continue;
        const TimeSpan first = each.RepeatTime == "last_login" ? TimeSpan::Zero - sinceLogin : each.Delay;
        for (int32_t number = 1; number <= std::min(each.RepeatCount, cMostRepeats); ++number) {
            LocalNotification repeated = each;
            repeated.Name += "_repeat_" + std::to_string(number);
            repeated.Delay = first + TimeSpan::FromDays(number);
            if (repeated.Delay > each.Delay) planned.push_back(std::move(repeated));
        }
    }
    std::ranges::stable_sort(planned, {}, &LocalNotification::Delay);
    for (size_t i = 1; i < planned.size(); ++i)
        planned[i].Delay = std::max(planned[i].Delay, planned[i - 1].Delay + throttle);
    return planned;
}

} // namespace Brackwen::Client
