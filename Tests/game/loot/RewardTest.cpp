#include "game/loot/Reward.h"

#include "core/events/Subscriber.h"
#include "game/MetaWorld.h"
#include "game/loot/LootCommands.h"
#include "game/loot/LootContainers.h"
#include "game/loot/LootContexts.h"
#include "game/loot/LootEvents.h"
#include "game/loot/LootPreview.h"
#include "game/loot/PrizeBoxes.h"
#include "game/loot/RewardsReport.h"
#include "game/loot/providers/ProtoLootProvider.h"
#include "game/mail/IMailSystem.h"
#include "game/mail/ProtoMailMessageTemplate.h"
#include "game/player/PortraitItems.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/powerups/PowerupInventory.h"
#include "game/store/EconModifiers.h"
#include "simulation/random/LCGRandomAdapter.h"

namespace Brackwen::Sim::MetaTest {
namespace {

using testing::ElementsAre;

constexpr std::string_view cContent = R"j({
    "resources": {
        "stamina": {"initial_stack_count": 970, "soft_limit": 1000, "hard_limit": 9000, "icon": "chip", "quality": 2,
                    "friendly_name": "Chips", "excess_loot": {"roll_strategy": "SelectAll", "table_entries": [
                        {"loot_type": "resource", "resource": "resources.voucher", "min_amount": "ExcessAmount / 10",
                         "max_amount": "ExcessAmount / 10"},
                        {"loot_type": "resource", "resource": "resources.stamina", "min_amount": 5}]}},
        "gold": {"soft_limit": 100, "hard_limit": 200},
        "voucher": {"soft_limit": 100, "hard_limit": 200},
        "ln_entrysweepstake_2": {"soft_limit": 100, "hard_limit": 200}},
    "quality": {"common": {"friendly_name": "^Common^", "friendly_description": "^Common^"}},
    "power_ups": {"daub": {"soft_limit": 3, "rarity": "quality.common", "score_exp": 1}},
    "loot_containers": {"chest": {"rewards": {"roll_strategy": "SelectAll", "table_entries": []}}},
    "global_powerups": {"auto": {"name": "Auto", "icon": "hand"}},
    "player": {"default_name": "P{0}", "min_name_length": 1, "max_name_length": 9, "level_progression": [0, 100, 300],
               "rewards": [{"roll_strategy": "SelectAll"}, {"roll_strategy": "SelectAll"},
                           {"roll_strategy": "SelectAll", "table_entries": [
                               {"loot_type": "resource", "resource": "resources.gold", "min_amount": 5}]}]},
    "player_title_options": {"lucky": {"title": "Lucky"}},
    "portrait_options": {"cat": {"friendly_name": "Cat", "icon": "cat"}},
    "preview_proxies": {"mystery": {"icon": "?", "friendly_name": "^Mystery^", "realm_color": "#ff0000"}},
    "system_mail": {"hi": {"expires_in": "7d", "brief_prefab": "'a'", "detailed_prefab": "'b'"}},
    "econ_modifiers": {"all": {"resource_multiplier": {"resources.stamina": {"offers": "1.5"}}}},
    "prize_boxes": {
        "drawn": {"loot": {"roll_strategy": "Weighted", "num_rolls": 4, "unique": true, "table_entries": [
            {"loot_type": "resource", "resource": "resources.stamina", "min_amount": 100, "max_amount": 200, "weight": 3},
            {"loot_type": "resource", "resource": "resources.voucher", "min_amount": 1, "max_amount": 3},
            {"loot_type": "resource", "resource": "resources.gold", "weight": 0},
            {"loot_type": "PlayerExperience", "min_amount": 40, "max_amount": 60, "weight": 2}]}},
        "all": {"friendly_name": "Box", "loot": {"roll_strategy": "SelectAll", "table_entries": [
            {"loot_type": "resource", "resource": "resources.stamina", "min_amount": 11, "max_amount": "2 + 3", "weight": 7},
            {"loot_type": "powerup", "powerup": "power_ups.daub", "min_amount": 5},
            {"loot_type": "PlayerExperience", "min_amount": 120},
            {"loot_type": "CharacterExperience"},
            {"loot_type": "Mail", "template": "system_mail.hi"},
            {"loot_type": "GlobalPowerup", "proto": "global_powerups.auto", "time": "1h 30m 30s"},
            {"loot_type": "PlayerTitleOption", "proto": "player_title_options.lucky"},
            {"loot_type": "PortraitItem", "proto": "portrait_options.cat"},
            {"loot_type": "PrizeBox", "proto": "prize_boxes.drawn", "min_amount": 2},
            {"loot_type": "BattlePassEmptyMilestone"},
            {"loot_type": "resource", "resource": "resources.gold", "preview_proxy": "preview_proxies.mystery"}]}}}
})j";

