#include "core/injection/Container.h"

#include "runtime/types/Describe.h"

namespace Qz::Core {
namespace {

class IBell {
public:
    virtual ~IBell() = default;
    virtual int32_t Ring() = 0;
};

class Bell : public Object, public IBell {
public:
    static void Describe(DescriptionOf<Bell>& type) {
        type.Base<Object>().Implements<IBell>();
        type.Constructor<>();
    }
    int32_t Ring() override { return ++rung; }
    int32_t rung = 0;
};

class Organ : public Object {};

class Tower : public Object {
public:
    static void Describe(DescriptionOf<Tower>& type) {
        type.Constructor<Ref<IBell>, int32_t, std::string>({"bell", "height", "name"}).Defaults({"Tower"});
        type.Injects(&Tower::_self, &Tower::_container).InjectsIfThere(&Tower::_missing);
    }
    Tower(Ref<IBell> bell, int32_t height, std::string name) : bell(std::move(bell)), height(height), name(name) {}
    Ref<IBell> bell;
    int32_t height;
    std::string name;
    WeakRef<Tower> _self;
    WeakRef<Container> _container;
    Ref<Organ> _missing;
};

TEST(ContainerTest, MakesSinglesOnceAndTransientsEachTime) {
    const Ref<Container> container = New<Container>();
    container->AddSingle<Bell, IBell>();
    EXPECT_EQ(container->Resolve<IBell>(), container->Resolve<Bell>());
    EXPECT_THROW(container->AddInstance<IBell>(New<Bell>()), InvalidOperationException);
    EXPECT_TRUE(container->Remove<IBell>());
    container->AddTransient<IBell>([](Container& c) { return c.Create<Bell>().As<IBell>(); });
    EXPECT_NE(container->Resolve<IBell>(), container->Resolve<IBell>());
}

TEST(ContainerTest, InjectsServicesIntoConstructorsAndFields) {
    const Ref<Container> container = New<Container>();
    const Ref<Bell> bell = New<Bell>();
    container->AddInstance<IBell>(bell);
    container->AddSingle<Tower>([](Container& c) { return New<Tower>(c.Resolve<IBell>(), 7, "Old"); });
    const Ref<Tower> old = container->Resolve<Tower>();
    EXPECT_EQ(old->_self.Lock(), old); // a service can be injected into itself
    EXPECT_EQ(old->_container.Lock(), container);

    const Ref<Tower> made = container->Create<Tower>(40);
    EXPECT_EQ(made->bell, bell);
    EXPECT_EQ(made->height, 40);
    EXPECT_EQ(made->name, "Tower");
    EXPECT_EQ(made->_self.Lock(), old);
    EXPECT_FALSE(made->_missing);
}

TEST(ContainerTest, ReportsMissingServicesAndCycles) {
    const Ref<Container> container = New<Container>();
    const auto message = [](const auto& act) -> std::string {
        try {
            act();
        } catch (const Exception& e) {
            return e.Message();
        }
        return "";
    };
    EXPECT_THAT(message([&] { container->Resolve<Bell>(); }), testing::MatchesRegex("The container has no .*Bell\\."));
    container->AddInstance<IBell>(New<Bell>());
    EXPECT_THAT(message([&] { container->Create<Tower>(); }), testing::HasSubstr("Int32"));
    EXPECT_THAT(message([&] { container->Create<Tower>(1, 2); }), testing::HasSubstr("No parameter"));
    container->AddSingle<Tower>([](Container& c) { return c.Resolve<Tower>(); });
    EXPECT_THAT(message([&] { container->Resolve<Tower>(); }), testing::HasSubstr("needs one already"));
}

} // namespace
} // namespace Qz::Core
