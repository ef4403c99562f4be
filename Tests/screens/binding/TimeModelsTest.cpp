#include "screens/binding/models/TimeModels.h"

#include "client/fixtures/BindingFixtures.h"
#include "runtime/text/TimeText.h"
#include "screens/ui/GuiHelper.h"

using testing::Pair;

namespace Brackwen::Client {

namespace {

using TimeInterval = DateTimeModel::TimeInterval;

DateTime At(std::string_view text) { return *TryParse<DateTime>(text); }

class Timers : public testing::Test {
protected:
    Timers() : clock(At("2024-05-01 10:00:00Z")), time(New<SystemTimeProvider>(clock)) {}

    std::string State(const Ref<TimerModel>& timer) const {
        return Format("{0}|{1}{2}{3}|{4}", timer->TimeRemaining->Value(), timer->Active->Value() ? "active " : "",
                      timer->Complete->Value() ? "complete " : "", timer->IsLastDay->Value() ? "last day" : "",
                      timer->Progress->Value());
    }
    void AdvanceAndUpdate(double seconds, const Ref<TimerModel>& timer) {
        clock.Advance(TimeSpan::FromSeconds(seconds));
        timer->Update();
    }

    ManualClock clock;
    Ref<ITimeProvider> time;
};

} // namespace

TEST_F(Timers, CountDown) {
    const auto timer =
        New<TimerModel>(time, TimerModel::Window{.End = clock.UtcNow() + TimeSpan::FromSeconds(90)}, "Over");
    EXPECT_EQ(State(timer), "1m 30s|active last day|0");
    AdvanceAndUpdate(0.3, timer);
    EXPECT_EQ(State(timer), "1m 30s|active last day|0");
    AdvanceAndUpdate(0.1, timer);
    AdvanceAndUpdate(5, timer);
    EXPECT_EQ(State(timer), "1m 25s|active last day|0");
    const auto prolonged = timer->Copy();
    prolonged->UpdateEndTime(clock.UtcNow() + TimeSpan::FromDays(2));
    EXPECT_FALSE(prolonged->IsLastDay->Value());
    AdvanceAndUpdate(90, timer);
    EXPECT_EQ(State(timer), "Over|active complete |1");
    timer->Clear();
    EXPECT_EQ(State(timer), "||0");
    // A timer whose end is in the calendar's last second runs forever, and shows no time.
    for (const TimeSpan left : {TimeSpan::Zero, TimeSpan::FromMilliseconds(1)}) {
        timer->UpdateEndTime(DateTime::MaxValue - left);
        EXPECT_EQ(State(timer), "--|active |0");
    }
}

TEST_F(Timers, ShowTheirProgress) {
    const auto timer = New<TimerModel>(time);
    timer->Set(At("2024-05-01 10:00:10Z"), At("2024-05-01 10:01:50Z"));
    EXPECT_EQ(State(timer), "||0");
    AdvanceAndUpdate(35, timer);
    EXPECT_EQ(State(timer), "1m 15s|active |0.25");
    EXPECT_EQ(timer->BoundedProgress->Current->AsFloat(), 0.25f);
    AdvanceAndUpdate(0.4, timer);
    timer->Set(clock.UtcNow(), clock.UtcNow() + TimeSpan::FromSeconds(9));
    EXPECT_EQ(State(timer), "0m 10s|active |0")
        << "a timer that starts in the middle of a second must show its time immediately";
    const auto endless = New<TimerModel>(time);
    EXPECT_EQ(timer->CompareTo(*endless), -1);
    EXPECT_EQ(endless->CompareTo(*timer), 1);
    EXPECT_EQ(timer->Copy()->CompareTo(*timer), 0);
    EXPECT_EQ(TimerModel::ToNearestSecond(At("2024-05-01 10:00:00.2Z")), At("2024-05-01 10:00:01Z"));
}

TEST(Dates, GetIntervalUsesTheLargestWholeUnit) {
    struct Case {
        const char *lhs, *rhs;
        int32_t value;
        TimeInterval unit;
    };
    for (const Case& each : {Case{"2024-01-10", "2023-12-20", 21, TimeInterval::Day},
                             {"2024-04-30", "2022-05-01", 1, TimeInterval::Year},
                             {"2024-05-01", "2022-05-01", 2, TimeInterval::Year},
                             {"2024-03-31", "2024-02-29", 1, TimeInterval::Month},
                             {"2023-02-28", "2022-12-31", 2, TimeInterval::Month},
                             {"2024-01-02", "2024-01-01", 1, TimeInterval::Day},
                             {"2024-01-01 23:59", "2024-01-01", 23, TimeInterval::Hour},
                             {"2024-01-01 00:59", "2024-01-01", 59, TimeInterval::Minute},
                             {"2024-01-01", "2024-01-02", 0, TimeInterval::Second}})
        EXPECT_THAT(DateTimeModel::GetInterval(At(each.lhs), At(each.rhs)), Pair(each.value, each.unit)) << each.lhs;
}

TEST(GuiHelper, WritesTimes) {
    using namespace UI::GuiHelper;
    struct Case {
        const char* span;
        bool showSeconds;
        int32_t fields;
        const char* text;
    };
    for (const Case& each : {Case{"0.02:00:05", true, 4, "0d 2h 0m 5s"},
                             {"3.04:00:00", true, 2, "3d 4h"},
                             {"3.00:00:04", true, 2, "3d 4s"},
                             {"0.00:05:00", true, 2, "5m 0s"},
                             {"2.03:00:00", true, 1, "2d"},
                             {"0.00:00:30", true, 1, "30s"},
                             {"1.00:05:07", true, 3, "1d 5m 7s"},
                             {"0.00:00:01.2", true, 2, "0m 2s"},
                             {"0.00:00:00", true, 3, "0h 0m 0s"},
                             {"0.00:00:00", true, 1, "0s"},
                             {"0.05:03:00", false, 4, "0d 5h 3m"},
                             {"2.05:00:00", false, 2, "2d 5h"},
                             {"2.00:30:00", false, 2, "2d 30m"},
                             {"0.00:45:00", false, 2, "0h 45m"},
                             {"0.03:45:00", false, 1, "3h"},
                             {"0.00:00:00", false, 1, "0m"},
                             {"0.03:45:00", true, 0, ""}})
        EXPECT_EQ(GetFriendlyTimeString(Parse<TimeSpan>(each.span), each.showSeconds, each.fields), each.text);
    EXPECT_EQ(GetDigitalTimeString(TimeSpan::FromSeconds(59.1)), "1:00");
    EXPECT_EQ(GetDigitalTimeString(TimeSpan::Zero), "0:00");
    EXPECT_EQ(GetDigitalTimeString(Parse<TimeSpan>("1:05:03")), "5:03");
}

TEST(GuiHelper, WritesOrdinals) {
    for (const auto& [number, text] : std::initializer_list<std::pair<int32_t, const char*>>{{0, "0th"},
                                                                                             {1, "1st"},
                                                                                             {11, "11th"},
                                                                                             {12, "12th"},
                                                                                             {21, "21st"},
                                                                                             {102, "102nd"},
                                                                                             {23, "23rd"},
                                                                                             {111, "111th"}})
        EXPECT_EQ(UI::GuiHelper::GetOrdinalNumberString(number), text);
}

} // namespace Brackwen::Client
