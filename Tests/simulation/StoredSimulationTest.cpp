// A simulation that is stored and loaded must behave exactly like one that stays in memory.
#include "serialization/SerializationUtil.h"
#include "simulation/SimFixtures.h"
#include "simulation/SynchronizationCache.h"

using namespace Qz;
using namespace Qz::DeferredSim;
using namespace Qz::Serialization;
using testing::ElementsAre;

namespace {

std::string Store(const Ref<FrameSim>& sim) { return SerializationUtil::SerializeToBase64(sim); }

Ref<FrameSim> Load(const std::string& stored, const TypeHooks& hooks = {}) {
    auto cache = TypeHandler::Cache::Global()->CreateCache();
    cache->GetHandler(TypeOf<FrameSim>()).hooks = hooks;
    cache->GetHandler(TypeOf<FrameSim>()).hooks.create = [](const Type&) -> Ref<Object> {
        auto stopwatch = New<AccumulatedElapsedTimeProvider>();
        stopwatch->AddSimTime(TimeSpan{77}); // as if other simulations had already used this stopwatch
        return New<FrameSim>(stopwatch);
    };
    return SerializationUtil::DeserializeFromBase64<Ref<FrameSim>>(stored, cache, true);
}

// Advances the simulation. Its timers draw random numbers, schedule further timers, and add and remove children.
void UpdateWithTimers(const Ref<FrameSim>& sim, int64_t until) {
    for (const Ref<Thing>& thing : sim->things)
        thing->onTimer = [&sim, self = thing.Get()](const SimTimerID&, const AdvanceTarget&) {
            self->drawn = sim->Random()->Range(1, 100);
            const int32_t wait = sim->Random()->Range(0, 3);
            sim->ScheduleTimer(sim->Now() + SimTimeSpan::FromFrames(wait + 1), RefTo(self));
            if (self->drawn > 70 && self->owned.size() < 3) {
                self->AddChild(self->owned.emplace_back(New<Thing>("child")));
            } else if (self->drawn < 20 && !self->owned.empty()) {
                self->owned[0]->RemoveFromSim();
                self->RemoveChild(self->owned[0]);
                self->owned.erase(self->owned.begin());
            }
        };
    sim->UpdateTo(until);
    for (const Ref<Thing>& thing : sim->things) thing->onTimer = {};
}

} // namespace

TEST(StoredSimulation, LoadedSimulationContinuesLikeOneInMemory) {
    Ref<FrameSim> inMemory = New<FrameSim>();
    inMemory->SetRandom(New<LCGRandomAdapter>(New<Core::LCGRandom>(12345)));
    for (const char* name : {"a", "b", "c"}) inMemory->ScheduleTimer(SimTime::FromFrame(3), inMemory->Add(name));
    std::string stored = Store(inMemory);
    for (int64_t until = 10; until <= 200; until += 10) {
        Ref<FrameSim> loaded = Load(stored);
        ASSERT_EQ(loaded->GetStateHash(), inMemory->GetStateHash()) << until;
        UpdateWithTimers(loaded, until);
        for (int64_t frame = until - 9; frame <= until; ++frame) UpdateWithTimers(inMemory, frame);
        ASSERT_EQ(loaded->GetStateHash(), inMemory->GetStateHash()) << until;
        stored = Store(loaded);
    }
    // The stopwatches may differ, so both simulations are reloaded with new ones before they are compared.
    EXPECT_EQ(Store(Load(Store(inMemory))), Store(Load(stored)));
    EXPECT_GT(inMemory->SimInstances().size(), 3);
    TakeLog();
}

TEST(StoredSimulation, DebugBuildsThrowIfAChildWasNotStored) {
    Ref<FrameSim> sim = New<FrameSim>();
    Ref<Thing> owner = sim->Add("owner");
    owner->AddChild(owner->owned.emplace_back(New<Thing>("stored")));
    Load(Store(sim))->UpdateTo(5);

    owner->AddChild(New<Thing>("forgotten"));
    sim->UpdateTo(5);
    Ref<FrameSim> loaded = Load(Store(sim));
#ifdef NDEBUG
    EXPECT_TRUE(loaded->UpdateTo(10));
#else
    EXPECT_THROW(loaded->UpdateTo(10), InvalidOperationException);
#endif
    TakeLog();
}

TEST(StoredSimulation, UpdateThrowsIfAHookReplacedPostDeserializeRoot) {
    const std::string stored = Store(New<FrameSim>());
    const auto hook = [](const Place&) {};
    EXPECT_TRUE(Load(stored, {.postDeserialize = hook})->UpdateTo(5));
    EXPECT_THROW(Load(stored, {.postDeserializeRoot = hook})->UpdateTo(5), InvalidOperationException);
}

TEST(StoredSimulation, SynchronizationCacheReportsChangesBetweenCommands) {
    Ref<FrameSim> sim = New<FrameSim>();
    int32_t reports = 0;
    const auto report = [&](std::string_view before, std::string_view now) { reports += before != now; };
    const auto provider = New<SimpleSimulationProvider<FrameSim>>();
    SynchronizationCacheOf<FrameSim> watching(provider, New<SimSynchronizationCache>(report));
    SynchronizationCacheOf<FrameSim> idle(provider, SynchronizationCache::Create(report));
    watching.CheckSimState();
    provider->SetSim(sim);
    for (auto* cache : {&watching, &idle}) {
        cache->CheckSimState();
        cache->CacheSimState();
        cache->CheckSimState();
    }
    EXPECT_EQ(reports, 0);
    sim->Add("late");
    watching.CheckSimState();
    idle.CheckSimState();
    EXPECT_EQ(reports, 1);
    TakeLog();
}

// Stored simulations contain these names, so the names must never change.
TEST(StoredSimulation, StoredNamesOfMembersAndTypesStayTheSame) {
    std::map<std::string, std::string> members;
    for (const MemberVersionInfo& member : TypeRegistry::CurrentVersion(TypeOf<Simulation>()).members)
        members[member.name] = member.version->fullName;
    const std::string instance = "Qz.Serialization.WeakSerializedRef`1<Qz.DeferredSim.ISimInstance>";
    EXPECT_THAT(
        members,
        ElementsAre(testing::Pair("_dueTimers",
                                  "System.Collections.Generic.List`1<Qz.DeferredSim.Simulation+ScheduledSimTimer>"),
                    testing::Pair("_random", "Qz.DeferredSim.IRandomNumberGenerator"),
                    testing::Pair("_simInstancesByID",
                                  "Qz.Core.Collections.IdMap`2<Qz.DeferredSim.SimInstanceID, " + instance + ">"),
                    testing::Pair("_simTimeData", "Qz.DeferredSim.ISimTimeData")));

    const Ref<FrameSim> sim = New<FrameSim>();
    sim->SetRandom(New<LCGRandomAdapter>(New<Core::LCGRandom>(1)));
    EXPECT_EQ(sim->Random().AsObject()->GetType().FullName(),
              "Qz.DeferredSim.GuardedRandom`1<Qz.DeferredSim.IRandomNumberGenerator>");
    EXPECT_EQ(sim->SimTimeData().AsObject()->GetType().FullName(),
              "Qz.DeferredSim.ElapsedTimeSimTimePolicy+ElapsedTimeData");
}
