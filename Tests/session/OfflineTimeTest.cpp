#include "session/offline/OfflineTime.h"

#include <gtest/gtest.h>

namespace Brackwen::Client {
namespace {

struct Device final : IClock {
    DateTime UtcNow() const override { return calendar; }
    TimeSpan Elapsed() const override { return elapsed; }
    Timer CallAt(TimeSpan, std::function<void()>) override { return {}; }

    DateTime calendar{{2026, 1, 5}, DateTimeKind::Utc};
    TimeSpan elapsed = TimeSpan::FromHours(7);
};

// The device's clock is changed between two evenings, and sometimes the device was off.
TEST(OfflineTimeTest, GoesOnByWhatHasPassed) {
    OfflineSharedDataProvider documents(OfflineMessages(""), {});
    Device device;
    std::string epoch = "first";
    DateTime end;
    const auto begin = [&] {
        MonotonicUtcClock clock(device);
        ContinueTime(clock, epoch, end, documents);
        return clock.UtcNow();
    };
    end = begin();
    EXPECT_EQ(end, device.calendar);

    constexpr int32_t cYear = 365;
    const struct {
        const char* what;
        int32_t clockChange, passed; // days by which the device's clock was changed, and days that passed
        bool wasOff;
        int32_t passedInGame; // days that pass in the game
    } evenings[] = {{"as it should be", 0, 1, false, 1},
                    {"set forward", cYear, 1, false, 1},
                    {"and back again", -cYear, 2, false, 2},
                    {"set back", -30, 1, false, 1},
                    {"off, and still behind", 0, 1, true, 1},
                    {"set right while it was off", 30, 1, true, 1},
                    {"set forward while it was off, which nobody can tell", cYear, 1, true, cYear + 1},
                    {"the player is far ahead", -cYear, 1, true, 0},
                    {"and goes on all the same", 0, 1, true, 1},
                    {"until the calendar has caught up", cYear - 1, 1, true, 1}};
    for (const auto& each : evenings) {
        device.calendar = device.calendar + TimeSpan::FromDays(each.clockChange + each.passed);
        device.elapsed = device.elapsed + TimeSpan::FromDays(each.passed);
        if (each.wasOff) device.elapsed = TimeSpan::FromMinutes(1), epoch += "x";
        const DateTime now = begin();
        EXPECT_EQ(now - end, TimeSpan::FromDays(each.passedInGame)) << each.what;
        end = now;
    }
}

} // namespace
} // namespace Brackwen::Client
