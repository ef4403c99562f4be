#include "game/powerups/GlobalPowerups.h"

#include "core/events/Subscriber.h"
#include "game/MetaWorld.h"

namespace Brackwen::Sim::MetaTest {
namespace {

using testing::ElementsAre;

struct GlobalPowerupsTest : testing::Test {
    const Ref<ProtoDataRoot> root = CompileWithAllCommands(R"j({
        "resources": {"stamina": {"soft_limit": 1, "hard_limit": 1}, "gold": {"soft_limit": 1, "hard_limit": 1}},
        "global_powerups": {"auto_daub": {"name": "Auto", "incompatible_powerups": ["global_powerups.daub_hints"]},
                            "daub_hints": {"name": "Hints"}}})j");
    MetaWorld world{root};
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    const Ref<ProtoGlobalPowerup> autoDaub = Find("global_powerups.auto_daub"),
                                  hints = Find("global_powerups.daub_hints");

    GlobalPowerupsTest() { world.player->SetSim(sim); }
    Ref<ProtoGlobalPowerup> Find(const char* path) const {
        return root->GetByID<ProtoGlobalPowerup>(ProtoIDGen::FromPath(path));
    }
};

TEST_F(GlobalPowerupsTest, ActivationAddsTimeAndTurnsOffIncompatiblePowerups) {
    std::vector<std::string> events;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [&](const GlobalPowerupActivatedEvent& event) {
        events.push_back(std::string(event.Powerup->ProtoName()) + (event.IsExtension ? "+" : "!"));
    });
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [&](const GlobalPowerupDeactivatedEvent& event) {
        events.push_back(std::string(event.Powerup->ProtoName()) + (event.TimeExpired ? " expired" : " off"));
    });
    const auto activate = [&](const Ref<ProtoGlobalPowerup>& powerup, TimeSpan time) {
        const auto command = New<DEBUG_ActivateGlobalPowerupCmd>();
        command->Powerup = powerup;
        command->Time = time;
        world.Handle(command);
    };
    const auto wait = [&](int32_t minutes) {
        world.clock.Advance(TimeSpan::FromMinutes(minutes));
        sim->UpdateTo(sim->CommandTime());
    };
    activate(hints, TimeSpan::FromHours(9));
    activate(autoDaub, TimeSpan::FromHours(1));
    wait(30);
    activate(autoDaub, TimeSpan::FromHours(1));
    wait(89);
    EXPECT_TRUE(sim->GlobalPowerups()->IsPowerupActive(autoDaub));
    wait(1);
    EXPECT_FALSE(sim->GlobalPowerups()->IsPowerupActive(autoDaub));
    EXPECT_THAT(events, ElementsAre("daub_hints!", "daub_hints off", "auto_daub!", "auto_daub+", "auto_daub expired"));
}

TEST_F(GlobalPowerupsTest, AdminsCanShortenOrRemoveThem) {
    GlobalPowerupManager& powerups = *sim->GlobalPowerups();
    powerups.AddPowerupTime(hints, TimeSpan::FromHours(1));
    powerups.SubtractPowerupTimeAdmin(hints, TimeSpan::FromMinutes(-30));
    EXPECT_EQ(powerups.RemainingPowerupTime(hints), SimTimeSpan(TimeSpan::FromMinutes(30)));
    powerups.SubtractPowerupTimeAdmin(hints, TimeSpan::FromHours(-2));
    EXPECT_FALSE(powerups.IsPowerupActive(hints));
    EXPECT_FALSE(powerups.ExpiredRecently(hints, TimeSpan::FromDays(1))); // removed by an admin, not expired
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
