#include "runtime/collections/Dictionary.h"
#include "simulation/Hierarchy.h"
#include "simulation/SimFixtures.h"
#include "simulation/SimInstanceRef.h"
#include "simulation/SimSubscriber.h"

using namespace Qz;
using namespace Qz::DeferredSim;
using testing::ElementsAre;
using testing::IsEmpty;

static std::vector<std::string> Names(const NodeList& nodes) {
    std::vector<std::string> names;
    for (const auto& node : nodes) names.push_back(TextOf(node));
    return names;
}

// Logs which objects join and leave the simulation.
struct Watcher {
    explicit Watcher(const Ref<Simulation>& sim) {
        subscriber.SubscribeGlobal(sim->EventDispatcher(), [](const SimInstanceAddedEvent& event) {
            sLog.push_back("added " + TextOf(event.SimInstance));
        });
        subscriber.SubscribeGlobal(sim->EventDispatcher(), [](const SimInstanceRemovedEvent& event) {
            sLog.push_back(Format("removed {0} {1}", event.SimInstance, event.OldInstanceID.RawEncodedID()));
        });
    }
    Core::Subscriber subscriber;
};

class SimObjectTree : public testing::Test {
protected:
    SimObjectTree() {
        a->AddChild(a1);
        root->AddChild(a);
        root->AddChild(b);
        TakeLog();
    }
    Ref<Thing> root = New<Thing>("root"), a = New<Thing>("a"), a1 = New<Thing>("a1"), b = New<Thing>("b");
};

TEST_F(SimObjectTree, ListsDescendantsDepthFirstAndFindsAncestors) {
    EXPECT_THAT(Names(GetSelfAndDescendents(root)), ElementsAre("root", "a", "a1", "b"));
    EXPECT_THAT(Names(GetDescendents(root)), ElementsAre("a", "a1", "b"));
    EXPECT_EQ(GetRoot(a1), root);
    EXPECT_EQ(GetRoot(root), root);
    EXPECT_EQ(GetAncestorOfType<Thing>(a1), a1);
    EXPECT_FALSE(GetAncestorOfType<Simulation>(a1));
    EXPECT_FALSE(GetRoot({}));
}

TEST_F(SimObjectTree, AddingAChildRemovesItFromItsOldParent) {
    root->AddChild(a);
    b->AddChild(a);
    EXPECT_THAT(Names(GetDescendents(root)), ElementsAre("b", "a", "a1"));
    a->SetParent(root);
    EXPECT_THAT(Names(root->Children()), ElementsAre("b", "a"));
    EXPECT_THAT(b->Children(), IsEmpty());
    SetParent(a, b);
    EXPECT_EQ(a->Parent(), b);
    EXPECT_EQ(Orphan(a), b);
    EXPECT_EQ(Orphan(a), nullptr);

    // Children are owned only by their parent, so RemoveChild may destroy the child that is passed to it.
    const WeakRef<Thing> weak = a1;
    a1 = {};
    EXPECT_TRUE(weak.IsAlive());
    a->RemoveChild(a->Children()[0]);
    EXPECT_FALSE(weak.IsAlive());
}

TEST_F(SimObjectTree, DescendantsJoinAndLeaveASimulationWithTheirAncestor) {
    Ref<FrameSim> sim = New<FrameSim>();
    const Watcher watcher(sim);
    sim->AddToSim(root);
    EXPECT_THAT(TakeLog(), ElementsAre("root+", "a+", "a1+", "b+", "added root", "added a", "added a1", "added b"));
    sim->AddToSim(root);
    EXPECT_THAT(TakeLog(), IsEmpty());

    auto late = New<Thing>("late");
    a->AddChild(late);
    a->AddChild(a1);
    EXPECT_THAT(TakeLog(), ElementsAre("late+", "added late"));

    RemoveFromSimAndHierarchy(a);
    EXPECT_THAT(TakeLog(),
                ElementsAre("a-", "a1-", "late-", "removed a 65537", "removed a1 65538", "removed late 65540"));
    EXPECT_FALSE(a->Sim());
    EXPECT_TRUE(a->InstanceID().IsNull());
    EXPECT_THAT(Names(root->Children()), ElementsAre("b"));

    b->RemoveFromSim();
    EXPECT_THAT(TakeLog(), ElementsAre("b-", "removed b 65539"));
    root->SetSim(sim); // root leaves the simulation and rejoins it with a new ID
    EXPECT_THAT(TakeLog(), ElementsAre("root-", "removed root 65536", "root+", "b+", "added root", "added b"));
    EXPECT_EQ(root->ID(), 131072);

    EXPECT_THROW(New<Thing>()->AddChild(b), InvalidOperationException); // the new parent has no simulation
    Ref<FrameSim> other = New<FrameSim>();
    other->Add("host")->AddChild(b);
    EXPECT_THAT(sim->SimInstances(), ElementsAre(Ref<ISimInstance>(root)));
}

