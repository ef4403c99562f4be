#include "simulation/time/SimTime.h"
#include "runtime/types/Value.h"
#include "serialization/SerializationUtil.h"

using namespace Qz;
using namespace Qz::DeferredSim;

static const SimTime cFrame5 = SimTime::FromFrame(5);
static const SimTime cWall5(SimTimeKind::WallClock, 5);

TEST(SimTime, KeepsKindAndTicksWhenStored) {
    struct Case {
        SimTime time;
        SimTimeKind kind;
        int64_t ticks;
        std::string text;
    } cases[] = {
        {SimTime::Zero, SimTimeKind::Unknown, 0, "Unknown: 0"},
        {SimTime::FromFrame(-1), SimTimeKind::Frame, -1, "Frame: -1"},
        {SimTime::MinFrameTime, SimTimeKind::Frame, -4611686018427387904, "Frame: -4611686018427387904"},
        {SimTime::FromFrame(SimTime::MaxTicks), SimTimeKind::Frame, SimTime::MaxTicks, "Frame: 4611686018427387903"},
        {SimTime::MaxValue, SimTimeKind::Unknown, SimTime::MaxTicks, "Unknown: 4611686018427387903"},
        {DateTime({2021, 3, 4, 5, 6, 7}, DateTimeKind::Utc), SimTimeKind::WallClock, 637504311670000000,
         "03/04/2021 05:06:07"},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(c.time.Kind(), c.kind) << c.text;
        EXPECT_EQ(c.time.Ticks(), c.ticks) << c.text;
        EXPECT_EQ(c.time.ToString(), c.text);
        const std::string stored = Serialization::SerializationUtil::SerializeToBase64(c.time);
        const auto loaded = Serialization::SerializationUtil::DeserializeFromBase64<SimTime>(stored, true);
        EXPECT_TRUE(loaded.Kind() == c.kind && loaded.Ticks() == c.ticks) << c.text;
    }
}

TEST(SimTime, RejectsTicksOutOfRange) {
    for (SimTimeKind kind : {SimTimeKind::Unknown, SimTimeKind::WallClock}) EXPECT_THROW(SimTime(kind, -1), Exception);
    EXPECT_THROW(SimTime::FromFrame(SimTime::MaxTicks + 1), ArgumentOutOfRangeException);
    EXPECT_THROW(SimTime::MaxValue + SimTimeSpan(SimTimeKind::Unknown, 1), ArgumentOutOfRangeException);
    EXPECT_THROW(cWall5 - SimTimeSpan(SimTimeKind::WallClock, 6), Exception);
    EXPECT_EQ((cFrame5 - SimTimeSpan::FromFrames(6)).Ticks(), -1);
    EXPECT_THROW(SimTime::MaxValue - SimTime::Zero, ArgumentOutOfRangeException);
}

TEST(SimTime, OnlyUnknownTimesMixWithOtherKinds) {
    EXPECT_EQ(SimTime::Zero, SimTime::FromFrame(0));
    EXPECT_EQ(SimTime::Zero, SimTime(SimTimeKind::WallClock));
    EXPECT_NE(cFrame5, cWall5);
    EXPECT_LT(cFrame5, SimTime::MaxValue);
    EXPECT_THROW((void)(cFrame5 < cWall5), InvalidOperationException);
    EXPECT_THROW(cWall5 - cFrame5, InvalidOperationException);
    EXPECT_THROW(cWall5 + SimTimeSpan::FromFrames(1), InvalidOperationException);
    EXPECT_EQ((cWall5 - SimTime::Zero).Kind(), SimTimeKind::WallClock);
    EXPECT_EQ(SimTime::Zero.AsFrameKind().Kind(), SimTimeKind::Frame);
    EXPECT_EQ(cFrame5.As(SimTimeKind::Unknown).Kind(), SimTimeKind::Frame);
    EXPECT_EQ(cFrame5.AsUnknownKind().Kind(), SimTimeKind::Unknown);
    EXPECT_THROW(SimTime::FromFrame(-5).AsUnknownKind(), Exception);
}

TEST(SimTime, ConvertsToAndComparesWithDateTime) {
    const DateTime date({2021, 3, 4}, DateTimeKind::Utc);
    const SimTime time = date;
    EXPECT_TRUE(time == date && time.ToDateTime() == date && time < date + TimeSpan{1} && date <= time);
    EXPECT_EQ(time.CompareTo(Value(date + TimeSpan{1})), -1);
    EXPECT_THROW(time.CompareTo(Value(5)), ArgumentException);
    EXPECT_FALSE(cFrame5 == DateTime(5));
    EXPECT_THROW((void)(cFrame5 < date), InvalidOperationException);
    EXPECT_THROW(cFrame5.ToDateTime(), InvalidCastException);

    EXPECT_EQ((SimTime::Zero + TimeSpan{10}).Kind(), SimTimeKind::WallClock);
    EXPECT_THROW(cFrame5 + TimeSpan{1}, InvalidOperationException);
    EXPECT_THROW(cWall5 - TimeSpan{6}, ArgumentOutOfRangeException);
    EXPECT_THROW(cWall5 - TimeSpan::MinValue, ArgumentOutOfRangeException);
}

TEST(SimTime, IsTheSameInEveryTimeZone) {
    const char* before = getenv("TZ");
    const std::string zone = before ? before : "";
    setenv("TZ", "EST5", 1);
    tzset();
    const SimTime unset = DateTime(), fromLocal = DateTime({2021, 3, 4, 5}, DateTimeKind::Local);
    if (before)
        setenv("TZ", zone.c_str(), 1);
    else
        unsetenv("TZ");
    tzset();
    EXPECT_EQ(unset, SimTime::Zero);
    EXPECT_EQ(fromLocal, DateTime({2021, 3, 4, 10}, DateTimeKind::Utc));
}

TEST(SimTimeSpan, ArithmeticKeepsTheKindAndRejectsOthers) {
    const auto frames = &SimTimeSpan::FromFrames;
    EXPECT_EQ(frames(7) / frames(2), frames(3));
    EXPECT_EQ(frames(-7) / frames(2), frames(-3));
    EXPECT_EQ(frames(10) / frames(0), frames(0));
    EXPECT_EQ(frames(-3) * 1.5, frames(-4));
    EXPECT_EQ(frames(-3).ClampAboveZero(), SimTimeSpan::Zero);
    EXPECT_EQ(frames(3).AsWallClockKind(TimeSpan{20}), TimeSpan{60});
    EXPECT_EQ(SimTimeSpan(TimeSpan{7}).AsWallClockKind(TimeSpan{20}), TimeSpan{7});
    EXPECT_THROW((void)(frames(1) == SimTimeSpan(TimeSpan{1})), InvalidOperationException);
    EXPECT_THROW(-SimTimeSpan::MinValue, ArgumentOutOfRangeException);
    EXPECT_THROW(frames(1) / 0.0, ArgumentOutOfRangeException);
    EXPECT_THROW(frames(1).ToTimeSpan(), InvalidCastException);
    EXPECT_EQ(SimTimeSpan(TimeSpan::FromHours(1)).ToString(), "01:00:00");
    EXPECT_EQ(frames(-5).ToString(), "Frames: -5");
}
