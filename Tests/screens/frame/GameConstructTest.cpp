#include "screens/frame/GameConstruct.h"

#include <gmock/gmock.h>

namespace Qz::DeferredClient {
namespace {

using testing::ElementsAre;

using Log = std::vector<std::string>;

class System final : public Object, public IClientSystem, public IPerFrameUpdate {
public:
    System(Log& log, std::string name) : _log(log), _name(std::move(name)) {}
    void RunOnceInitialization() override { sRunOnce.push_back(_name); }
    void Initialize() override { _log.push_back(_name + " starts"); }
    void Shutdown(bool willRestart) override { _log.push_back(_name + (willRestart ? " restarts" : " ends")); }
    int32_t Priority() const override { return 0; }
    void Update(float) override {}

    static inline Log sRunOnce;

private:
    Log& _log;
    std::string _name;
};

class LoggingUpdateRegistry final : public Object, public IFrameUpdateRegistry {
public:
    explicit LoggingUpdateRegistry(Log& log) : _log(log) {}
    void RegisterForUpdate(const Ref<IPerFrameUpdate>&) override { _log.push_back("update"); }
    void RegisterForLateUpdate(const Ref<IPerFrameLateUpdate>&) override { _log.push_back("late update"); }
    void RemoveFromUpdate(const Ref<IPerFrameUpdate>&) override {}
    void RemoveFromLateUpdate(const Ref<IPerFrameLateUpdate>&) override {}

private:
    Log& _log;
};

TEST(ClientSystemManagerTest, RestartsSkipRunOnceInitialization) {
    Log log;
    System::sRunOnce.clear();
    const auto start = [&](bool isRestart) {
        auto systems = New<ClientSystemManager>(New<LoggingUpdateRegistry>(log));
        systems->Register(New<System>(log, "a"));
        systems->Register(New<System>(log, "b"));
        systems->Initialize(isRestart);
        return systems;
    };
    start(false)->Shutdown(true);
    start(true)->Shutdown(false);
    EXPECT_THAT(log, ElementsAre("update", "a starts", "update", "b starts", "a restarts", "b restarts", //
                                 "update", "a starts", "update", "b starts", "a ends", "b ends"));
    EXPECT_THAT(System::sRunOnce, ElementsAre("a", "b"));
}

class Deltas final : public Object, public IFramePumpedWorkload {
public:
    WorkloadStatus Status() const override { return WorkloadStatus::ConsistentWork; }
    WorkloadStatus PerformFrameWork(TimeSpan deltaFrameTime) override {
        last = deltaFrameTime;
        return WorkloadStatus::ConsistentWork;
    }
    TimeSpan last;
};

TEST(GameConstructTest, WorkloadsGetTheScaledElapsedTime) {
    ManualClock clock;
    ScaledClock gameTime(clock);
    const auto deltas = New<Deltas>();
    const auto construct =
        New<GameConstruct>(deltas, New<CompositePresentation>(), clock, gameTime, TimeSpan::FromMilliseconds(300));
    constexpr float cEngineDelta = 0.0204f, cNoNumber = std::numeric_limits<float>::quiet_NaN();
    struct Case {
        int64_t passedTicks;
        float scale, engineDelta;
        int64_t ticks;
    };
    for (const auto& [passedTicks, scale, engineDelta, ticks] : {
             Case{0, 1, cEngineDelta, 200'000}, // the first frame uses the engine's delta
             Case{160'001, 1, cEngineDelta, 160'001},
             Case{160'001, 0.5f, cEngineDelta, 80'000},
             Case{50'000'000, 2, cEngineDelta, 6'000'000},
             Case{160'001, 0, cEngineDelta, 0},
             Case{160'001, -1, cEngineDelta, 200'000},
             Case{160'001, -1, cNoNumber, 0},
         }) {
        clock.Advance(TimeSpan{passedTicks});
        gameTime.TimeScale = scale;
        construct->Update(engineDelta);
        EXPECT_EQ(deltas->last.ticks, ticks) << passedTicks << " at " << scale;
    }
}

} // namespace
} // namespace Qz::DeferredClient