TEST_F(SimObjectTree, SubscribersOfAnObjectGetOnlyItsEvents) {
    root->Publish(SimRequiresSyncEvent());
    Ref<FrameSim> sim = New<FrameSim>();
    sim->AddToSim(root);
    Core::Subscriber subscriber;
    subscriber.Subscribe(b,
                         [](const Ref<Thing>& sender, const SimRequiresSyncEvent&) { sLog.push_back(sender->name); });
    TakeLog();
    root->Publish(SimRequiresSyncEvent());
    b->Publish(SimRequiresSyncEvent());
    EXPECT_THAT(TakeLog(), ElementsAre("b"));
}

TEST_F(SimObjectTree, HandlersRunInTheOrderOfTheirOwnersIDs) {
    SimSubscriber ofA(*a), ofB(*b);
    Ref<FrameSim> sim = New<FrameSim>();
    Core::Subscriber screen;
    const auto listen = [&](Core::Subscriber& subscriber, const char* name) {
        subscriber.SubscribeGlobal(sim->EventDispatcher(),
                                   [name](const SimRequiresSyncEvent&) { sLog.push_back(name); });
    };
    EXPECT_THROW(listen(ofA, "a"), InvalidOperationException);
    sim->AddToSim(root);
    listen(screen, "screen");
    listen(ofB, "b");
    listen(ofA, "a");
    TakeLog();
    sim->Publish(SimRequiresSyncEvent());
    EXPECT_THAT(TakeLog(), ElementsAre("a", "b", "screen"));
}

class OtherThing : public SimObject {};

TEST(SimInstanceRef, InstanceIsNullUntilItIsResolved) {
    Ref<FrameSim> sim = New<FrameSim>();
    Ref<Thing> thing = sim->Add("thing");
    const SimInstanceID missing(sim->ID(), 99);

    SimInstanceRef<Thing> ref(thing->InstanceID());
    EXPECT_FALSE(ref.Instance());
    EXPECT_FALSE(ref.Cast<SimObject>().HasValue());
    EXPECT_EQ(ref, SimInstanceRef<Thing>(thing));
    ref.RequireResolve(*sim);
    EXPECT_EQ(ref.Instance(), thing);
    EXPECT_EQ(ref.Cast<SimObject>().InstanceID(), thing->InstanceID());
    EXPECT_FALSE(ref.Cast<OtherThing>().HasValue());

    SimInstanceRef<Thing> none;
    none.RequireResolve(*sim, ResolveParam::AllowNull);
    EXPECT_FALSE(none.Resolve(*sim));
    EXPECT_THROW(none.RequireResolve(*sim), InvalidOperationException);
    try {
        SimInstanceRef<Thing>(missing).RequireResolve(*sim);
        FAIL();
    } catch (const SimInstanceNotFoundException& failure) {
        EXPECT_EQ(failure.Message(), "Failed to resolve SimInstanceRef<Thing> for instance ID: " + missing.ToString());
    }

    Dictionary<std::string, SimInstanceRef<Thing>> refs{{"missing", missing}, {"there", thing->InstanceID()}};
    EXPECT_FALSE(Resolve(refs, *sim));
    EXPECT_EQ(refs.At("there").Instance(), thing);
}