std::string TextOf(const std::vector<GeneratedLoot>& loot) {
    std::string text;
    for (const GeneratedLoot& item : loot) text += item.ToString() + "|";
    return text;
}

struct FakeMailSystem final : IMailSystem {
    bool isReady = true;
    std::string sent;
    bool IsReady() const override { return isReady; }
    void SendSystemMailMessage(MetaSimulation&, const Ref<SystemMail>& mail) override { sent += mail->ProtoPath(); }
};

struct RewardTest : testing::Test {
    const Ref<ProtoDataRoot> root = Compile(cContent);
    MetaWorld world{root};
    const Ref<MetaSimulation> sim = world.NewPlayer(1234567890123);
    const Ref<MetaSimContext> context = New<MetaSimContext>(sim);
    const Ref<ProtoEconModifiers> multipliers = Find<ProtoEconModifiers>("econ_modifiers.all");
    std::vector<LootGrantedEvent> grants;
    std::vector<std::string> resources;
    Subscriber subscriber;

    RewardTest() {
        subscriber.SubscribeGlobal(sim->EventDispatcher(),
                                   [this](const LootGrantedEvent& event) { grants.push_back(event); });
        subscriber.SubscribeGlobal(sim->EventDispatcher(), [this](const ResourceGrantedEvent& event) {
            resources.push_back(Format("{0} {1}-{2}={3}", event.Proto->ProtoName(), event.Amount, event.UnclaimedAmount,
                                       event.Balance));
        });
    }
    template<class T> Ref<T> Find(const char* path) const { return root->GetByID<T>(ProtoIDGen::FromPath(path)); }
    // Opens a prize box as a command would, and returns its loot.
    std::vector<GeneratedLoot> Open(const char* box, const RewardOptions& options) const {
        std::vector<GeneratedLoot> loot;
        sim->Process([&] { loot = Reward(*sim, *Find<Proto::ProtoPrizeBox>(box)->Loot, context, options); });
        return loot;
    }
    void Grant(const std::vector<GeneratedLoot>& loot, const RewardOptions& options = {}) const {
        sim->Process([&] { GrantLoot(*sim, loot, options); });
    }
    GeneratedLoot LootOf(const char* path, FixedPointNumber amount) const {
        return {.Type = LootType::Resource, .Proto = Find<ProtoResource>(path), .Amount = amount};
    }
    GeneratedLoot LootOf(const char* path, int32_t amount) const { return LootOf(path, FixedPointNumber(amount)); }
};

// The client and the server must roll the same loot, so neither the loot nor the generator's state may ever change for
// a given seed.
TEST_F(RewardTest, SameSeedGrantsTheSameLoot) {
    const auto random = New<LCGRandomAdapter>(New<LCGRandom>(1234567890123));
    const auto drawn = New<LootAccumulationContext>(sim, random);
    std::vector<GeneratedLoot> loot;
    sim->Process([&] {
        loot = Reward(*sim, *Find<Proto::ProtoPrizeBox>("prize_boxes.drawn")->Loot, drawn,
                      {.Source = "offers", .Multipliers = multipliers.Get()});
    });
    EXPECT_EQ(TextOf(loot),
              "(PlayerExperience)  x47|(Resource) resources.stamina x257|(Resource) resources.voucher x1|");
    EXPECT_EQ(random->PeekCurrent(), -6916788504380710031);
    EXPECT_EQ(sim->Player()->XP(), 47);
}

