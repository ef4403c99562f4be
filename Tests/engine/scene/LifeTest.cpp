#include "engine/TestWorld.h"
#include "engine/scene/Probe.h"
#include "runtime/tasks/UnseenFailures.h"

namespace Qz::Engine::Testing {
namespace {

class LifeTest : public testing::Test, protected TestWorld {
protected:
    LifeTest() { Probe::TakeLog(); }

    static Probe& ProbeOf(SceneObject& object) { return *object.Get<Probe>(); }
    std::string LogOfFrame() {
        Frame();
        return Probe::TakeLog();
    }
};

TEST_F(LifeTest, CopiesAreCompleteBeforeTheirHooksRun) {
    const Ref<SceneObject> model = MakeProbe("A"), b = MakeProbe("B", model.Get()), c = MakeProbe("C", model.Get());
    c->SetActive(false);
    ProbeOf(*model).Friend = b->Get<Probe>();
    ProbeOf(*model).Friends = {c.Get(), nullptr};
    ProbeOf(*model).State = 5;
    std::string injected;
    world.Inject = [&](Component& component) {
        EXPECT_EQ(component.Owner().GetWorld(), nullptr);
        injected += component.Owner().Name;
    };
    const Ref<SceneObject> a = model->Instantiate(&world.Root());
    EXPECT_EQ(Probe::TakeLog(), "A+ B+ Ae Be ");
    EXPECT_EQ(injected, "ABC");
    EXPECT_EQ(ProbeOf(*a).Friend.Get(), a->Find("B")->Get<Probe>());
    EXPECT_EQ(ProbeOf(*a).Friends[0].Get(), a->Find("C"));
    EXPECT_EQ(ProbeOf(*a).State, 0);
    EXPECT_EQ(LogOfFrame(), "As Bs Au Bu Al Bl ");
    EXPECT_EQ(LogOfFrame(), "Au Bu Al Bl ");
}

TEST_F(LifeTest, MovingBetweenActiveParentsRunsNoHooks) {
    const Ref<SceneObject> a = MakeProbe("A", &world.Root()), b = MakeProbe("B", a.Get());
    SceneObject& hidden = Add("Hidden");
    hidden.SetActive(false);
    Probe::TakeLog();
    b->SetParent(&world.Root(), 0);
    EXPECT_EQ(Probe::TakeLog(), "");
    EXPECT_EQ(b->Index(), 0u);
    b->SetParent(&hidden);
    EXPECT_EQ(Probe::TakeLog(), "Bd ");
    hidden.SetActive(true);
    EXPECT_EQ(Probe::TakeLog(), "Be ");
    EXPECT_THROW(hidden.SetParent(b.Get()), ArgumentException);
}

TEST_F(LifeTest, DestroyedObjectsStayUntilTheEndOfTheFrame) {
    const Ref<SceneObject> a = MakeProbe("A", &world.Root()), b = MakeProbe("B", &world.Root());
    const Ref<SceneObject> never = MakeProbe("N");
    never->SetActive(false);
    never->SetParent(b.Get());
    Frame();
    Probe::TakeLog();
    const Handle<SceneObject> seen = b.Get();
    const Handle<Probe> probe = b->Get<Probe>();
    ProbeOf(*a).On['u'] = [&] {
        world.Destroy(*b);
        Probe::sLog += seen ? "there " : "gone ";
    };
    ProbeOf(*b).On['-'] = [&] { world.Destroy(*a); }; // a is destroyed in the same frame as b
    EXPECT_EQ(LogOfFrame(), "Au there Bu Al Bl Bd B- Ad A- ");
    EXPECT_FALSE(seen || probe);
    EXPECT_TRUE(world.Root().Children().empty());
    EXPECT_EQ(LogOfFrame(), "");
}

TEST_F(LifeTest, DestroyNowRemovesObjectsImmediately) {
    const Ref<SceneObject> a = MakeProbe("A", &world.Root());
    const Handle<SceneObject> b = MakeProbe("B", a.Get()).Get();
    Frame();
    Probe::TakeLog();
    ProbeOf(*a).On['u'] = [&] {
        world.DestroyNow(*b);
        EXPECT_TRUE(!b && a->Children().empty());
    };
    EXPECT_EQ(LogOfFrame(), "Au Bd B- Al ");
}

TEST_F(LifeTest, SingleComponentsCanBeDisabledAndDestroyed) {
    const Ref<SceneObject> a = MakeProbe("A");
    ProbeOf(*a).SetEnabled(false);
    a->SetParent(&world.Root());
    EXPECT_EQ(LogOfFrame(), "A+ ");
    ProbeOf(*a).SetEnabled(true);
    EXPECT_EQ(LogOfFrame(), "Ae As Au Al ");
    ProbeOf(*a).On['d'] = [&] { ProbeOf(*a).SetEnabled(true); }; // must not prevent the component's destruction
    const Ref<Probe> kept = RefTo(&ProbeOf(*a));
    world.Destroy(*kept);
    EXPECT_EQ(LogOfFrame(), "Au Al Ad A- ");
    EXPECT_EQ(a->Get<Probe>(), nullptr);
    EXPECT_THROW(kept->Owner(), NullReferenceException); // a removed component has no owner
}

// Whatever a hook does, all objects must stay consistent, and no memory may be used after it has been freed.
TEST_F(LifeTest, HooksMayDestroyDisableAndMoveObjects) {
    SetUnseenFailureHandler([](const std::exception_ptr& seen) { ADD_FAILURE() << MessageOf(seen); });
    SceneObject& other = Add("Other");
    const std::function<void(SceneObject&)> actions[] = {
        [&](SceneObject& object) { world.Destroy(object); },
        [&](SceneObject& object) { world.Destroy(*object.Parent()); },
        [&](SceneObject& object) { world.Destroy(*object.Get<Probe>()); },
        [&](SceneObject& object) { world.DestroyNow(object); },
        [&](SceneObject& object) { world.DestroyNow(*object.Parent()); },
        [&](SceneObject& object) { world.DestroyNow(*object.Get<Probe>()); },
        [&](SceneObject& object) { object.SetParent(&other); },
        [&](SceneObject& object) { object.SetParent(nullptr); },
        [&](SceneObject& object) { object.SetActive(!object.IsActiveSelf()); },
        [&](SceneObject& object) { object.Get<Probe>()->SetEnabled(false); },
        [&](SceneObject& object) { MakeProbe("New", &object); },
    };
    for (const char hook : std::string("+esuld-"))
        for (const auto& action : actions)
            for (const char* victim : {"", "Child", "Sibling"}) {
                const Ref<SceneObject> top = RefTo(&Add("Top"));
                const Ref<SceneObject> model = MakeProbe("A");
                MakeProbe("Child", model.Get());
                const Ref<SceneObject> made = model->Instantiate(nullptr);
                MakeProbe("Sibling", top.Get());
                Probe& probe = ProbeOf(*made);
                probe.On[hook] = [&] {
                    const std::string name = victim;
                    SceneObject* object = name.empty()      ? made.Get()
                                          : name == "Child" ? made->Find(name)
                                                            : top->Find(name);
                    if (object && object->Parent() && object->Get<Probe>() && probe.State++ == 0) action(*object);
                };
                made->SetParent(top.Get(), 0);
                Play(0.03);
                made->SetActive(false);
                Frame();
                world.Destroy(*top);
                world.Destroy(*made);
                Frame();
                EXPECT_TRUE(made->IsDestroyed());
                EXPECT_EQ(top->Parent(), nullptr);
            }
    world.Destroy(other);
    Frame();
    EXPECT_TRUE(world.Root().Children().empty());
    SetUnseenFailureHandler(nullptr);
}

TEST_F(LifeTest, ExceptionsInHooksDontStopOtherHooks) {
    std::string failure;
    SetUnseenFailureHandler([&](const std::exception_ptr& seen) { failure = MessageOf(seen); });
    const Ref<SceneObject> a = MakeProbe("A"), b = MakeProbe("B", a.Get());
    ProbeOf(*a).On['+'] = ProbeOf(*a).On['u'] = [] { throw InvalidOperationException("broken"); };
    a->SetParent(&world.Root());
    EXPECT_EQ(LogOfFrame(), "A+ B+ Ae Be As Bs Au Bu Al Bl ");
    EXPECT_EQ(failure, "broken");
    SetUnseenFailureHandler(nullptr);
}

Routine CountFramesThenDestroy(Probe* probe, int until) {
    for (int i = 0; i < until; ++i) {
        probe->LogAndRun(static_cast<char>('0' + i));
        co_await NextFrame();
    }
    probe->GetWorld().Destroy(probe->Owner());
    co_await NextFrame();
    probe->LogAndRun('!'); // never reached, because the routine ends when its object is destroyed
}

TEST_F(LifeTest, RoutinesStartAndStopWithTheirComponent) {
    const Ref<SceneObject> a = MakeProbe("A", &world.Root());
    a->SetActive(false);
    Probe::TakeLog();
    Probe& probe = ProbeOf(*a);
    probe.StartRoutine(CountFramesThenDestroy(&probe, 9));
    const RoutineId unwanted = probe.StartRoutine(CountFramesThenDestroy(&probe, 5));
    EXPECT_EQ(LogOfFrame(), "");
    probe.StopRoutine(unwanted);
    a->SetActive(true);
    EXPECT_EQ(LogOfFrame(), "Ae As Au A0 Al ");
    EXPECT_EQ(LogOfFrame(), "Au A1 Al ");
    a->SetActive(false);
    a->SetActive(true);
    EXPECT_EQ(LogOfFrame(), "Ad Ae Au Al ");
    probe.StartRoutine(CountFramesThenDestroy(&probe, 1));
    EXPECT_EQ(LogOfFrame(), "A0 Au Al Ad A- ");
    EXPECT_EQ(LogOfFrame(), "");
}

class Walker : public Probe {
public:
    Routine Walk() {
        for (; steps < 3; ++steps) {
            co_await NextFrame();
            sLog += std::to_string(steps);
        }
    }

private:
    int32_t steps = 0;
};

// A routine without an owner outlives its object, because other parts of the scene may be waiting for it.
TEST_F(LifeTest, RoutinesWithoutAnOwnerKeepTheirComponentAlive) {
    Walker& walker = Add("A").Add<Walker>();
    world.Routines.Start(walker.Walk());
    world.Destroy(walker.Owner());
    Frame();
    Probe::TakeLog();
    Frame();
    EXPECT_EQ(LogOfFrame(), "12");
}

TEST_F(LifeTest, ARoutineThatNeverBeganEndsWithItsObject) {
    Ref<SceneObject> a = RefTo(&Add("A"));
    a->SetActive(false);
    Walker& walker = a->Add<Walker>();
    walker.StartRoutine(walker.Walk());
    const WeakRef<Object> seen = WeakTo<Object>(&walker);
    a->SetParent(nullptr);
    a = nullptr;
    Frame();
    EXPECT_FALSE(seen.IsAlive());
}

class Late : public Probe {
public:
    int32_t UpdateOrder() const override { return 1; }
};

TEST_F(LifeTest, FramesRunTheirStepsInOrder) {
    SceneObject& late = Add("Z");
    late.Add<Late>();
    const Ref<SceneObject> a = MakeProbe("A", &world.Root());
    Frame();
    Probe::TakeLog();
    const auto say = [](const char* what) { return [=] { Probe::sLog += std::string(what) + ' '; }; };
    world.Routines.Start([](auto told) -> Routine {
        co_await NextFrame();
        told("routine");
        co_await EndOfFrame();
        told("end");
    }([&](const char* what) { say(what)(); }));
    world.MainThread.Post(say("posted"));
    world.Animations.Start({.seconds = 1, .step = [&](float) { say("tween")(); }});
    ProbeOf(*a).On['l'] = [&] { world.Destroy(*a); };
    EXPECT_EQ(LogOfFrame(), "Au Zu routine posted tween Al Zl Ad A- end ");
}

} // namespace
} // namespace Qz::Engine::Testing
