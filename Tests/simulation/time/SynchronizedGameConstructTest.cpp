#include "simulation/time/SynchronizedGameConstruct.h"
#include "runtime/text/Format.h"

using namespace Qz;
using namespace Qz::DeferredSim;
using Core::Math::FixedPointNumber;
using testing::ElementsAre;

namespace {

const DateTime cStart({2021, 3, 4}, DateTimeKind::Utc);
DateTime At(int64_t ticks) { return cStart + TimeSpan{ticks}; }

class TimeManager : public Object, public IStableTimeManager {
public:
    DateTime CoordinatedNow() const override { return now; }
    DateTime StableNow() const override { return stable; }
    void SetStableNow(DateTime time) override { stable = time; }
    DateTime ApplyCoordinationParams(const TimeCoordinationParameters& parameters) override {
        return now + parameters.Offset;
    }
    void Capture() override { log += 'C'; }
    void CompareDataLastFrame() override { log += 'c'; }
    DateTime now = cStart, stable = cStart;
    std::string log;
};

struct Kinds {
    struct A {};
    struct B {};
    struct C {};
};

// Logs all calls. Requests an update at each of the times in `stops`, and then repeats the last time.
class System : public Object, public ISynchronizedGameSystem, public ITimeAwareSystem {
public:
    System(std::string name_, const Type& kind_, std::vector<std::string>& log_)
        : name(std::move(name_)), kind(kind_), log(log_) {}
    const Type& SystemType() const override { return kind; }
    std::string ToString() const override { return name; }
    void OnNewGameState(const NewGameOptions&) override { log.push_back(name + " new"); }
    VersioningResult Version() override {
        log.push_back(name + " version");
        return version;
    }
    void OnPreStartSessionTimeUpdate(DateTime time, const StartSessionOptions&) override { Note("before", time); }
    void OnSessionStarted(DateTime time, const StartSessionOptions&) override { Note("session", time); }
    void OnStableTimeChanged(DateTime from, DateTime to, DateTime target) override {
        log.push_back(
            Format("{0} {1}-{2}/{3}", name, (from - cStart).ticks, (to - cStart).ticks, (target - cStart).ticks));
    }
    DateTime DetermineNextUpdateTime(DateTime) override {
        const int64_t next = stops.front();
        if (stops.size() > 1) stops.erase(stops.begin());
        return At(next);
    }
    void Note(const char* what, DateTime time) {
        log.push_back(Format("{0} {1} {2}", name, what, (time - cStart).ticks));
    }

    std::string name;
    const Type& kind;
    std::vector<std::string>& log;
    VersioningResult version = VersioningResult::Completed;
    std::vector<int64_t> stops;
};

class SynchronizedGameConstructTest : public testing::Test {
protected:
    Ref<System> Add(const char* name, const Type& kind) {
        auto system = New<System>(name, kind, log);
        systems->AddSystem(system);
        return system;
    }
    std::vector<std::string> log;
    Ref<TimeManager> time = New<TimeManager>();
    Ref<OrderedCompositeSyncedGameSystem> systems = New<OrderedCompositeSyncedGameSystem>();
    Ref<SynchronizedGameConstruct> construct = New<SynchronizedGameConstruct>(time, systems);
};

} // namespace

TEST_F(SynchronizedGameConstructTest, UpdatesSystemsAtTheTimesThatTheyRequest) {
    Add("all", TypeOf<Kinds::A>());
    const auto first = New<System>("first", TypeOf<Kinds::A>(), log),
               second = New<System>("second", TypeOf<Kinds::B>(), log);
    first->stops = {10, 10, 30};
    second->stops = {4, 14, 14, 24};
    construct->AddTimeAwareSystem(first);
    construct->AddTimeAwareSystem(second);
    construct->UpdateStableTimeTo(At(20));
    EXPECT_THROW(construct->UpdateStableTimeTo(At(26)), InvalidOperationException); // `second` keeps requesting 24
    log.resize(4);
    EXPECT_THAT(log, ElementsAre("all 0-4/20", "all 4-10/20", "all 10-14/20", "all 14-20/20"));
}

TEST_F(SynchronizedGameConstructTest, StartsASessionAtTheCoordinatedTime) {
    Add("a", TypeOf<Kinds::A>());
    construct->StartSession({.QzID = 5, .Data = {{"time_coord", JsonObject{{"offset", 7}}}}});
    EXPECT_THAT(log, ElementsAre("a before 7", "a 0-7/7", "a session 7"));
    EXPECT_EQ(time->log, "cC");

    log.clear();
    construct->CreateNewGameState({.TimeParameters = {.Offset = TimeSpan{9}}});
    EXPECT_EQ(time->stable, At(9));
    EXPECT_THAT(log, ElementsAre("a new"));

    EXPECT_THROW(construct->UpdateStableTimeTo(At(8)), ArgumentException);
    construct->UpdateStableTimeTo(At(9));
    EXPECT_EQ(time->log, "cCccC");
}

TEST_F(SynchronizedGameConstructTest, SystemsCanBeOrderedPerNotification) {
    for (const char* name : {"a1", "b1", "a2", "c1"})
        Add(name, name[0] == 'a' ? TypeOf<Kinds::A>() : name[0] == 'b' ? TypeOf<Kinds::B>() : TypeOf<Kinds::C>());
    systems->SetOrder(SystemOrdering::NewGameState, {&TypeOf<Kinds::B>(), &TypeOf<System>(), &TypeOf<Kinds::A>()});
    construct->CreateNewGameState({});
    EXPECT_THAT(log, ElementsAre("b1 new", "a1 new", "a2 new", "c1 new"));
    log.clear();
    Add("reset", TypeOf<Kinds::C>())->version = VersioningResult::RequestCompleteReset;
    Add("last", TypeOf<Kinds::C>());
    EXPECT_EQ(construct->Version(), VersioningResult::RequestCompleteReset);
    EXPECT_THAT(log, ElementsAre("a1 version", "b1 version", "a2 version", "c1 version", "reset version"));
}

TEST(TimeCoordinationParameters, AreReadFromJsonWithDefaults) {
    const auto all = TimeCoordinationParameters::FromJson(
        JsonValue::Parse(R"({"offset": 50000000, "debug_offset": 1.5, "scale": "2"})").TryAs<JsonObject>(), 5);
    EXPECT_EQ(all.Offset, TimeSpan::FromSeconds(5));
    EXPECT_EQ(all.DebugOffset, TimeSpan::FromMilliseconds(1500));
    EXPECT_EQ(all.Scale, FixedPointNumber(2));
    const JsonObject empty, tiny{{"debug_offset", 0.0005}}, wrong{{"scale", "fast"}};
    for (const JsonObject* none : {static_cast<const JsonObject*>(nullptr), &empty}) {
        const auto defaults = TimeCoordinationParameters::FromJson(none, 5);
        EXPECT_TRUE(defaults.Offset == TimeSpan::Zero && defaults.Scale == FixedPointNumber::One && defaults.QzID == 5);
    }
    EXPECT_EQ(TimeCoordinationParameters::FromJson(&tiny, 5).DebugOffset, TimeSpan::FromMilliseconds(1));
    EXPECT_THROW(TimeCoordinationParameters::FromJson(&wrong, 5), InvalidOperationException);
}
