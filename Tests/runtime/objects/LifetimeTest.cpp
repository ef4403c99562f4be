#include "runtime/objects/Ref.h"
#include "runtime/types/Delegate.h"

#include <thread>

using namespace Qz;

namespace {

struct IListener {
    virtual ~IListener() = default;
    virtual void Hear(int) = 0;
};

struct Bell : Object {
    std::vector<Delegate<void(int)>> handlers;
    void Ring(int times) {
        auto now = handlers;
        for (auto& handler : now) handler(times);
    }
};

struct Owner;
struct World : Object {
    Ref<Owner> owner;
    Ref<Bell> bell = New<Bell>();
};

// An object that registers event handlers and creates references to itself in its constructor.
struct Owner : Object, IListener {
    explicit Owner(Ref<World> w)
        : world(w), self(WeakTo(this)), asListener(RefTo(static_cast<IListener*>(this)).Get()) {
        w->bell->handlers.push_back(WeakDelegate(this, &Owner::Hear));
        w->bell->handlers.push_back(WeakDelegate(this, [](Owner& me, int n) { me.heard += n; }));
    }
    void Hear(int n) override {
        world.Lock()->owner = nullptr; // releases the world's Ref to this object during the call
        heard += n;
        text += std::to_string(n);
    }
    WeakRef<World> world;
    WeakRef<Owner> self;
    IListener* asListener;
    int heard = 0;
    std::string text;
};

struct FailingToConstruct : Object {
    explicit FailingToConstruct(WeakRef<FailingToConstruct>& out) {
        out = WeakTo(this);
        throw InvalidOperationException("refused");
    }
};

} // namespace

TEST(Lifetime, AHandlerMayDestroyItsOwnerDuringTheCall) {
    auto world = New<World>();
    world->owner = New<Owner>(world);
    WeakRef<Owner> owner = world->owner;
    EXPECT_EQ(owner, world->owner->self);
    DeathWatch watch;
    watch.SomethingDied();
    world->bell->Ring(2);
    EXPECT_FALSE(owner.IsAlive());
    EXPECT_TRUE(watch.SomethingDied());
    EXPECT_FALSE(watch.SomethingDied());
    world->bell->Ring(3); // has no effect, because the handlers' owner is destroyed
    EXPECT_FALSE(world->bell->handlers[0].IsAlive());
}

TEST(Lifetime, WeakRefsExpireIfTheConstructorThrows) {
    WeakRef<FailingToConstruct> seen;
    EXPECT_THROW(New<FailingToConstruct>(seen), InvalidOperationException);
    EXPECT_FALSE(seen.IsEmpty());
    EXPECT_FALSE(seen.Lock());
}

TEST(Lifetime, LockingAWeakRefIsSafeDuringTheLastRelease) {
    for (int round = 0; round < 2000; ++round) {
        auto object = New<Bell>();
        WeakRef<Bell> weak = object;
        std::thread other([&weak] {
            if (Ref<Bell> alive = weak.Lock()) alive->handlers.emplace_back([](int) {});
        });
        object = nullptr;
        other.join();
        EXPECT_FALSE(weak.IsAlive());
    }
}

TEST(Lifetime, DestroyingALongChainNeedsLittleStack) {
    struct Link : Object {
        Ref<Link> next;
    };
    Ref<Link> first;
    WeakRef<Link> last;
    for (int i = 0; i < 200000; ++i) {
        auto link = New<Link>();
        if (!first) last = link;
        link->next = std::move(first);
        first = std::move(link);
    }
    first = nullptr;
    EXPECT_FALSE(last.IsAlive());
}

TEST(Lifetime, RefsToAnObjectAndItsInterfacesAreEqual) {
    auto world = New<World>();
    auto owner = New<Owner>(world);
    Ref<IListener> listener = owner;
    EXPECT_EQ(listener, owner);
    EXPECT_EQ(std::hash<Ref<IListener>>()(listener), std::hash<Ref<Owner>>()(owner));
    EXPECT_EQ(RefTo(listener.Get()).As<Owner>(), owner);
    EXPECT_EQ(owner->asListener, listener.Get());
    EXPECT_FALSE(listener.As<Bell>());
    EXPECT_THROW(listener.Cast<Bell>(), InvalidCastException);
    EXPECT_THROW(Ref<Bell>()->Ring(1), NullReferenceException);
}

TEST(Delegates, AreEqualIfFunctionAndTargetAreTheSame) {
    auto world = New<World>();
    auto a = New<Owner>(world), b = New<Owner>(world);
    int captured = 1;
    auto closure = [captured](int) { (void)captured; };
    Delegate<void(int)> one = closure, copy = one, other = closure;
    EXPECT_EQ(WeakDelegate(a, &Owner::Hear), StrongDelegate(a, &Owner::Hear));
    EXPECT_EQ(HashOf(WeakDelegate(a, &Owner::Hear)), HashOf(WeakDelegate(a, &Owner::Hear)));
    EXPECT_NE(WeakDelegate(a, &Owner::Hear), WeakDelegate(b, &Owner::Hear));
    EXPECT_EQ(one, copy);
    EXPECT_NE(one, other);
    EXPECT_THROW(Delegate<void()>()(), NullReferenceException);
    EXPECT_EQ(TypeOf<Delegate<bool(int)>>().FullName(), "System.Func`2<System.Int32, System.Boolean>");
}
