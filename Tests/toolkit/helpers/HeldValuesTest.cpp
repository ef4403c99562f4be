#include "core/helpers/Either.h"
#include "toolkit/helpers/DisposableInstance.h"
#include "toolkit/helpers/Lazy.h"

#include <gmock/gmock.h>

namespace Qz::Core {
namespace {

TEST(ValueLazy, CreatesItsValueOnceAndRetriesAfterFailures) {
    int32_t calls = 0;
    auto resource = std::make_shared<int32_t>(0);
    ValueLazy<std::string> lazy([&calls, resource] {
        if (++calls == 1) throw InvalidOperationException("not yet");
        return std::string("made");
    });
    EXPECT_THROW(lazy.GetValue(), InvalidOperationException);
    EXPECT_FALSE(lazy.IsValueCreated());
    ValueLazy<std::string> copy = lazy;
    EXPECT_EQ(lazy.GetValue() + lazy.GetValue(), "mademade");
    EXPECT_EQ(calls, 2);
    EXPECT_TRUE(lazy.IsValueCreated());
    EXPECT_FALSE(copy.IsValueCreated());
    copy = ValueLazy<std::string>("given");
    EXPECT_EQ(copy.GetValue(), "given");
    EXPECT_EQ(resource.use_count(), 1); // all functions that captured the resource have been destroyed
}

TEST(Lazily, GetOrCreateReplacesEmptyAndStaleValues) {
    std::optional<int32_t> slot;
    EXPECT_EQ(Lazily::GetOrCreate(slot, [] { return 1; }), 1);
    EXPECT_EQ(Lazily::GetOrCreate(slot, [] { return 2; }), 1);
    EXPECT_EQ(Lazily::GetOrCreate(
                  slot, [](const auto& held) { return held == 1; }, [] { return 3; }),
              3);
}

TEST(DisposableInstance, IsReturnedOnce) {
    std::vector<int32_t> returned;
    const auto giveBack = [&](int32_t instance) { returned.push_back(instance); };
    {
        DisposableInstance<int32_t> first(1, giveBack), second(2, giveBack), none(3, nullptr);
        EXPECT_EQ(first, 1);
        first.Dispose();
        EXPECT_EQ(first, 0);
        first.Dispose();
        DisposableInstance<int32_t> taken = std::move(second);
        none = std::move(taken);
        EXPECT_EQ(none.Instance(), 2);
        EXPECT_THAT(returned, testing::ElementsAre(1));
        DisposableInstance<int32_t> broken(4, [](int32_t) { throw InvalidOperationException("full"); });
    }
    EXPECT_THAT(returned, testing::ElementsAre(1, 2));
}

TEST(Either, MatchPassesTheStoredSide) {
    using Number = Either<int32_t, std::string>;
    const auto describe = [](const Number& either) {
        return either.Match([](int32_t n) { return "left " + std::to_string(n); },
                            [](const std::string& text) { return "right " + text; });
    };
    EXPECT_EQ(describe(5), "left 5");
    EXPECT_EQ(describe(std::string("a")), "right a");
    EXPECT_EQ(describe({}), "right ");

    Number number = 5;
    number.Match([](int32_t& n) { ++n; }, [](std::string&) {});
    EXPECT_EQ(number.LeftOrDefault(), 6);
    EXPECT_EQ(number.RightOrDefault(), "");

    const Type& type = TypeOf<Number>();
    EXPECT_EQ(type.FullName(), "Qz.Core.Either`2<System.Int32, System.String>");
    EXPECT_EQ(type.FindField("_left")->Read(Place::Of(number)), Value(6));
    Value right("b");
    EXPECT_EQ(describe(type.Constructors()[1].Invoke({&right, 1}).As<Number>()), "right b");
}

} // namespace
} // namespace Qz::Core
