#include "game/settings/ProtoMiscellaneous.h"

#include "game/MetaWorld.h"

namespace Brackwen::Sim::MetaTest {

TEST(ProtoMiscellaneous, HasDefaultsForMissingSettings) {
    const Ref<ProtoDataRoot> plain = Compile(R"({"misc": {}})");
    const auto misc = plain->GetByID<ProtoMiscellaneous>(IDs::Misc);
    EXPECT_EQ(misc->BotProfileConfig->BotPicIndexMax, 541);
    EXPECT_TRUE(misc->ConnectivityConfig);
    EXPECT_FALSE(misc->FreePortaConfig);
    EXPECT_EQ(misc->DefaultDrevaskStripScene(), "DrevaskStrip");
    EXPECT_FALSE(ProtoMiscellaneous::IsMet(misc->ShowChatButton, nullptr));
    EXPECT_FALSE(Compile(R"({"misc": {"lp_reward_total_intervals": 3}})"))
        << "the points per interval must be specified, too";
}

TEST(ProtoMiscellaneous, IsStoredWithTheContent) {
    const Ref<ProtoDataRoot> compiled = Compile(R"({
        "resources": {"token": {"soft_limit": 9, "hard_limit": 9}},
        "misc": {"auto_daub_delay": "1s500ms", "show_chat_button": "Sim.Player.QzID == 7",
                 "qzid_whitelist": [5000000000], "free_portal": {"resource": "resources.token", "amount": 2},
                 "bot_profile_configuration": {"bot_pic_max": 9},
                 "powerup_score_ratings": [{"score": 50}, {"score": 10, "rating_level": "strong"}, {"score": 30}]}})");
    ASSERT_TRUE(compiled);
    const auto root = ProtoDataRoot::LoadFromBinary(compiled->SaveToBinary(), nullptr);
    const auto misc = root->GetByID<ProtoMiscellaneous>(IDs::Misc);
    EXPECT_EQ(misc->AutoDaubDelay, TimeSpan::FromMilliseconds(1500));
    EXPECT_EQ(misc->QzIDWhiteList, std::vector<int64_t>{5000000000});
    EXPECT_EQ(misc->FreePortaConfig->FreePortalToken->ProtoName(), "token");
    EXPECT_EQ(misc->BotProfileConfig->BotPicIndexMax, 9);
    EXPECT_EQ(misc->PowerupScoreRatings[0]->RatingLevel, Proto::eScoreRatingLevel::Strong);
    EXPECT_EQ(misc->PowerupScoreRatings[2]->Score, 50);
    const MetaWorld world;
    EXPECT_TRUE(ProtoMiscellaneous::IsMet(misc->ShowChatButton, world.NewPlayer(7)));
    EXPECT_FALSE(ProtoMiscellaneous::IsMet(misc->ShowChatButton, world.NewPlayer(8)));
}

TEST(ReservedSettings, AreStoredWithTheContent) {
    const Ref<ProtoDataRoot> compiled = Compile(R"({
        "resources": {"token": {"soft_limit": 9, "hard_limit": 9}},
        "misc": {"zidor_place_value": "10 - ZidorPlace", "training": {"max_queue_size": 3},
                 "gear_inventory": {"soft_limit": 5, "hard_limit": 9}, "metacharacter_inventory": {"soft_limit": 1},
                 "meta_sim": {"number_of_workers": 4}},
        "craft_recipe_level_bucket": {"novice": {"level": 3}}, "gear_fusion_cost_requirements": {"any": {}},
        "default_dungeon_loot_settings": {"boss_multiplier": 2, "rand_min_range": 0.5},
        "age_verification": {"title": "^How old are you?^", "max_number_of_attempts": 3},
        "infusion_resources": [{"resource_proto": "resources.token", "infusion_value": 5}]})");
    ASSERT_TRUE(compiled);
    const auto root = ProtoDataRoot::LoadFromBinary(compiled->SaveToBinary(), nullptr);
    const auto misc = root->GetByID<ProtoMiscellaneous>(IDs::Misc);
    EXPECT_EQ(misc->MetaSim->NumberOfWorkers, 4);
    EXPECT_TRUE(misc->ZidorPlaceValueExp && misc->TrainingConfig->MaxTrainingQueue && misc->GearInventoryConfig);
    const auto infusion = root->GetByID<Proto::ProtoInfusionResources>(ProtoIDGen::FromPath("infusion_resources"));
    ASSERT_EQ(infusion->Resources.size(), 1u);
    EXPECT_EQ(infusion->Resources[0].ResourceProto->ProtoName(), "token");
}

} // namespace Brackwen::Sim::MetaTest
