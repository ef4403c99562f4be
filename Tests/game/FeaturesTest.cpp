// Powerups, loyalty and minigames of the meta game, from their content to their commands.
#include "core/config/Json.h"
#include "core/events/Subscriber.h"
#include "game/MetaWorld.h"
#include "game/loyalty/Loyalty.h"
#include "game/messages/MessageOfTheDay.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/quests/Stickers.h"
#include "game/shared/SessionData.h"
#include "game/stats/StatTracker.h"
#include "game/store/EconModifiers.h"
#include "game/zidor/minigames/SlotsCommands.h"
#include "game/zidor/minigames/SlotsManager.h"
#include "simulation/commands/FailureHandlers.h"

namespace Brackwen::Sim::MetaTest {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

constexpr std::string_view cContent = R"j({
    "resources": {"stamina": {"initial_stack_count": 500, "soft_limit": 400, "hard_limit": 1000},
                  "gold": {"initial_stack_count": 5, "soft_limit": 10, "hard_limit": 200},
                  "lp": {"initial_stack_count": 500, "soft_limit": 9000, "hard_limit": 9000, "friendly_name": "Points"}},
    "misc": {"lp_reward_total_intervals": 3, "lp_reward_interval_amount": "20"},
    "global_powerups": {"auto_daub": {"name": "Auto", "incompatible_powerups": ["global_powerups.daub_hints"]},
                        "daub_hints": {"name": "Hints"}},
    "stats": {"slots": {"id": "slots", "friendly_name": "S", "friendly_description": "S", "icon": "s"}},
    "stat_tracking_config": {"stats": {"slots": "stats.slots"}},
    "minigames": {"mine": {"stat_id": "stats.slots", "slots_game_data": "brisvanediamonds",
                           "cost_per_play": [{"spendable": "Sim.Resources.Chips", "amount": "BetAmount"}]}},
    "brisvanediamonds": {"base_bet_amount": 15, "payout_multipliers": [1, 2],
                         "spin_results_table": {"roll_strategy": "SelectAll", "table_entries": [{"symbol_counts": [15]}]},
                         "payout_table": {"roll_strategy": "SelectAll"}},
    "econ_modifiers": {"late": {"requirement": {"exp": "Sim.Player.Level >= 10"},
                                "resource_multiplier": {"resources.stamina": {"hourly_bonus": "1.5"}}}},
    "stickers": {"tower": {"quality": "quality.rare", "resource": "resources.gold", "resource_limit_add": [2, 4, 6]}},
    "quality": {"rare": {"friendly_name": "^Rare^", "friendly_description": "^Rare^"}},
    "motd_messages": {"sale": {"start_date": "2021-03-04", "end_date": "2021-03-11", "carousel_prefab": "X",
                               "text_fields": {"title": "Sale!"}}},
    "room_mini_card": {"plain": {"zidor_image": "z"}},
    "prize_boxes": {"gold": {"friendly_name": "Gold", "description": "Box", "potential_rolls": 3, "chance_per_roll": 25,
                             "loot": {"roll_strategy": "SelectAll", "table_entries": [
                                 {"loot_type": "resource", "resource": "resources.gold", "min_amount": 1,
                                  "max_amount": "Sim.Player.Level"}]}}},
    "meta_sim_commands": {"play_slots_minigame": {"costs": [COSTS]}}
})j";

Ref<ProtoDataRoot> CompileAll(std::string_view costs) {
    Compile("{}"); // registers the commands
    std::string text(cContent);
    text.replace(text.find("COSTS"), 5, costs);
    JsonValue content = JsonValue::Parse(text);
    for (const auto& [path, handler] : SimCommandHandlers::All()) {
        const KeyPath key = KeyPath::FromDotted(path);
        if (Json::GetValue<JsonValue>(content, key).IsNull()) Json::SetValue(content, key, JsonObject());
    }
    return Compile(content.ToJson());
}

struct MetaFeaturesTest : testing::Test {
    const Ref<ProtoDataRoot> root = CompileAll(R"({"spendable": "Sim.Resources.Chips", "amount": "BetAmount"})");
    MetaWorld world{root};
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    std::vector<std::string> events;
    Subscriber subscriber;

    MetaFeaturesTest() { world.player->SetSim(sim); }
    template<class T> Ref<T> Find(const char* path) const { return root->GetByID<T>(ProtoIDGen::FromPath(path)); }
    void Wait(TimeSpan time) {
        world.clock.Advance(time);
        sim->UpdateTo(sim->CommandTime());
    }
};

