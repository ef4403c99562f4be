#include "game/time/SchedulerGameSystem.h"

#include "game/MetaWorld.h"
#include "game/time/StableTimeManager.h"
#include "simulation/persistency/ArchiverRegistry.h"
#include "simulation/time/ScaledTimeProviderArchiver.h"
#include "simulation/time/SynchronizedGameConstruct.h"

namespace Brackwen::Sim::MetaTest {

// A persistent timer handler that records the minute of each call.
class Alarm : public Object, public IGameTimerCallbackHandler {
public:
    static void Describe(DescriptionOf<Alarm>& type) {
        using Self = Alarm;
        type.Implements<IGameTimerCallbackHandler>().Mark(Serialization::SerializedType());
        type.Constructor<>();
        QZ_EACH(QZ_SERIALIZED_FIELD, calls)
    }
    void OnDueTimer(SchedulerGameSystem& scheduler, const ScheduledID& id, DateTime start, DateTime target) override {
        const auto minute = [](DateTime time) { return time.Calendar().minute; };
        calls += Format("{0}.{1}({2}-{3}) ", minute(id.DueTime), id.DuplicateIndex, minute(start), minute(target));
        if (minute(id.DueTime) == 7) throw InvalidOperationException("broken");
    }
    std::string calls;
};

struct SchedulerTest : testing::Test {
    ManualClock clock{DateTime({2021, 3, 4}, DateTimeKind::Utc)};
    const Ref<ArchiverRegistry> archivers = New<ArchiverRegistry>();
    const Ref<LazyPersistencyStore> store = New<LazyPersistencyStore>(archivers);
    const Ref<SchedulerGameSystem> scheduler = New<SchedulerGameSystem>(store, New<CommandHandlerRegistry>());
    const Ref<OrderedCompositeSyncedGameSystem> systems = New<OrderedCompositeSyncedGameSystem>();
    const Ref<SynchronizedGameConstruct> construct =
        New<SynchronizedGameConstruct>(New<StableTimeManager>(New<GlobalContexts::Env>(), store, clock), systems);
    const PersistenceID alarmID{"alarm"};

    SchedulerTest() {
        archivers->Register<Alarm>(New<DefaultArchiver<Alarm>>());
        archivers->Register<ScaledTimeProvider>(New<ScaledTimeProviderArchiver>(clock));
        systems->AddSystem(scheduler);
        construct->RegisterArchivers(*archivers);
        construct->AddTimeAwareSystem(scheduler);
        construct->CreateNewGameState({});
        store->Save<Alarm>(alarmID, New<Alarm>());
    }
    DateTime At(int32_t minute) const { return DateTime({2021, 3, 4, 0, minute}, DateTimeKind::Utc); }
    ScheduledID Schedule(int32_t minute) const {
        return scheduler->ScheduleTimer(At(minute), TimerRef(alarmID, store->Load<Alarm>(alarmID)));
    }
    std::string Calls() const { return store->Load<Alarm>(alarmID)->calls; }
};

TEST_F(SchedulerTest, CallsTimersInOrderAfterTheStateIsLoaded) {
    Schedule(5);
    const ScheduledID second = Schedule(5);
    Schedule(5);
    Schedule(3);
    Schedule(9);
    EXPECT_EQ(second.DuplicateIndex, 1);
    EXPECT_TRUE(scheduler->Unschedule(second));
    EXPECT_FALSE(scheduler->Unschedule(second));
    EXPECT_EQ(Schedule(5).DuplicateIndex, 3);

    const std::string state = store->RetrievePersistencyData();
    store->EjectPersistencyRecord();
    store->SetPersistencyData(state, true);
    construct->UpdateStableTimeTo(At(8));
    EXPECT_EQ(Calls(), "3.0(0-8) 5.0(3-8) 5.2(3-8) 5.3(3-8) ");
    construct->UpdateStableTimeTo(At(9));
    EXPECT_EQ(Calls().substr(Calls().size() - 9), "9.0(8-9) ");
}

TEST_F(SchedulerTest, ContinuesWithTheNextTimerAfterAnException) {
    Schedule(7);
    Schedule(8);
    scheduler->ScheduleCommand(At(8), New<BuyTicketsCmd>(1)); // no handler is registered for this command
    EXPECT_THROW(construct->UpdateStableTimeTo(At(10)), InvalidOperationException);
    construct->UpdateStableTimeTo(At(10));
    EXPECT_EQ(Calls(), "7.0(0-10) 8.0(7-10) ");
}

} // namespace Brackwen::Sim::MetaTest
