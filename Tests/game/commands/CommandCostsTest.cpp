// Tests the costs of commands. The content's entry for a command lists its costs, or refers to those of another entry.
#include "game/MetaWorld.h"
#include "game/zidor/minigames/SlotsCommands.h"

namespace Brackwen::Sim::MetaTest {
namespace {

// Compiles content with a slot machine whose spins bet 30 chips and win nothing. `costs` is the JSON text of their
// costs.
Ref<ProtoDataRoot> CompileSpinThatCosts(std::string_view costs) {
    std::string content = R"j({
        "resources": {"stamina": {"initial_stack_count": 500, "soft_limit": 400, "hard_limit": 1000},
                      "gold": {"soft_limit": 10, "hard_limit": 200}},
        "stats": {"slots": {"id": "slots", "friendly_name": "S", "friendly_description": "S", "icon": "s"}},
        "minigames": {"mine": {"stat_id": "stats.slots", "slots_game_data": "brisvanediamonds",
                               "cost_per_play": [{"spendable": "Sim.Resources.Chips", "amount": "BetAmount"}]}},
        "brisvanediamonds": {"base_bet_amount": 15, "payout_multipliers": [1, 2],
                             "spin_results_table": {"roll_strategy": "SelectAll",
                                                    "table_entries": [{"symbol_counts": [15]}]},
                             "payout_table": {"roll_strategy": "SelectAll"}},
        "meta_sim_commands": {"play_slots_minigame": {"costs": [COSTS]}}})j";
    return CompileWithAllCommands(content.replace(content.find("COSTS"), 5, costs));
}

// The content is stored and loaded before the test, because stored content contains only the name of the context's
// type. The second case refers to the minigame's own price. That price is compiled for a context with fewer fields.
TEST(CommandCosts, CanReferToOtherContent) {
    for (const char* costs :
         {R"({"spendable": "Sim.Resources.Chips", "amount": "BetAmount"})", R"({"ref": "Minigame.CostPerPlay"})"}) {
        const auto compiled = CompileSpinThatCosts(costs);
        ASSERT_TRUE(compiled) << costs;
        for (const auto loadType : {LoadType::Direct, LoadType::Deferred}) {
            const auto root =
                ProtoDataRoot::LoadFromBinary(compiled->SaveToBinary(), New<Express::ContextResolver>(), loadType);
            const MetaWorld world(root);
            const Ref<MetaSimulation> sim = world.NewPlayer(7);
            world.player->SetSim(sim);
            const auto mine = root->GetByID<ProtoMinigame>(ProtoIDGen::FromPath("minigames.mine"));
            world.Handle(New<StartSlotMachineCmd>(mine));
            const auto play = New<PlaySlotsMinigameCmd>(mine);
            EXPECT_EQ(world.HandlerOf(*play)->GetCosts(*play).at(0).Amount, 30) << costs;
            world.Handle(play);
            EXPECT_EQ(sim->Resources()->Chips()->Current(), 470) << costs;
        }
    }
}

TEST(CommandCosts, CantReferToCostsOfAnotherContext) {
    testing::internal::CaptureStdout();
    EXPECT_FALSE(CompileSpinThatCosts(R"(]}, "seen_lp_store": {"costs": [{"ref": "@p{minigames.mine}.CostPerPlay"})"));
    EXPECT_THAT(testing::internal::GetCapturedStdout(), testing::HasSubstr("can't be evaluated for"));
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
