#include "runtime/Exception.h"
#include "runtime/tasks/RoutineHost.h"
#include "runtime/tasks/UnseenFailures.h"
#include "runtime/time/ManualClock.h"

#include <gmock/gmock.h>

namespace Qz {
namespace {

using testing::ElementsAre;

class RoutineTest : public testing::Test {
protected:
    std::vector<std::string> log;
    ManualClock clock;
    std::optional<RoutineHost> host{std::in_place, clock};

    // Plays one frame, and returns its log.
    std::string Frame(double seconds = 0) {
        log.clear();
        clock.Advance(TimeSpan::FromSeconds(seconds));
        host->StepFrame();
        log.push_back("|");
        host->StepFrameEnd();
        std::string all;
        for (const std::string& entry : log) all += entry;
        return all;
    }
    Routine LogEachFrame(std::string name, int frames) {
        const std::shared_ptr<void> atEnd(nullptr, [this, name](void*) { log.push_back(name + "!"); });
        for (int i = 1; i <= frames; ++i) {
            log.push_back(name + std::to_string(i));
            co_await NextFrame();
        }
    }
    Routine Fail() {
        co_await NextFrame();
        throw FormatException("No number.");
    }
};

TEST_F(RoutineTest, EachKindOfWaitResumesInTheExpectedFrame) {
    TaskCompletionSource<int> source;
    const auto waits = [&]() -> Routine {
        co_await LogEachFrame("b", 2);
        log.push_back("s");
        co_await TimeSpan::FromSeconds(1);
        log.push_back("e");
        co_await EndOfFrame();
        log.push_back("t");
        log.push_back(std::to_string(co_await source.GetTask()));
    };
    host->Start(LogEachFrame("a", 9));
    host->Start(waits());
    EXPECT_THAT(log, ElementsAre("a1", "b1"));
    EXPECT_EQ(Frame(), "a2b2|");
    EXPECT_EQ(Frame(), "a3b!s|"); // the caller continues in the frame in which the called routine ends
    EXPECT_EQ(Frame(0.5), "a4|");
    EXPECT_EQ(Frame(0.5), "a5e|t");
    EXPECT_EQ(Frame(), "a6|");
    source.SetResult(42);
    EXPECT_EQ(Frame(), "a742|");
}

TEST_F(RoutineTest, ARoutineMayStopItselfAndStartOrStopOthers) {
    RoutineId old;
    const auto replace = [&]() -> Routine {
        co_await NextFrame();
        host->Stop(old);
        host->Start(LogEachFrame("new", 2));
    };
    host->Start(replace());
    old = host->Start(LogEachFrame("old", 5));
    Task<> ended = host->WhenEnded(old);
    EXPECT_EQ(Frame(), "old!new1|");
    EXPECT_TRUE(ended.WasCancelled());
    EXPECT_EQ(Frame(), "new2|");

    RoutineId self;
    const auto stopItself = [&]() -> Routine {
        co_await NextFrame();
        host->Stop(self);
        log.push_back("last");
        co_await NextFrame();
        log.push_back("never");
    };
    self = host->Start(stopItself());
    EXPECT_EQ(Frame(), "new!last|");
    EXPECT_FALSE(host->IsRunning(self));
}

TEST_F(RoutineTest, RoutinesEndWithTheirOwnerAndWithTheHost) {
    struct Lamp : Object {};
    Ref<Lamp> lamp = New<Lamp>();
    Ref<Lamp> other = New<Lamp>();
    host->Start(LogEachFrame("a", 9), lamp);
    host->Start(LogEachFrame("b", 9), other);
    host->Start([](Routine inner) -> Routine { co_await std::move(inner); }(LogEachFrame("c", 9)));
    lamp = nullptr;
    EXPECT_EQ(Frame(), "a!b2c2|");
    host->StopAll(other);
    log.clear();
    host.reset();
    EXPECT_THAT(log, ElementsAre("c!"));
}

TEST_F(RoutineTest, AFailureIsThrownInTheWaitingRoutineOrReported) {
    SetUnseenFailureHandler([&](const std::exception_ptr& failure) { log.push_back(MessageOf(failure)); });
    const auto caller = [&]() -> Routine {
        try {
            co_await Fail();
        } catch (const FormatException&) {
            log.push_back("caught");
        }
    };
    host->Start(caller());
    Task<> ended = host->WhenEnded(host->Start(Fail()));
    host->Start(Fail());
    EXPECT_EQ(Frame(), "caughtNo number.|");
    EXPECT_THROW(ended.ThrowUnlessSucceeded(), FormatException);
    SetUnseenFailureHandler(nullptr);
}

} // namespace
} // namespace Qz
