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

// The player changes the device's clock between sessions, and sometimes turns the device off.
TEST(OfflineTimeTest, IgnoresChangesOfTheDevicesClock) {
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
        const char* description;
        int32_t clockChange, passed; // days by which the device's clock was changed, and days that really passed
        bool wasOff;
        int32_t passedInGame; // days that must pass in the game
    } evenings[] = {{"clock unchanged", 0, 1, false, 1},
                    {"clock set forward", cYear, 1, false, 1},
                    {"clock corrected", -cYear, 2, false, 2},
                    {"clock set back", -30, 1, false, 1},
                    {"device off, clock still behind", 0, 1, true, 1},
                    {"clock corrected while the device was off", 30, 1, true, 1},
                    {"clock set forward while the device was off, which can't be detected", cYear, 1, true, cYear + 1},
                    {"clock corrected while the device was off, so the game is a year ahead", -cYear, 1, true, 0},
                    {"the game is still ahead, but its time passes", 0, 1, true, 1},
                    {"clock set forward while the device was off, up to the game's time", cYear - 1, 1, true, 1}};
    for (const auto& each : evenings) {
        device.calendar = device.calendar + TimeSpan::FromDays(each.clockChange + each.passed);
        device.elapsed = device.elapsed + TimeSpan::FromDays(each.passed);
        if (each.wasOff) device.elapsed = TimeSpan::FromMinutes(1), epoch += "x";
        const DateTime now = begin();
        EXPECT_EQ(now - end, TimeSpan::FromDays(each.passedInGame)) << each.description;
        end = now;
    }
}

} // namespace
} // namespace Brackwen::Client
