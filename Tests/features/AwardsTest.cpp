#include "client/fixtures/RoundFixture.h"
#include "features/awards/AwardsDataProvider.h"
#include "features/awards/ReconnectDataProvider.h"
#include "game/resources/ResourceInventory.h"

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;
using Loot = std::vector<GeneratedLoot>;

struct AwardsTest : RoundFixture {
    const Ref<MetaSimulation> metaSim = AddPlayer();
    const Ref<ProtoResource> chips = metaSim->Resources()->Chips()->Proto();
    int32_t credited = 0; // chips added to the balance in the HUD

    AwardsTest() {
        Actions()->AddActionListener("increment_HUD_chips", [this](const std::string&, const Value& param) {
            credited += param.As<IncrementHUDParam>().AmountToAdd.value_or(0);
        });
    }
    GeneratedLoot Chips(int32_t amount) const {
        return {.Type = LootType::Resource, .Proto = chips, .Amount = FixedPointNumber(amount)};
    }
    // Plays a round and returns the intent for the awards dialog. Its report contains the awards for bingos and the sum
    // of all loot.
    Ref<AwardsIntent> PlayRoundForAwards() {
        dto.Powerups = {GameContent<ProtoPowerup>("power_ups.free_daub")};
        StartRound();
        sim->RoomSim()->SeedBots(20210304);
        sim->RoomSim()->CreateBot(SimTime::FromFrame(TimeSpan::cTicksPerSecond));
        sim->RoomSim()->CreateBot(SimTime::FromFrame(2 * TimeSpan::cTicksPerSecond));
        StartAutoPlay();
        while (!room->RoundOver->Value()) Play(0.1);
        const auto intent = New<AwardsIntent>();
        intent->ProtoRoom = dto.Proto.Proto();
        intent->BetLevel = dto.BetLevel.Proto();
        intent->ZidorCards = {sim->GetZidorCards().begin(), sim->GetZidorCards().end()};
        intent->Report = New<Sim::Meta::RewardsReport>("", metaSim->EventDispatcher());
        auto& awards = intent->Report->Awards;
        awards.EndOfGame = sim->GetEndOfGameMessageForOffline(sim.Get());
        awards.ZidorLeaderboardAwards = awards.EndOfGame->ZidorLeaderboardAwards;
        awards.BoardAwards = awards.EndOfGame->BoardLoot;
        awards.JackpotLoot = awards.EndOfGame->JackpotLoot;
        awards.ZidorBonusAwards = {{1, {1, {Chips(300)}}}};
        awards.AllZidorLoot = {Chips(300)};
        const auto add = [&](const Loot& loot) {
            awards.AllZidorLoot.insert(awards.AllZidorLoot.end(), loot.begin(), loot.end());
        };
        for (const auto& [place, loot] : awards.ZidorLeaderboardAwards) add(loot);
        add(awards.BoardAwards);
        add(awards.JackpotLoot);
        return intent;
    }
};

} // namespace

TEST_F(AwardsTest, TheDialogListsAllAwardsAndTheTopThree) {
    const auto dialog = container->Create<AwardsDataProvider>();
    const auto intent = PlayRoundForAwards();
    intent->Report->Awards.JackpotLoot.push_back({.Type = LootType::Resource,
                                                  .Proto = GameContent<ProtoResource>("resources.gold"),
                                                  .Amount = FixedPointNumber(3)});
    dialog->Initialize(intent);
    Data()->AddDataProvider(dialog);
    EXPECT_EQ(dialog->TotalChipsLoot->Quantity->Value(), 6950);
    ASSERT_EQ(dialog->AwardedItems->Count(), 1);
    EXPECT_EQ(dialog->AwardedItems->At<AwardItemModel>(0)->Quantity->Value(), 400);

    std::vector<std::string> rows;
    for (const auto& row : *dialog->AwardedItemsSummary) {
        const auto summary = row.Cast<AwardSummaryModel>();
        rows.push_back(Format("{0} {1}", summary->FriendlyName->Value(), summary->Chips));
    }
    EXPECT_THAT(rows, ElementsAre("Jackpot! 5000", "Jackpot! 0", "Double bingo! 300", "1st place bingo! 1000",
                                  "3rd place bingo! 250"));
    const auto topPlayer = [&](int32_t place) { return dialog->Top3Players->At<LeaderBoardPlayerModel>(place); };
    ASSERT_EQ(dialog->Top3Players->Count(), 3);
    EXPECT_TRUE(topPlayer(0)->IsPlayer->Value());
    EXPECT_EQ(topPlayer(0)->PlaceString->Value(), "1st");
    EXPECT_EQ(topPlayer(1)->Name->Value(), "STARSALSA");

    dialog->EnableWalletAnimation();
    EXPECT_TRUE(dialog->ShowAmazingGame->Value());
    dialog->EnableRewardsOverview();
    for (int frames = 0; frames < 30; ++frames) {
        presentation->ProcessWork();
        stage.Frame(0.1);
        for (const auto& item : {dialog->TotalChipsLoot, dialog->AwardedItems->At<AwardItemModel>(0)})
            if (const auto& flight = item->LootVomitData->Data()) flight->ReachedDestination();
    }
    EXPECT_EQ(dialog->TotalChipsLoot->DisplayQuantity->Value(), 6950);
    EXPECT_EQ(credited, 6950);
    Data()->RemoveDataProvider(dialog);
}