TEST_F(RewardTest, GrantsEveryTypeOfLoot) {
    FakeMailSystem mailSystem;
    Open("prize_boxes.all", {.Mail = &mailSystem, .Title = "Wow", .ExtraData = {{"a", "b"}}});
    EXPECT_EQ(sim->Resources()->Chips()->Current(), 981);
    EXPECT_EQ(sim->Powerups()->At(Find<ProtoPowerup>("power_ups.daub")->ProtoID())->Current(), 3);
    EXPECT_EQ(sim->Player()->Level(), 2);
    EXPECT_EQ(sim->Resources()->At(IDs::Resources::Diamonds)->Current(), 1 + 5) << "level 2 must grant 5 diamonds";
    EXPECT_EQ(mailSystem.sent, "system_mail.hi");
    EXPECT_TRUE(sim->GlobalPowerups()->IsPowerupActive(Find<ProtoGlobalPowerup>("global_powerups.auto")));
    EXPECT_EQ(sim->Titles.Count(), 1);
    EXPECT_EQ(sim->PortraitItems()->Count(), 1);
    ASSERT_EQ(grants.size(), 1u);
    EXPECT_EQ(grants[0].Loot.size(), 10u);
    EXPECT_EQ(grants[0].ClaimedLoot.size(), 9u);
    EXPECT_EQ(TextOf(grants[0].UnclaimedLoot), "(Powerup) power_ups.daub x2|");
    EXPECT_EQ(grants[0].TitleOverride + grants[0].ExtraData.At("a"), "Wowb");
    EXPECT_FALSE(grants[0].IgnoreCelebration);

    mailSystem.isReady = false;
    EXPECT_THROW(Grant({}, {.Mail = &mailSystem}), InvalidOperationException);
}

// A handler of PlayerLevelUpEvent may grant enough experience for another level.
TEST_F(RewardTest, EachNewLevelGrantsItsRewardOnce) {
    const auto experience = [](int32_t amount) {
        return GeneratedLoot{.Type = LootType::PlayerExperience, .Amount = FixedPointNumber(amount)};
    };
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [&](const PlayerLevelUpEvent& event) {
        if (event.PreviousLevel == 1) ClaimLoot(*sim, {experience(200)});
    });
    Grant({experience(100)});
    EXPECT_EQ(sim->Player()->Level(), 3);
    EXPECT_THAT(resources, ElementsAre("gold 5-0=5", "gold 5-0=10"));
}

TEST_F(RewardTest, ExcessAboveTheSoftLimitIsConvertedOnce) {
    Grant({LootOf("resources.stamina", 40), LootOf("resources.stamina", 60),
           LootOf("resources.gold", FixedPointNumber(2.5))});
    EXPECT_THAT(resources, ElementsAre("stamina 30-70=1000", "voucher 7-0=7", "gold 2-0=2"));
    EXPECT_EQ(TextOf(grants[0].Loot), "(Resource) resources.stamina x30|(Resource) resources.gold x2|");
    EXPECT_EQ(TextOf(grants[0].UnclaimedLoot), "(Resource) resources.stamina x70|(Resource) resources.gold x0.5|");

    resources.clear();
    ClaimLoot(*sim, {LootOf("resources.stamina", 10)}, {.HonorSoftCap = false});
    ClaimLoot(*sim, {LootOf("resources.stamina", 10)}, {.IgnoreUnclaimedResources = true});
    EXPECT_THAT(resources, ElementsAre("stamina 10-0=1010"));
    EXPECT_EQ(grants.size(), 1u);
    // A sum that overflows an integer is clamped instead of becoming negative.
    GeneratedLoot sum = LootOf("resources.gold", INT32_MAX);
    ASSERT_TRUE(sum.Aggregate(sum));
    Grant({sum}, {.HonorSoftCap = false});
    EXPECT_EQ(sim->Resources()->At(IDs::Resources::Diamonds)->Current(), 200);
}

TEST_F(RewardTest, LootMissingFromTheContentIsSkipped) {
    GeneratedLoot gone = LootOf("resources.gold", 5);
    gone.Proto = ProtoRef<ProtoIdentifiable>::CreateInvalid(77);
    Grant({gone, {.Type = LootType::PrizeBox, .Proto = gone.Proto}, LootOf("resources.gold", 5)});
    EXPECT_THAT(resources, ElementsAre("gold 5-0=5"));
    EXPECT_EQ(grants[0].UnclaimedLoot.size(), 2u);
}