TEST_F(MetaFeaturesTest, GlobalPowerupsAddUpEndAndPushOthersOut) {
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [this](const GlobalPowerupActivatedEvent& event) {
        events.push_back(std::string(event.Powerup->ProtoName()) + (event.IsExtension ? "+" : "!"));
    });
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [this](const GlobalPowerupDeactivatedEvent& event) {
        events.push_back(std::string(event.Powerup->ProtoName()) + (event.TimeExpired ? " expired" : " off"));
    });
    const auto activate = [&](const char* name, TimeSpan time) {
        auto command = New<DEBUG_ActivateGlobalPowerupCmd>();
        command->Powerup = Find<ProtoGlobalPowerup>(name);
        command->Time = time;
        world.Handle(command);
    };
    activate("global_powerups.daub_hints", TimeSpan::FromHours(9));
    activate("global_powerups.auto_daub", TimeSpan::FromHours(1));
    Wait(TimeSpan::FromMinutes(30));
    activate("global_powerups.auto_daub", TimeSpan::FromHours(1));
    const auto autoDaub = Find<ProtoGlobalPowerup>("global_powerups.auto_daub");
    Wait(TimeSpan::FromMinutes(89));
    EXPECT_TRUE(sim->GlobalPowerups()->IsPowerupActive(autoDaub));
    Wait(TimeSpan::FromMinutes(1));
    EXPECT_FALSE(sim->GlobalPowerups()->IsPowerupActive(autoDaub));
    EXPECT_THAT(events, ElementsAre("daub_hints!", "daub_hints off", "auto_daub!", "auto_daub+", "auto_daub expired"));
}

TEST_F(MetaFeaturesTest, TheAdministrationShortensGlobalPowerups) {
    GlobalPowerupManager& powerups = *sim->GlobalPowerups();
    const auto hints = Find<ProtoGlobalPowerup>("global_powerups.daub_hints");
    powerups.AddPowerupTime(hints, TimeSpan::FromHours(1));
    powerups.SubtractPowerupTimeAdmin(hints, TimeSpan::FromMinutes(-30));
    EXPECT_EQ(powerups.RemainingPowerupTime(hints), SimTimeSpan(TimeSpan::FromMinutes(30)));
    powerups.SubtractPowerupTimeAdmin(hints, TimeSpan::FromHours(-2));
    EXPECT_FALSE(powerups.IsPowerupActive(hints));
    EXPECT_FALSE(powerups.ExpiredRecently(hints, TimeSpan::FromDays(1))); // somebody ended it
}

TEST_F(MetaFeaturesTest, TheFirstGrantOfLoyaltyPointsReportsTheWholeBalance) {
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [this](const UpdateCorvathPlayerLoyaltyEvent& event) {
        events.push_back(std::to_string(event.Amount) + "," + std::to_string(event.Reason));
    });
    world.Handle(New<GrantScheduledLPCmd>(true));
    world.Handle(New<GrantScheduledLPCmd>(false));
    EXPECT_EQ(sim->Loyalty()->NextLPGain(), 20);
    world.Handle(New<GrantScheduledLPCmd>(false));
    EXPECT_THAT(events, ElementsAre("540,1", "20,2"));
    EXPECT_EQ(sim->Loyalty()->NextLPGain(), 0);
    sim->Publish(NewDayEvent());
    EXPECT_EQ(sim->Loyalty()->NextLPGain(), 20);
}

TEST_F(MetaFeaturesTest, ManagersListenAgainAfterALoad) {
    sim->TotalLPIntervalsGranted = 3;
    world.store->Save<MetaSimulation>(MetaSimulation::PID(), sim);
    const std::string state = world.store->RetrievePersistencyData();
    world.store->EjectPersistencyRecord();
    world.store->SetPersistencyData(state, true);
    const auto loaded = world.store->Load<MetaSimulation>(MetaSimulation::PID());
    EXPECT_EQ(loaded->Loyalty()->NextLPGain(), 0);
    loaded->Process([&] { loaded->Publish(NewDayEvent()); });
    EXPECT_EQ(loaded->Loyalty()->NextLPGain(), 20);
}

