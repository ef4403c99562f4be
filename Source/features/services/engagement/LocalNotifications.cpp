#include "features/services/engagement/LocalNotifications.h"

#include <algorithm>

namespace Brackwen::Client {

std::vector<LocalNotification> PlanNotifications(const std::vector<RepeatedNotificationData>& wanted, TimeSpan throttle,
                                                 TimeSpan sinceLogin) {
    static constexpr int32_t cMostRepeats = 365; // limits content that uses 999999 to mean "forever"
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
    for (auto next = planned.begin(); next != planned.end(); ++next) {
        const auto isTooSoon = [&](const LocalNotification& each) { return each.Delay < next->Delay + throttle; };
        const auto rest = std::ranges::find_if_not(next + 1, planned.end(), isTooSoon);
        const auto mostImportant = std::ranges::max_element(next, rest, {}, &LocalNotification::Priority);
        // Moves the most important notification to `next`. If it wasn't the earliest, notifications from `rest` on may
        // also be too close to it.
        std::rotate(next, mostImportant, mostImportant + 1);
        for (auto later = next + 1; later != planned.end() && isTooSoon(*later); ++later)
            later->Delay = next->Delay + throttle;
    }
    return planned;
}

} // namespace Brackwen::Client