TEST_F(RewardTest, AggregationMergesOnlyCountableLoot) {
    const GeneratedLoot title{.Type = LootType::PlayerTitleOption,
                              .Proto = Find<ProtoPlayerTitleOption>("player_title_options.lucky")};
    const GeneratedLoot xp{.Type = LootType::PlayerExperience, .Amount = FixedPointNumber(5)};
    const GeneratedLoot box{.Type = LootType::PrizeBox, .Proto = Find<Proto::ProtoPrizeBox>("prize_boxes.all")};
    EXPECT_EQ(
        TextOf(AggregateLoot({LootOf("resources.stamina", 40), title, xp, LootOf("resources.stamina", 60), xp, title})),
        "(Resource) resources.stamina x100|(PlayerTitleOption) player_title_options.lucky|(PlayerExperience)  "
        "x10|(PlayerTitleOption) player_title_options.lucky|");
    GeneratedLoot boost{.Type = LootType::GlobalPowerup,
                        .Proto = Find<ProtoGlobalPowerup>("global_powerups.auto"),
                        .Time = TimeSpan::FromMinutes(5)};
    EXPECT_TRUE(boost.Aggregate(GeneratedLoot(boost)));
    EXPECT_EQ(boost.Time, TimeSpan::FromMinutes(10));
    EXPECT_FALSE(boost.Aggregate(title));
    EXPECT_EQ(box.Key(), (LootKey{LootType::LootContainer, box.Proto}));
    EXPECT_EQ(LootKey::Of(Find<ProtoPowerup>("power_ups.daub"))->Type, LootType::Resource);
    EXPECT_EQ(LootKey::Of(Find<ProtoLootContainer>("loot_containers.chest"))->Type, LootType::LootContainer);
    EXPECT_FALSE(LootKey::Of(title.Proto.Proto()));
}

TEST_F(RewardTest, LootConvertsToJsonAndBack) {
    std::vector<GeneratedLoot> loot;
    sim->Process([&] { loot = RollLoot(*Find<Proto::ProtoPrizeBox>("prize_boxes.all")->Loot, context); });
    std::string read;
    for (const GeneratedLoot& item : loot)
        if (const auto copy = GeneratedLoot::TryCreateFromJson(*root, item.ToJson())) {
            EXPECT_EQ(copy->ToJson(), item.ToJson());
            read += Format("{0} ", copy->Type);
        }
    EXPECT_EQ(read, "Resource PlayerExperience Mail GlobalPowerup PlayerTitleOption PortraitItem Resource ");

    const int64_t chips = IDs::Resources::Chips, title = loot[7].Proto.ProtoID();
    const JsonValue cWrong[] = {JsonObject{},
                                {nullptr},
                                JsonObject{{"type", "gear"}},
                                JsonObject{{"type", "resource"}, {"proto", chips}, {"amount", 5}},
                                JsonObject{{"type", "resource"}, {"proto", "5"}, {"amount", "5"}},
                                JsonObject{{"type", "resource"}, {"proto", title}, {"amount", "5"}},
                                JsonObject{{"type", "player_xp"}, {"amount", "5x"}}};
    for (const JsonValue& wrong : cWrong)
        EXPECT_FALSE(GeneratedLoot::TryCreateFromJson(*root, wrong)) << wrong.ToJson();
}

TEST_F(RewardTest, PreviewListsPossibleLootWithItsRanges) {
    std::vector<std::string> lines;
    for (const auto& line : PreviewLoot(*Find<Proto::ProtoPrizeBox>("prize_boxes.all")->Loot, context,
                                        {.Source = "offers", .Multipliers = multipliers.Get()}))
        lines.push_back(Format("{0} {1} {2}-{3} {4}", line.FriendlyName, line.ImageResourceId, line.LowerRange,
                               line.UpperRange, line.Weight));
    EXPECT_THAT(lines, ElementsAre("Chips chip 17-8 7", "Player Experience UI/ResourceIcons/icon_xp 120-1 0",
                                   "Experience UI/ResourceIcons/icon_placeholder 1-1 0", "Auto hand 90-0 0",
                                   "Lucky UI/Toasters/Toaster_Title_Icon 0-0 0", "Cat cat 0-0 0", "  2-0 0",
                                   "Mystery ? 0-0 0"));
}

TEST_F(RewardTest, SweepstakeAndDebugCommandsGrantFixedAmounts) {
    sim->Process([&] { IncreaseSweepstakeEntryCmd(7).Apply(*sim); });
    EXPECT_EQ(sim->Resources()->SweepstakeEntries()->Current(), 7);
    EXPECT_TRUE(grants.at(0).IgnoreCelebration);
    DEBUG_GenerateLootCmd command;
    command.LootDescriptors = {{LootOf("resources.stamina", 100), false}, {LootOf("resources.stamina", 50), true}};
    sim->Process([&] { command.Apply(*sim); });
    EXPECT_EQ(sim->Resources()->Chips()->Current(), 1070);
    EXPECT_EQ(grants.size(), 1u);
}

