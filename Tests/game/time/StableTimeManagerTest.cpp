#include "game/time/StableTimeManager.h"

#include "core/events/Subscriber.h"
#include "core/logging/BufferedChannelLogger.h"
#include "core/logging/QzLogger.h"
#include "game/MetaWorld.h"
#include "game/time/DebugTimeCommands.h"
#include "game/zidor/GameContent.h"

namespace Brackwen::Sim::MetaTest {

struct StableTimeManagerTest : testing::Test {
    MetaWorld world;
    const Ref<GlobalContexts::Env> env = New<GlobalContexts::Env>();
    const Ref<StableTimeManager> time = New<StableTimeManager>(env, world.store, world.clock);

    static TimeCoordinationParameters Parameters(TimeSpan offset, TimeSpan debugOffset = {}, int32_t scale = 1) {
        return {offset, debugOffset, FixedPointNumber(scale), 5};
    }
    TimeSpan AheadOfClock() const { return time->CoordinatedNow() - world.clock.UtcNow(); }
};

TEST_F(StableTimeManagerTest, DebugOffsetAndScaleApplyOnlyInDebugEnvironments) {
    const TimeSpan hour = TimeSpan::FromHours(1);
    time->ApplyCoordinationParams(Parameters({}, hour, 3));
    world.clock.Advance(hour);
    EXPECT_EQ(AheadOfClock(), TimeSpan());

    env->Config.IsDebugEnv = true;
    time->ApplyCoordinationParams(Parameters({}, hour, 3));
    world.clock.Advance(hour);
    EXPECT_EQ(AheadOfClock(), TimeSpan::FromHours(3));

    // Each session applies the parameters again. Unchanged parameters mustn't change the time.
    time->ApplyCoordinationParams(Parameters({}, hour, 3));
    EXPECT_EQ(AheadOfClock(), TimeSpan::FromHours(3));
    time->SetStableNow(time->CoordinatedNow());
    EXPECT_THROW(time->SetStableNow(world.clock.UtcNow()), InvalidOperationException);
}

// The last command's time can be ahead of the clock if the device's or the server's clock was fast.
TEST_F(StableTimeManagerTest, TimeStandsStillUntilTheClockCatchesUp) {
    time->ApplyCoordinationParams(Parameters({}));
    for (const TimeSpan ahead : {TimeSpan::FromMinutes(10), TimeSpan::FromDays(365)}) {
        const DateTime last = world.clock.UtcNow() + ahead;
        time->SetStableNow(last);
        EXPECT_EQ(time->ApplyCoordinationParams(Parameters({})), last);
        EXPECT_EQ(AheadOfClock(), TimeSpan());
    }
}

TEST_F(StableTimeManagerTest, LogsClockOffsetsOutsideTheLimits) {
    const auto logger = New<Utils::BufferedChannelLogger>(LoggingLevel::Error);
    const auto before = std::exchange(QzLogger::DefaultLogger, logger);
    for (const int64_t seconds : {-30, 300}) time->ApplyCoordinationParams(Parameters(TimeSpan::FromSeconds(seconds)));
    EXPECT_EQ(logger->GetFullLogText(1000), "");
    for (const int64_t seconds : {-31, 301}) time->ApplyCoordinationParams(Parameters(TimeSpan::FromSeconds(seconds)));
    EXPECT_THAT(logger->GetFullLogText(1000), testing::HasSubstr("'time_coord.offset' of 3010000000 ticks is outside"));
    QzLogger::DefaultLogger = before;
}

TEST_F(StableTimeManagerTest, DebugCommandsScaleAndFastForwardTime) {
    time->ApplyCoordinationParams(Parameters({}));
    const Ref<MetaSimulation> sim = world.NewPlayer(1);
    world.player->SetSim(sim);
    const auto faster = New<DEBUG_SynchronizeTimeScaleCmd>();
    faster->Scale = FixedPointNumber(2);
    const auto sync = world.HandlerOf(*faster)->GenerateSyncCommands(*faster);
    ASSERT_EQ(sync.size(), 2u);
    world.Handle(sync[1]);
    world.clock.Advance(TimeSpan::FromHours(1));
    EXPECT_EQ(AheadOfClock(), TimeSpan::FromHours(1));

    Subscriber subscriber;
    TimeSpan skipped;
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [&](const FastForwardEvent& skip) { skipped = skip.TimeSpan; });
    world.Handle(New<DEBUG_FastForwardCmd>(TimeSpan::FromHours(8)));
    EXPECT_EQ(skipped, TimeSpan::FromHours(8));
    EXPECT_EQ(AheadOfClock(), TimeSpan::FromHours(1));
}

// The debug menu changes the clock with a sync command. The server applies the sync commands of a server-first command
// even if it refuses the command itself. Outside debug environments, the debug command therefore mustn't be
// server-first.
TEST(DebugTimeCommandsTest, TimeScaleIsServerFirstOnlyInDebugEnvironments) {
    MetaWorld world{CompiledGameContent().root};
    world.player->SetSim(world.NewPlayer(1));
    const auto faster = New<DEBUG_SynchronizeTimeScaleCmd>();
    for (const bool isForTesters : {false, true}) {
        GameEnvironment()->Config.IsDebugEnv = isForTesters;
        const auto details = world.HandlerOf(*faster)->GetProcessingDetails(*faster);
        EXPECT_EQ(details->Synchronization() == CommandSynchronization::RunBefore, isForTesters);
    }
    GameEnvironment()->Config.IsDebugEnv = false;
}

} // namespace Brackwen::Sim::MetaTest