TEST_F(AwardsTest, MultipliedRowsAddUpToTheTotal) {
    const auto intent = New<AwardsIntent>();
    intent->ProtoRoom = GameContent<ProtoZidorRoom>("zidor_rooms.hall");
    intent->BetLevel = intent->ProtoRoom->BetLevels[0].Proto();
    intent->Report = New<Sim::Meta::RewardsReport>("", metaSim->EventDispatcher());
    auto& awards = intent->Report->Awards;
    awards.EndOfGame = New<Sim::EndOfGameMessage>();
    awards.EndOfGame->ReceivedQuadPowerballBonus = true;
    awards.EndOfGame->QuadPowerballBonusAmount = FixedPointNumber(4);
    awards.LootModifiers = {GameContent<ProtoPowerup>("power_ups.double_chips")};
    awards.ResourceMultiplier = FixedPointNumber(8);
    const GeneratedLoot powerup{.Type = LootType::Powerup, .Proto = awards.LootModifiers[0].Proto()};
    awards.ZidorBonusAwards = {{0, {0, {Chips(100), powerup}}}, {1, {1, {Chips(300)}}}};
    awards.ZidorLeaderboardAwards = {{2, {Chips(50)}}};
    awards.BoardAwards = {Chips(7)};
    awards.JackpotLoot = {Chips(1000)};
    awards.EventLoot = {Chips(20)};
    awards.AllZidorLoot = {Chips(8 * 457), Chips(1020)};
    const auto dialog = container->Create<AwardsDataProvider>();
    dialog->Initialize(intent);
    int32_t sum = dialog->AwardedItems->At<AwardItemModel>(0)->Quantity->Value();
    EXPECT_EQ(sum, 56);
    for (const auto& row : *dialog->AwardedItemsSummary) sum += row.Cast<AwardSummaryModel>()->Chips;
    EXPECT_EQ(sum, dialog->TotalChipsLoot->Quantity->Value());
    EXPECT_TRUE(dialog->ShowQuadPowerballBonus->Value());
    const auto doubled = dialog->LootModifiers->At<ModifierModel>(0);
    EXPECT_EQ(Format("{0} x{1}", doubled->FriendlyName->Value(), doubled->MultiplierValue->Value()), "Double chips x2");
}

TEST_F(AwardsTest, TheBoosterDoublesStickersBeforeTheyFly) {
    const auto intent = PlayRoundForAwards();
    auto& awards = intent->Report->Awards;
    awards.EndOfGame->EventBoostActive = true;
    awards.EndOfGame->CurrentEventCollection = GameContent<ProtoStickerCollection>("sticker_collections.harvest_1");
    awards.AllZidorLoot.push_back({.Type = LootType::Resource,
                                   .Proto = GameContent<ProtoResource>("resources.apple"),
                                   .Amount = FixedPointNumber(4)});
    const auto dialog = container->Create<AwardsDataProvider>();
    dialog->Initialize(intent);
    Data()->AddDataProvider(dialog);
    dialog->EnableWalletAnimation();
    dialog->EnableRewardsOverview();
    const auto apples = dialog->AwardedItems->At<AwardItemModel>(dialog->AwardedItems->Count() - 1);
    std::vector<int32_t> shown; // amounts displayed before the apples fly
    for (int32_t frames = 0; frames < 150; ++frames) {
        presentation->ProcessWork();
        stage.Frame(0.1);
        const int32_t amount = apples->DisplayQuantity->Value();
        const bool isWaiting = apples->IsShowing->Value() && !apples->LootVomitData->Data();
        if (isWaiting && (shown.empty() || shown.back() != amount)) shown.push_back(amount);
        for (const auto& item : {dialog->TotalChipsLoot, apples})
            if (const auto& flight = item->LootVomitData->Data()) flight->ReachedDestination();
    }
    EXPECT_THAT(shown, ElementsAre(2, 4));
    EXPECT_TRUE(apples->LootVomitData->Data());
    Data()->RemoveDataProvider(dialog);
}