TEST_F(RewardTest, ReportCollectsTheRewardsOfItsRound) {
    RewardsReport report("b", sim->EventDispatcher());
    for (const char* session : {"a", "b"}) {
        RewardsReportGenerated awards;
        awards.AllZidorLoot = awards.BoardAwards = {LootOf("resources.gold", *session)};
        awards.EndOfGame = New<EndOfGameMessage>();
        awards.EndOfGame->RoomData.SessionID = session;
        awards.EndOfGame->ReceivedQuadPowerballBonus = true;
        EXPECT_EQ(report.IsValid, false);
        sim->Process([&] { sim->Publish(awards); });
    }
    Grant({LootOf("resources.stamina", 130)});
    EXPECT_TRUE(report.IsValid && report.Awards.ReceivedQuadPowerballBonus());
    EXPECT_EQ(TextOf(report.AdditionalLoot), "(Resource) resources.gold x97|");
    EXPECT_EQ(TextOf(report.Awards.BoardAwards), "(Resource) resources.gold x98|");
    ASSERT_EQ(report.ExcessLootGrants.size(), 1u);
    EXPECT_EQ(report.ExcessLootGrants[0].SourceAmount, 100);
    EXPECT_EQ(TextOf(report.ExcessLootGrants[0].ExcessLoot), "(Resource) resources.voucher x10|")
        << "chips above the soft limit must be converted into vouchers";
}

TEST(LootTablesTest, ExpressionsCanUseTheContextOfTheirTable) {
    const Ref<ProtoDataRoot> root = Compile(R"j({
        "gacha_tables": {"small": {"roll_strategy": "SelectAll", "table_entries": [{"loot_type": "PlayerExperience"}]}},
        "misc": {"donate_sticker_loot": {"roll_strategy": "SelectAll", "table_entries": [
            {"loot_type": "PlayerExperience", "min_amount": "Sim.Player.Level * 10"}]}},
        "loot_containers": {"chest": {"rewards": {"roll_strategy": "SelectAll", "table_entries": [
            {"loot_type": "PlayerExperience", "min_amount": "Sim.ZidorCardCount * BetLevel.BetAmount"}]}}},
        "league_events": {"cup": {"name": "Cup", "reward_mail": "league_event_mail.cup",
                                  "rewards": {"ref": "@p{gacha_tables.small}"}}},
        "league_event_mail": {"cup": {"expires_in": "1d", "brief_prefab": "'Row'", "detailed_prefab": "'Letter'"}},
        "loot_providers": {
            "gift": {"interval": "1h", "loot": {"roll_strategy": "SelectAll", "table_entries": [
                {"loot_type": "PlayerExperience"}]}},
            "same": {"interval": "2h", "loot": "loot_providers.gift.loot"}}})j");
    ASSERT_TRUE(root);
    const auto tableOf = [&](const char* path) {
        return root->GetByID<ProtoLootProvider>(ProtoIDGen::FromPath(path))->LootTable.Proto();
    };
    EXPECT_TRUE(tableOf("loot_providers.gift"));
    EXPECT_EQ(tableOf("loot_providers.gift"), tableOf("loot_providers.same"));
}

TEST(LootTablesTest, ContainersAreRefusedWhereNothingOpensThem) {
    const auto errorsWith = [](const std::string& user) {
        testing::internal::CaptureStdout();
        Compile(R"j({
            "quality": {"common": {"friendly_name": "^Common^", "friendly_description": "^Common^"}},
            "loot_containers": {"chest": {"rewards": {"roll_strategy": "SelectAll"}}},
            "gacha_tables": {"chests": {"roll_strategy": "SelectAll", "table_entries": [
                {"loot_type": "LootContainer", "loot_container": "loot_containers.chest"}]}}, )j" +
                user + "}");
        return testing::internal::GetCapturedStdout();
    };
    EXPECT_EQ(errorsWith(R"("power_ups": {"chest": {"rarity": "quality.common", "score_exp": 1,
                                                    "built_in_loot": {"ref": "@p{gacha_tables.chests}"}}})"),
              "");
    EXPECT_THAT(errorsWith(R"("prize_boxes": {"gold": {"loot": {"ref": "@p{gacha_tables.chests}"}}})"),
                testing::HasSubstr("prize_boxes.gold: Players get nothing for a 'LootContainer' here"));
    EXPECT_THAT(
        errorsWith(R"("loot_providers": {"gift": {"interval": "1h", "loot": {"ref": "@p{gacha_tables.chests}"}}})"),
        testing::HasSubstr("loot_providers.gift: Players get nothing for a 'LootContainer' here"));
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
