#include "simulation/SimFixtures.h"

using namespace Qz;
using namespace Qz::DeferredSim;
using testing::ElementsAre;
using testing::IsEmpty;

static SimTime Frame(int64_t frame) { return SimTime::FromFrame(frame); }

template<class T> static void ExpectThrow(const std::function<void()>& call, std::string_view message) {
    try {
        call();
        ADD_FAILURE() << "the call must throw an exception with this message: " << message;
    } catch (const T& failure) {
        EXPECT_EQ(failure.Message(), message);
    }
}

TEST(Simulation, TimersFireInOrderOfDueTimeAndOwner) {
    Ref<FrameSim> sim = New<FrameSim>();
    Ref<Thing> a = sim->Add("a"), b = sim->Add("b");
    sim->ScheduleTimer(Frame(20), b);
    sim->ScheduleTimer(Frame(20), a);
    const SimTimerID second = sim->ScheduleTimer(Frame(20), a);
    EXPECT_EQ(second, (SimTimerID{65536, 1, Frame(20)}));
    sim->ScheduleTimer(Frame(10), b);
    const SimTimerID gone = sim->ScheduleTimer(Frame(15), b);
    EXPECT_TRUE(sim->RemoveTimer(gone));
    EXPECT_FALSE(sim->RemoveTimer(gone));
    sim->ScheduleTimer(Frame(31), b);
    TakeLog();

    EXPECT_TRUE(sim->UpdateTo(30));
    EXPECT_THAT(TakeLog(), ElementsAre("b0@10", "a0@20", "a1@20", "b0@20"));
    EXPECT_EQ(sim->Now(), Frame(30));
    EXPECT_EQ(sim->DetermineNextInterestingEvent(Frame(32)), Frame(31));
    EXPECT_EQ(sim->DetermineNextInterestingEvent(Frame(31)), std::nullopt);
}

TEST(Simulation, TimersMayScheduleAndRemoveOthers) {
    Ref<FrameSim> sim = New<FrameSim>();
    Ref<Thing> a = sim->Add("a"), b = sim->Add("b");
    const SimTimerID removed = sim->ScheduleTimer(Frame(10), b);
    sim->ScheduleTimer(Frame(10), a);
    a->onTimer = [&](const SimTimerID& due, const AdvanceTarget&) {
        EXPECT_FALSE(sim->RemoveTimer(due));
        sim->RemoveTimer(removed);
        if (due.DueTime == Frame(4)) // the timer scheduled in the past
            sim->ScheduleTimer(Frame(12), b);
        else if (due.TimerID == 0)
            EXPECT_EQ(sim->ScheduleTimer(Frame(10), a).TimerID, 1); // TimerID 0 still belongs to the running timer
        else
            sim->ScheduleTimer(Frame(4), a);
    };
    TakeLog();
    EXPECT_TRUE(sim->UpdateTo(20));
    EXPECT_THAT(TakeLog(), ElementsAre("a0@10", "a1@10", "a0@10", "b0@12"));

    a->onTimer = [&](const SimTimerID& due, const AdvanceTarget&) { sim->ScheduleTimer(due.DueTime, a); };
    sim->ScheduleTimer(Frame(25), a);
    EXPECT_TRUE(sim->UpdateTo(30)); // a timer that keeps rescheduling itself for the same time is stopped
    TakeLog();
}

TEST(Simulation, UpdateContinuesAfterTimersThatThrowOrAreOverdue) {
    Ref<FrameSim> sim = New<FrameSim>();
    Ref<Thing> a = sim->Add("a"), b = sim->Add("b");
    sim->ScheduleTimer(Frame(10), a);
    sim->ScheduleTimer(Frame(10), b);
    a->onTimer = [&](const SimTimerID&, const AdvanceTarget&) { throw InvalidOperationException("broken"); };
    TakeLog();
    EXPECT_TRUE(sim->UpdateTo(20));
    EXPECT_THAT(TakeLog(), ElementsAre("a0@10", "b0@10"));
    EXPECT_EQ(sim->DetermineNextInterestingEvent(Frame(100)), std::nullopt);

    sim->ScheduleTimer(Frame(3), b); // already overdue
    EXPECT_TRUE(sim->UpdateTo(30));
    EXPECT_THAT(TakeLog(), ElementsAre("b0@20"));
}

TEST(Simulation, UpdateStopsAtAStallingTimer) {
    Ref<FrameSim> sim = New<FrameSim>();
    Ref<Thing> a = sim->Add("a"), wall = sim->Add("wall");
    wall->stalls = true;
    sim->ScheduleTimer(Frame(10), a);
    sim->ScheduleTimer(Frame(20), wall);
    TakeLog();
    EXPECT_FALSE(sim->UpdateTo(30));
    EXPECT_EQ(sim->Now(), Frame(20));
    EXPECT_TRUE(sim->UpdateTo(30));
    EXPECT_THAT(TakeLog(), ElementsAre("a0@10", "wall0@20"));
}