TEST_F(MetaFeaturesTest, TheServerAppliesFirstWhatNeedsItsDocuments) {
    const auto handler = world.HandlerOf(*New<FetchCorvathPlayerStateCmd>());
    EXPECT_EQ(handler->GetProcessingDetails(*New<FetchCorvathPlayerStateCmd>())->Synchronization(),
              CommandSynchronization::RunBefore);
    world.views->RegisterView<CorvathPlayerLoyaltyExternalView>(MetaSharedKeys::CorvathPlayerLoyalty);
    world.views->RegisterView<CorvathVIPCheckForEndOfStatusView>(MetaSharedKeys::CorvathVIPCheckEndOfStatus);
    SharedKeyRegistry keys;
    MetaSharedKeys::RegisterKeys(keys);
    SessionData::UpdateDocuments(*world.store, keys, JsonValue::Parse(R"({"corvath_player_loyalty": 77.0,
                             "corvath_vip_check_end_of_status": {"EventType": "", "CurrentStatus": {"Tier": 4}}})"));
    sim->Loyalty()->ConvertAnonymousAccount();
    world.Handle(New<FetchCorvathPlayerStateCmd>());
    EXPECT_EQ(sim->Loyalty()->VIPLevel(), 4);
    EXPECT_EQ(sim->Resources()->LP()->Current(), 77);
    SessionData::UpdateDocuments(*world.store, keys, JsonValue::Parse(R"({"corvath_player_loyalty": null})"));
    world.Handle(New<FetchCorvathPlayerStateCmd>());
    EXPECT_EQ(sim->Resources()->LP()->Current(), 77) << "nobody can tell how many he has";
}

TEST_F(MetaFeaturesTest, AMinigameCostsItsBet) {
    const auto mine = Find<ProtoMinigame>("minigames.mine");
    world.Handle(New<StartSlotMachineCmd>(mine));
    const auto play = New<PlaySlotsMinigameCmd>(mine);
    EXPECT_EQ(world.HandlerOf(*play)->GetCosts(*play).at(0).Amount, 30);
    world.Handle(play);
    EXPECT_EQ(sim->Resources()->Chips()->Current(), 470);
    EXPECT_EQ(sim->Stats()->GetStatValue(Find<ProtoStat>("stats.slots")), 1);
}

TEST_F(MetaFeaturesTest, ContentIsRead) {
    EXPECT_EQ(Find<ProtoSticker>("stickers.tower")->GetResourceLimitAdd(5), 6);
    EXPECT_EQ(Find<ProtoMOTDMessage>("motd_messages.sale")->MiniMOTDViewTemplate, "X");
    const auto late = Find<ProtoEconModifiers>("econ_modifiers.late");
    EXPECT_EQ(late->GetMultiplier("resources.stamina", "hourly_bonus"), FixedPointNumber(3) / 2);
    EXPECT_EQ(late->GetMultiplier("resources.stamina", "offers"), FixedPointNumber::One);
    EXPECT_FALSE(late->EconRequirement->CheckRequirements(New<MetaSimContext>(sim)));
}

// The price that the minigame itself names, for a context with less to see than the command's. Read from the file,
// where nothing is known of the command but the name of its context.
TEST(MetaFeaturesContent, ACommandCanCostWhatOtherContentSays) {
    const auto compiled = CompileAll(R"({"ref": "Minigame.CostPerPlay"})");
    ASSERT_TRUE(compiled);
    for (const auto loadType : {LoadType::Direct, LoadType::Deferred}) {
        const auto root =
            ProtoDataRoot::LoadFromBinary(compiled->SaveToBinary(), New<Express::ContextResolver>(), loadType);
        MetaWorld world(root);
        const Ref<MetaSimulation> sim = world.NewPlayer(7);
        world.player->SetSim(sim);
        const auto mine = root->GetByID<ProtoMinigame>(ProtoIDGen::FromPath("minigames.mine"));
        world.Handle(New<StartSlotMachineCmd>(mine));
        world.Handle(New<PlaySlotsMinigameCmd>(mine));
        EXPECT_EQ(sim->Resources()->Chips()->Current(), 470);
    }
}

TEST(MetaFeaturesContent, CostsOfAnotherContextAreAnError) {
    testing::internal::CaptureStdout();
    EXPECT_FALSE(CompileAll(R"(]}, "seen_lp_store": {"costs": [{"ref": "@p{minigames.mine}.CostPerPlay"})"));
    EXPECT_THAT(testing::internal::GetCapturedStdout(), HasSubstr("can't be evaluated for"));
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
