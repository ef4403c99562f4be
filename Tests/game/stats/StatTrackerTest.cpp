#include "game/stats/ReportStatCmd.h"

#include "core/events/Subscriber.h"
#include "game/MetaWorld.h"

namespace Brackwen::Sim::MetaTest {

using enum eStatReport;
using enum eStatSource;

struct StatTrackerTest : testing::Test {
    MetaWorld world{Compile(R"j({
        "resources": {"stamina": {"soft_limit": 1, "hard_limit": 9}, "gold": {"soft_limit": 1, "hard_limit": 9}},
        "stats": {"games": {"friendly_name": "Games", "friendly_description": "Played", "icon": "g",
                            "default_value": 1, "trigger_value": 3, "limited_accrual_span": "7d"},
                  "wins": {"friendly_name": "Wins", "friendly_description": "Won", "icon": "w", "show_in_profile": true}},
        "stat_tracking_config": {"stats": {"games": "stats.games", "wins": "stats.wins"}}})j")};
    const Ref<MetaSimulation> sim = world.NewPlayer(1);
    std::string events;
    Subscriber subscriber;

    StatTrackerTest() {
        sim->StartSession({});
        subscriber.SubscribeGlobal(sim->EventDispatcher(), [this](const StatReportedEvent& reported) {
            events += reported.Data.Name + (reported.Triggered ? "! " : " ");
        });
    }
    int32_t Value(const char* name) const { return sim->Stats()->Stats().At(name).Value; }
};

TEST_F(StatTrackerTest, CountsOnlyStatsDefinedInContent) {
    sim->Stats()->ReportStat({"games", 1});
    EXPECT_EQ(Value("games"), 2);
    sim->Stats()->ReportStat({"games", 1});
    sim->Stats()->ReportStat({"games", 1});
    sim->Stats()->ReportStat({"games", 7, Set});
    EXPECT_EQ(Value("games"), 7);
    sim->Stats()->ReportStat({"games", INT32_MAX});
    EXPECT_EQ(Value("games"), INT32_MAX);
    sim->Stats()->ReportStat({"unknown", 1});
    sim->Stats()->ReportStat({"wins", 1, Add, Single}); // ignored, because the profile shows this stat
    EXPECT_EQ(Value("wins"), 0);
    EXPECT_EQ(events, "games games! games games ");
    EXPECT_EQ(sim->Stats()->GetStatValue(world.content->GetByID<ProtoStat>(ProtoIDGen::Of("stats.games"))), INT32_MAX);
}

TEST_F(StatTrackerTest, StopsTriggeringAfterTheAccrualSpan) {
    world.clock.Advance(TimeSpan::FromDays(8));
    sim->UpdateTo(world.clock.UtcNow());
    sim->Stats()->ReportStat({"games", 5});
    EXPECT_EQ(events, "games ");
}

} // namespace Brackwen::Sim::MetaTest
