#include "runtime/time/ManualClock.h"
#include "simulation/SimFixtures.h"
#include "simulation/persistency/ArchiverRegistry.h"
#include "simulation/persistency/LazyPersistencyStore.h"
#include "simulation/time/MonotonicUtcClock.h"
#include "simulation/time/ScaledTimeProviderArchiver.h"
#include "simulation/time/SteadySimTimePolicy.h"
#include "simulation/time/WallClockSimTimePolicy.h"

using namespace Qz;
using namespace Qz::DeferredSim;
using Core::Math::FixedPointNumber;

namespace {

const DateTime cStart({2021, 3, 4, 5}, DateTimeKind::Utc);
SimTime Frame(int64_t frame) { return SimTime::FromFrame(frame); }

class PolicySim : public Simulation {
public:
    explicit PolicySim(const Ref<ISimTimePolicy>& policy)
        : Simulation(SimID("policy_sim"), New<Core::DirectEventDispatcher>(), {}, policy) {}
};

} // namespace

TEST(ElapsedTimePolicy, CountsWholeFramesAndKeepsTheRemainder) {
    auto stopwatch = New<AccumulatedElapsedTimeProvider>();
    stopwatch->AddSimTime(TimeSpan{100});
    auto policy = New<ElapsedTimeSimTimePolicy>(stopwatch, 3, 1000);
    auto sim = New<PolicySim>(policy);
    const ISimTimeData& data = *sim->SimTimeData();
    EXPECT_EQ(sim->Now(), Frame(0));

    stopwatch->AddSimTime(TimeSpan{10});
    EXPECT_EQ(sim->CommandTime(), Frame(3));
    sim->UpdateTo(sim->CommandTime());
    EXPECT_EQ(policy->GetUnquantizedElapsedTime(data), TimeSpan{10});
    stopwatch->AddSimTime(TimeSpan{2});
    EXPECT_EQ(sim->CommandTime(), Frame(4));
    EXPECT_EQ(policy->GetTargetElapsedTime(data, Frame(10)), TimeSpan{130});

    policy->SetCurrentTime(*sim->SimTimeData(), Frame(8));
    EXPECT_EQ(sim->CommandTime(), Frame(8));
    policy->OnStalled(*sim->SimTimeData(), Frame(8));
    EXPECT_EQ(sim->CommandTime(), sim->Now());
    EXPECT_THROW(stopwatch->AddSimTime(TimeSpan{-1}), ArgumentOutOfRangeException);
}

TEST(ElapsedTimePolicy, UpdatesRarelyUnlessATimerIsDue) {
    auto stopwatch = New<AccumulatedElapsedTimeProvider>();
    auto sim = New<PolicySim>(New<ElapsedTimeSimTimePolicy>(stopwatch, 1, 1000));
    stopwatch->AddSimTime(TimeSpan{999});
    EXPECT_EQ(sim->NextUpdateTime(), Frame(0));
    const SimTimerID timer = sim->ScheduleTimer(Frame(998), sim->AddToSim(New<Thing>()));
    EXPECT_EQ(sim->NextUpdateTime(), Frame(999));
    sim->RemoveTimer(timer);
    stopwatch->AddSimTime(TimeSpan{1});
    EXPECT_EQ(sim->NextUpdateTime(), Frame(1000));
}

TEST(WallClockPolicy, RequestsUpdatesOnlyForTimers) {
    ManualClock clock(cStart);
    auto sim = New<PolicySim>(New<WallClockSimTimePolicy>(New<SystemTimeProvider>(clock)));
    auto owner = sim->AddToSim(New<Thing>());
    clock.Advance(TimeSpan::FromHours(1));
    EXPECT_EQ(sim->CommandTime(), cStart + TimeSpan::FromHours(1));
    EXPECT_EQ(sim->NextUpdateTime(), cStart);
    sim->ScheduleTimer(cStart + TimeSpan::FromMinutes(5), owner);
    EXPECT_EQ(sim->NextUpdateTime(), sim->CommandTime());
    EXPECT_TRUE(sim->UpdateTo(sim->NextUpdateTime()));
    EXPECT_EQ(sim->Now(), cStart + TimeSpan::FromHours(1));
}

TEST(SteadyPolicy, RejectsUpdatesToLaterTimes) {
    auto sim = New<PolicySim>(New<SteadySimTimePolicy>(Frame(5)));
    EXPECT_EQ(sim->NextUpdateTime(), Frame(5));
    EXPECT_THROW(sim->UpdateTo(Frame(6)), NotSupportedException);
    EXPECT_FALSE(sim->IsProcessing());
}

TEST(ScaledTimeProvider, ChangingTheScaleKeepsTheCurrentTime) {
    ManualClock clock(cStart);
    const TimeSpan hour = TimeSpan::FromHours(1), minute = TimeSpan::FromMinutes(1);
    auto provider = New<ScaledTimeProvider>(clock, hour.ticks, cStart, FixedPointNumber::One);
    EXPECT_EQ(provider->CoordinatedNow(), cStart); // without a transform, the offset is ignored
    provider->SetOffsetTransform([](int64_t offset) { return offset; });
    EXPECT_EQ(provider->CoordinatedNow(), cStart + hour);

    provider->ApplyScale(provider->UnscaledCoordinatedNow(), FixedPointNumber(2));
    EXPECT_EQ(provider->CoordinatedNow(), cStart + hour);
    clock.Advance(minute);
    EXPECT_EQ(provider->CoordinatedNow(), cStart + hour + minute + minute);
    provider->DebugOffset = minute;
    EXPECT_EQ(provider->CoordinatedNow(), cStart + hour + minute + minute + minute);
    EXPECT_EQ(provider->ToString(), "ScaledTimeProvider {\"Offset\": 36000000000, \"Scale\": 2, \"CoordinatedNow\": "
                                    "\"03/04/2021 06:03:00 (637504345800000000 ticks)\" }");

    const auto archiver = New<ScaledTimeProviderArchiver>(clock);
    archiver->OffsetTransform = [](int64_t offset) { return offset; };
    const auto registry = New<ArchiverRegistry>();
    registry->Register<ScaledTimeProvider>(archiver);
    const auto saving = New<LazyPersistencyStore>(registry), loading = New<LazyPersistencyStore>(registry);
    saving->Save<ScaledTimeProvider>(ScaledTimeProvider::PID(), provider);
    loading->SetPersistencyData(saving->RetrievePersistencyData(), true);
    EXPECT_EQ(loading->Load<ScaledTimeProvider>(ScaledTimeProvider::PID())->CoordinatedNow(),
              provider->CoordinatedNow());

    provider->SetStableNow(cStart);
    provider->SetStableNow(cStart);
    EXPECT_THROW(provider->SetStableNow(cStart - TimeSpan{1}), InvalidOperationException);
    EXPECT_EQ(provider->StableNow(), cStart);
}

namespace {
class AdjustableClock final : public IClock {
public:
    DateTime UtcNow() const override { return shown; }
    TimeSpan Elapsed() const override { return elapsed; }
    Timer CallAt(TimeSpan, std::function<void()>) override { return {}; }
    DateTime shown = cStart;
    TimeSpan elapsed{50};
};
} // namespace

TEST(MonotonicUtcClock, IgnoresLaterChangesOfTheDeviceClock) {
    AdjustableClock device;
    MonotonicUtcClock clock(device);
    device.elapsed += TimeSpan{7};
    device.shown = cStart - TimeSpan::FromDays(30);
    EXPECT_EQ(clock.UtcNow(), cStart + TimeSpan{7});
}