TEST(Simulation, ReadingTheTargetTimePublishesSimRequiresSync) {
    Ref<FrameSim> sim = New<FrameSim>();
    Ref<Thing> a = sim->Add("a");
    Core::Subscriber subscriber;
    int32_t syncs = 0;
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [&](const SimRequiresSyncEvent&) { ++syncs; });
    sim->ScheduleTimer(Frame(10), a);
    sim->UpdateTo(20);
    EXPECT_EQ(syncs, 0);
    SimTime target;
    a->onTimer = [&](const SimTimerID&, const AdvanceTarget& advance) { target = advance.Time(); };
    sim->ScheduleTimer(Frame(30), a);
    sim->UpdateTo(40);
    EXPECT_EQ(syncs, 1);
    EXPECT_EQ(target, Frame(40));
}

TEST(Simulation, UpdateNeverGoesBackAndRejectsOtherClocks) {
    Ref<FrameSim> sim = New<FrameSim>();
    EXPECT_TRUE(sim->UpdateTo(5));
    EXPECT_TRUE(sim->UpdateTo(5));
    EXPECT_TRUE(sim->UpdateTo(3));
    EXPECT_EQ(sim->Now(), Frame(5));
    ExpectThrow<InvalidOperationException>(
        [&] { sim->Simulation::UpdateTo(SimTime::MaxValue); },
        "Expected targetTime SimTime.Kind to match to be simulation Now's kind. Expected 'Frame', but got 'Unknown'");
    EXPECT_FALSE(sim->IsProcessing());
    EXPECT_THROW(sim->Simulation::UpdateTo(SimTime(SimTimeKind::WallClock, 9)), InvalidOperationException);
}

TEST(Simulation, ProcessingEndsEvenIfWorkOrHandlersThrow) {
    Ref<FrameSim> sim = New<FrameSim>();
    const std::string name = sim->ToString();
    ExpectThrow<InvalidOperationException>([&] { sim->StopProcessing(true); },
                                           "Sim '" + name + "' was not processing.");
    sim->StartProcessing();
    ExpectThrow<InvalidOperationException>([&] { sim->UpdateTo(5); }, "Sim '" + name + "' is already processing");
    EXPECT_TRUE(sim->IsProcessing());
    sim->StopProcessing(false);

    Core::Subscriber subscriber;
    int32_t completed = 0;
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [&](const Simulation::ProcessingCompleteEvent&) {
        EXPECT_TRUE(sim->IsProcessing());
        if (++completed == 2) throw InvalidOperationException("handler");
    });
    ExpectThrow<Exception>([&] { sim->Process([] { throw Exception("work"); }); }, "work");
    ExpectThrow<InvalidOperationException>([&] { sim->Process([] {}); }, "handler");
    EXPECT_FALSE(sim->IsProcessing());
    EXPECT_EQ(completed, 2);
}

TEST(Simulation, StateHashCoversObjectIDsAndRandomState) {
    Ref<FrameSim> sim = New<FrameSim>();
    EXPECT_EQ(sim->GetStateHash(), -417722313);
    Ref<Thing> first = sim->Add("a");
    EXPECT_EQ(first->ID(), 65536);
    EXPECT_EQ(sim->GetStateHash(), 1730053702);
    Ref<Thing> second = sim->Add("b");
    EXPECT_EQ(second->ID(), 65537);

    // New objects reuse the most recently freed slot first, but get a new ID.
    sim->RemoveFromSim(first);
    sim->RemoveFromSim(second);
    EXPECT_EQ(sim->GetStateHash(), -417722313);
    sim->AddToSim(first);
    EXPECT_EQ(first->ID(), 131073);
    sim->AddToSim(second);
    EXPECT_EQ(second->ID(), 131072);

    std::string trace;
    sim->SetRandom(New<LCGRandomAdapter>(New<Core::LCGRandom>(0x500000003)));
    const int32_t hash = sim->GetStateHashDebug("", false, true, trace);
    EXPECT_EQ(hash, sim->GetStateHash());
    EXPECT_THAT(trace,
                testing::StartsWith("SimeInstanceCount: 2\n131072-131073-RandomHashCode: 6\nCachedInstanceHash: "));
    sim->Process([&] { sim->Random()->Long(); });
    EXPECT_NE(sim->GetStateHash(), hash);
}

TEST(Simulation, FindsObjectsByIDAndClass) {
    Ref<FrameSim> sim = New<FrameSim>();
    Ref<Thing> thing = sim->Add("a");
    const SimInstanceID id = thing->InstanceID();
    EXPECT_EQ(sim->GetSimInstance<Thing>(id), thing);
    EXPECT_EQ(sim->GetSimInstance<SimObject>(SimInstanceID(SimID("other"), id.RawEncodedID())), thing);
    EXPECT_FALSE(sim->GetSimInstance<Simulation>(id));
    EXPECT_FALSE(sim->GetSimInstance<Thing>(SimInstanceID(SimID("other"), 65537)));

    sim->things.clear();
    thing = {};
    EXPECT_FALSE(sim->GetSimInstance<Thing>(id));
    // A dead object leaves a null entry until the cleanup.
    EXPECT_THAT(sim->SimInstances(), ElementsAre(Ref<ISimInstance>()));
    sim->CleanUpDeadInstances();
    EXPECT_THAT(sim->SimInstances(), IsEmpty());
}