TEST_F(AwardsTest, APlayerWhoLeavesBeforeAnyBingoIsNotPraised) {
    const auto intent = PlayRoundForAwards();
    auto& awards = intent->Report->Awards;
    awards.ZidorBonusAwards.Clear(), awards.ZidorLeaderboardAwards.Clear(), awards.JackpotLoot.clear();
    awards.EndOfGame->HighestZidorPlace = -1, awards.EndOfGame->JackpotLoot.clear();
    awards.EventLoot = {Chips(20)}; // a live event rewards everyone, even without a bingo
    for (const bool hasLeft : {true, false}) {
        intent->Report->HasLeft = hasLeft;
        const auto dialog = container->Create<AwardsDataProvider>();
        dialog->Initialize(intent);
        dialog->EnableWalletAnimation();
        EXPECT_EQ(dialog->ShowGoodGame->Value(), !hasLeft);
        EXPECT_TRUE(dialog->PlacedOutsideTopThree->Value());
        for (const Ref<ModelBase>& row : *dialog->Top3Players)
            EXPECT_FALSE(row.Cast<LeaderBoardPlayerModel>()->IsPlayer->Value());
    }
}

TEST_F(AwardsTest, TheDialogIsSilentIfThePlayerHasWonNothing) {
    const auto intent = New<AwardsIntent>();
    intent->ProtoRoom = GameContent<ProtoZidorRoom>("zidor_rooms.hall");
    intent->Report = New<Sim::Meta::RewardsReport>("", metaSim->EventDispatcher());
    const auto dialog = container->Create<AwardsDataProvider>();
    dialog->Initialize(intent);
    Data()->AddDataProvider(dialog);
    const auto audio = container->Resolve<QzAudioManager>();
    const uint32_t before = audio->PostEvent("before");
    dialog->EnableWalletAnimation();
    dialog->EnableRewardsOverview();
    for (int32_t frames = 0; frames < 30; ++frames) presentation->ProcessWork(), stage.Frame(0.1);
    EXPECT_EQ(audio->PostEvent("after"), before + 1) << "each sound gets the next id";
    Data()->RemoveDataProvider(dialog);
}

TEST_F(AwardsTest, ClosingTheDialogEndsItsAnimation) {
    const auto dialog = container->Create<AwardsDataProvider>();
    dialog->Initialize(PlayRoundForAwards());
    Data()->AddDataProvider(dialog);
    RecordActions({"update_hud_resources_instant"});
    Take();
    dialog->EnableRewardsOverview();
    presentation->ProcessWork();
    Data()->RemoveDataProvider(dialog);
    EXPECT_THAT(Take(), ElementsAre("update_hud_resources_instant"));
    stage.Frame(0.2);
    stage.Frame(0);
    presentation->ProcessWork();
    EXPECT_FALSE(presentation->HasOutstandingWork());
}

TEST_F(AwardsTest, AwardsOfALostRoundCanBeClaimed) {
    const auto held = New<ReconnectIntent>();
    held->Loot = {Chips(100), {.Type = LootType::PlayerExperience, .Amount = FixedPointNumber(7)}, Chips(50)};
    const auto dialog = container->Create<ReconnectDataProvider>();
    dialog->Initialize(held);
    Data()->AddDataProvider(dialog);
    std::vector<std::string> items;
    for (const auto& item : *dialog->AwardedItems)
        items.push_back(Format("{0} {1}", item.Cast<AwardItemModel>()->Name->Value(),
                               item.Cast<AwardItemModel>()->DisplayQuantityString->Value()));
    EXPECT_THAT(items, ElementsAre(TextOf(chips->FriendlyName) + " 150", "Player XP 7"));
    RecordActions({"increment_HUD_diamonds", "increment_HUD_xp", "increment_HUD_vouchers", "increment_HUD_gold_tickets",
                   "Close"});
    Actions()->TriggerAction("claim_held_rewards");
    EXPECT_THAT(Take(), ElementsAre("increment_HUD_diamonds", "increment_HUD_xp", "increment_HUD_vouchers",
                                    "increment_HUD_gold_tickets", "Close"));
    EXPECT_EQ(credited, 150);
}

} // namespace Brackwen::Client
