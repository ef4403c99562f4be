#include "screens/frame/HostedSimProvider.h"
#include "screens/frame/ISimStateStore.h"
#include "screens/frame/SimBoundPresentation.h"
#include "screens/frame/UXFactoryRegistry.h"
#include "simulation/SimObject.h"
#include "simulation/time/ElapsedTimeSimTimePolicy.h"

#include <gmock/gmock.h>

namespace Qz::DeferredClient {
namespace {

using namespace DeferredSim;
using testing::ElementsAre;

using Log = std::vector<std::string>;

struct Rung {};

class HostedSim final : public Simulation {
public:
    explicit HostedSim(std::string id)
        : Simulation(SimID(std::move(id)), New<Core::DirectEventDispatcher>(), {},
                     New<ElapsedTimeSimTimePolicy>(New<AccumulatedElapsedTimeProvider>(), 1, 1000)) {}
};

class LoggingPresentation final : public Object, public IPresentation {
public:
    LoggingPresentation(Log& log, std::string name) : _log(log), _name(std::move(name)) {}
    void Initialize() override { _log.push_back(_name + " on"); }
    void Shutdown() override { _log.push_back(_name + " off"); }

private:
    Log& _log;
    std::string _name;
};

class Listener final : public Object, public Core::IEventHandler<Rung> {
public:
    void OnEvent(const Ref<Core::IEventPublisher>&, const Rung&) override { ++heard; }
    int heard = 0;
};

class HostingTest : public testing::Test {
protected:
    Log log;
    Ref<Core::DirectEventDispatcher> dispatcher = New<Core::DirectEventDispatcher>();
    Ref<SimulationHost> host = New<SimulationHost>(dispatcher);
    Ref<HostedSim> meta = New<HostedSim>("meta"), room = New<HostedSim>("room");
};

TEST_F(HostingTest, ProvidersReturnSimulationsOnlyWhileTheyAreHosted) {
    const auto listener = New<Listener>();
    const auto eventHandlers = New<Core::EventHandlerSubscriber>();
    eventHandlers->RegisterHandler<Rung>(listener);
    const auto metaProvider = New<HostedSimProvider<HostedSim>>(dispatcher, SimID("meta"), eventHandlers);
    const auto roomProvider = New<HostedSimProvider<HostedSim>>(dispatcher, SimID("room"));
    host->HostSimulation(meta);
    EXPECT_EQ(metaProvider->Sim(), meta);
    EXPECT_FALSE(roomProvider->Sim());
    meta->Publish(Rung{});
    EXPECT_THROW(host->HostSimulation(New<HostedSim>("meta")), ArgumentException);
    EXPECT_FALSE(host->RemoveHostedSimulation(room));
    host->HostSimulation(room);
    EXPECT_THAT(host->HostedSimulations(), ElementsAre(meta, room));

    EXPECT_TRUE(host->RemoveHostedSimulation(meta));
    EXPECT_FALSE(metaProvider->Sim());
    meta->Publish(Rung{});
    EXPECT_EQ(listener->heard, 1);
    Ref<Simulation> found = meta;
    EXPECT_FALSE(host->TryGetSim(SimID("meta"), found));
    EXPECT_FALSE(found);
    EXPECT_THROW(host->Get(SimID("meta")), KeyNotFoundException);
    EXPECT_EQ(host->Get(SimID("room")), room);
}

TEST_F(HostingTest, SimBoundPresentationRunsWhileItsSimulationIsHosted) {
    const auto all = New<CompositePresentation>();
    const auto always = New<LoggingPresentation>(log, "always");
    all->AddComponentPresentation(always);
    all->AddComponentPresentation(
        New<SimBoundPresentation>(dispatcher, SimID("room"), New<LoggingPresentation>(log, "room")));
    all->Initialize();
    host->HostSimulation(meta);
    EXPECT_THAT(std::exchange(log, {}), ElementsAre("always on"));
    host->HostSimulation(room);
    host->RemoveHostedSimulation(room);
    EXPECT_THAT(std::exchange(log, {}), ElementsAre("room on", "room off"));
    all->Shutdown();
    EXPECT_THAT(std::exchange(log, {}), ElementsAre("always off"));
    host->HostSimulation(room);
    EXPECT_TRUE(all->RemoveComponentPresentation(always));
    EXPECT_FALSE(all->RemoveComponentPresentation(always));
    all->Shutdown();
    EXPECT_THAT(log, ElementsAre("room on", "room off"));
}

TEST_F(HostingTest, LoadOnlyStoreIgnoresSavedStates) {
    int loads = 0;
    LoadOnlySimStateStore<int> store([&] { return ++loads; });
    store.Save(10);
    EXPECT_EQ(store.Load(), 1);
    EXPECT_EQ(store.Load(), 2);
}

class Ball final : public SimObject {};
class Bell final : public SimObject {};

class BallUX final : public Object, public IUXObject {
public:
    Ref<Object> SceneObject() const override { return {}; }
    void Shutdown() override {}
};

class BallFactory final : public Object, public IUXObjectFactory<Ball, BallUX> {
public:
    Ref<BallUX> Create(const Ref<Ball>&) override { return New<BallUX>(); }
};

TEST(UXFactoryRegistryTest, CreatesObjectsWithTheFactoryOfTheirClass) {
    const auto registry = New<UXFactoryRegistry>();
    registry->RegisterFactory<Ball, BallUX>(New<BallFactory>());
    EXPECT_TRUE(registry->TryCreateUX(New<Ball>()).As<BallUX>());
    EXPECT_FALSE(registry->TryCreateUX(New<Bell>()));
    EXPECT_FALSE(registry->TryCreateUX({}));
}

} // namespace
} // namespace Qz::DeferredClient
